import { detectBrowser } from '../browser/detectBrowser'
import { checkSystemRequirements } from '../browser/systemRequirements'
import { Ending } from '../Ending'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import { signallingAddress } from '../server/signallingAddress'
import { type RoomCallbacks, SignalRoom } from '../signalling/SignalRoom'
import { describeDevice } from '../signalling/userAgent'
import { ClientState, type JoinOptions, type Role } from '../types/client'
import { ResultCode, SHARE_PREFIX } from '../types/media'
import type { Permission } from '../types/protocol'
import { watchDevices } from './deviceChanges'
import { endStay } from './leaving'
import { takeNotice } from './notices'
import { watchNetworkQuality } from './networkQuality'
import { connectionCallbacks } from './recovery'
import type { RtcClient } from './RtcClient'
import { bury, duringStay, invalidOperation } from './shared'
import { writeLog } from './sharedLog'
import { watchPage } from './watchPage'

export const permissionOf = (role: Role): Permission => {
  const isAnchor = role === 'anchor'
  return { publish: { audio: isAnchor, video: isAnchor }, subscribe: true, control: isAnchor }
}

const isSocketAddress = (address: string) => /wss?:/.test(address)

export async function isJoinRoomSupported({ logger }: RtcClient) {
  const { isBrowserSupported, isWebRTCSupported, isH264Supported } = (await checkSystemRequirements(logger)).detail
  const refuse = (code: number, message: string) => ({ isSupported: false, code, message })
  if (!isWebRTCSupported) return refuse(RTC_ERROR_CODES.WEBRTC_NOT_SUPPORTED, 'your browser does NOT support WebRTC!')
  if (!isH264Supported)
    return refuse(RTC_ERROR_CODES.H264_NOT_SUPPORTED, 'your device does not support H.264 encoding.')
  if (isBrowserSupported) return { isSupported: true, code: 0, message: '' }
  const { browser, version } = detectBrowser()
  return refuse(RTC_ERROR_CODES.BROWSER_NOT_SUPPORTED, `${browser}${version} browser is not supported`)
}

export async function join(client: RtcClient, options: JoinOptions): Promise<true> {
  const { logger } = client
  const shown = { ...options, ...(options.privateKey && { privateKey: '***' }) }
  logger.info('join room with options', JSON.stringify(shown))
  bury(client, 'JOIN')
  bury(client, 'JOIN_FIRST')
  if (![ClientState.New, ClientState.Leaved].includes(client.state)) {
    const message = `join room failed,client state is error ,state:${client.state}`
    throw refusal(client, message, new RtcError({ code: RTC_ERROR_CODES.JOIN_ROOM_FAILED, message }))
  }
  client.state = ClientState.Joining
  client.stay = new Ending()
  const { stay } = client
  try {
    await duringStay(client, enter(client, options))
    return true
  } catch (error) {
    // a leave meanwhile has its own end
    if (client.stay === stay && client.state === ClientState.Joining) {
      client.state = ClientState.New
      endStay(client)
    }
    throw error
  }
}

function refusal(client: RtcClient, report: string, error: RtcError) {
  bury(client, 'JOIN_FAILED', undefined, true)
  reportError(client.logger, RTC_ERROR_CODES.JOIN_ROOM_FAILED, report, true)
  return error
}

async function requireSupport(client: RtcClient) {
  const support = await isJoinRoomSupported(client)
  if (!support.isSupported) throw refusal(client, `join room failed,${support.message}`, new RtcError(support))
}

function requireOptions(client: RtcClient, { roomId }: JoinOptions) {
  if (roomId && !/^[\w-]+$/.test(roomId)) {
    const message = `join room failed,roomId:${roomId} is invalid，roomId can only be numbers, letters and "-" `
    throw refusal(client, message, invalidOperation(message))
  }
  const { wsUrl, sdkAppId, userId, userSig, onCustomSignParam } = client.config
  if (wsUrl && sdkAppId && roomId && userId && (userSig || onCustomSignParam)) return
  const values = { wsUrl, sdkAppId, roomId, userId }
  const signed = { userSig: Boolean(userSig), onCustomSignParam: Boolean(onCustomSignParam) }
  const message = `join room failed, options is invalid,${JSON.stringify({ ...values, ...signed })}`
  client.logger.error(message)
  bury(client, 'JOIN_FAILED', undefined, true)
  throw invalidOperation(message)
}

