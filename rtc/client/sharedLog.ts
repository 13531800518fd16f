import type { RtcClient } from './RtcClient'

/** Clients in a room, or on the way there. The page has one log: it goes where the last one's goes. */
const present = new Set<RtcClient>()

function write({ logger, api, userId, roomId, roomUniqueId, serverUrl, appConfig }: RtcClient) {
  logger.uploader = api
  logger.setUserId(userId)
  if (roomId) logger.setRoomId(roomId)
  if (roomUniqueId) logger.setRoomUniqueId(roomUniqueId)
  logger.setServerUrl(serverUrl)
  if (appConfig) logger.setAppConfig(appConfig)
}

/** Lines that come before any client has entered a room carry the last one's name. */
export function introduce({ logger, userId }: RtcClient) {
  if (present.size === 0) logger.setUserId(userId)
}

/** The client begins to write the log, or what is known of it has changed. */
export function writeLog(client: RtcClient) {
  present.delete(client)
  present.add(client)
  write(client)
}

export function leaveLog(client: RtcClient) {
  const wasPresent = present.delete(client)
  const next = [...present].pop()
  if (next) return wasPresent ? write(next) : undefined
  client.logger.setServerUrl(null)
  client.logger.setAppConfig(null)
}