async function enter(client: RtcClient, options: JoinOptions) {
  const { stay } = client
  const supported = requireSupport(client)
  try {
    requireOptions(client, options)
  } catch (error) {
    // a browser that can't take part is the greater obstacle
    await supported
    throw error
  }
  const { roomId, role, privateKey = '', extra } = options
  client.roomId = roomId
  // what was plugged in before the stay is no change in it
  void client.lookForDevices()
  if (client.config.mode === 'live' && role) client.role = role

  const { userId, userName = '', sdkAppId, extendInfo, userSig, onCustomSignParam } = client.config
  const search = () => findServerUrl(client, roomId, privateKey)
  // the check takes as long as a request: the search needn't wait for it
  const [serverUrl, userAgent] = await Promise.all([
    findFirstServerUrl(client, search),
    describeDevice(detectBrowser(), extendInfo?.location),
    supported,
  ])
  stay.check()
  const room = new SignalRoom(
    {
      roomId,
      userId,
      appId: sdkAppId,
      userSig,
      privateKey,
      extendInfo,
      onCustomSignParam,
      serverUrl,
      findServerUrl: search,
      serverCount: client.wsUrlList.length,
      login: { permission: permissionOf(client.role), userAgent, userData: { userId, userName, extra } },
    },
    roomCallbacks(client),
    client.logger,
  )
  client.room = room
  const result = await room.enter()
  stay.check()
  if (result.code !== ResultCode.Success || !result.room) throw entryFailure(client, result)

  client.state = ClientState.Joined
  client.setRoomUniqueId(result.room.roomUniqueId)
  watchNetworkQuality(client)
  watchDevices(client)
  watchPage(client)
  bury(client, 'JOIN_SUCCESS')
  client.emitter.emit('members', result.room.participants)
  client.logger.info(`join room ${roomId} success`)
}

function entryFailure(client: RtcClient, { code, message }: { code: ResultCode; message: string }) {
  const failure = RTC_ERROR_CODES.JOIN_ROOM_FAILED
  if (code === ResultCode.Timeout) {
    const text = 'join room timeout'
    return refusal(client, `${failure} ${text}`, new RtcError({ code: failure, message: text }))
  }
  return refusal(client, `join room failed:, ${message}`, new RtcError({ code: failure, message }))
}

/** The address of a signalling socket, by the next server of the list that answers. */
async function findServerUrl(client: RtcClient, roomId: string, privateKey: string): Promise<string> {
  const { logger, api, ssl, stay, wsUrlList } = client
  logger.info('wsUrlList,', wsUrlList.join())
  for (let count = 1; ; count++) {
    const server = wsUrlList.shift()!
    wsUrlList.push(server)
    if (isSocketAddress(server)) return server
    try {
      client.serverUrl = server
      writeLog(client)
      const config = await api.getAppConfig(server, privateKey, stay)
      stay.check()
      client.setAppConfig(config)
      const address = signallingAddress(server, await api.getWsUrl(roomId, server, privateKey, stay), ssl)
      logger.info(` httpUrl==>${server}  , serverIPUrl==>${address}`)
      return address
    } catch (error) {
      stay.check()
      if (count >= wsUrlList.length) throw error
      logger.warn(`http connect faild ,sdk is reconnecting,count:${count} ==>${errorText(error)}`)
    }
  }
}

async function findFirstServerUrl(client: RtcClient, search: () => Promise<string>): Promise<string> {
  try {
    return await search()
  } catch (error) {
    client.stay.check()
    const message = errorText(error)
    const report = `http connect faild, SDK has tried reconnect , but faild,  please check your network and server ==>${message}`
    throw refusal(client, report, new RtcError({ code: RTC_ERROR_CODES.JOIN_ROOM_FAILED, message }))
  }
}

const roomCallbacks = (client: RtcClient): RoomCallbacks => ({
  ...connectionCallbacks(client),
  onNotice: (notice) => {
    // who is leaving hears of nobody any more, but may still be thrown out
    if (!client.stay.isOver || notice.type === 'drop') takeNotice(client, notice)
  },
  onMuteLocal: (kind, muted, streamId) => {
    const isScreen = client.publications.get(streamId)?.stream.screen
    const userId = isScreen ? SHARE_PREFIX + client.userId : client.userId
    client.emitter.emit(`${muted ? 'mute' : 'unmute'}-${kind}`, { userId })
  },
})
