import { detectBrowser } from '../browser/detectBrowser'
import { checkSystemRequirements } from '../browser/systemRequirements'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import { signallingAddress } from '../server/signallingAddress'
import { type RoomCallbacks, SignalRoom } from '../signalling/SignalRoom'
import { describeDevice } from '../signalling/userAgent'
import { ClientState, type JoinOptions, type Role } from '../types/client'
import { ResultCode } from '../types/media'
import type { Permission } from '../types/protocol'
import { watchDevices } from './deviceChanges'
import { endStay } from './leaving'
import { takeNotice } from './notices'
import { watchNetworkQuality } from './networkQuality'
import { connectionCallbacks } from './recovery'
import type { RtcClient } from './RtcClient'
import { bury, duringStay, invalidOperation } from './shared'
import { watchVisibility } from './visibility'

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
  client.stay = new AbortController()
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
  const { signal } = client.stay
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
  if (client.config.mode === 'live' && role) client.role = role
  client.logger.setRoomId(roomId)

  const { userId, userName = '', sdkAppId, extendInfo, userSig, onCustomSignParam } = client.config
  // the check takes as long as a request: the search needn't wait for it
  const [serverUrl, userAgent] = await Promise.all([
    findSocketAddress(client, roomId, privateKey),
    describeDevice(detectBrowser(), extendInfo?.location),
    supported,
  ])
  signal.throwIfAborted()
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
      login: { permission: permissionOf(client.role), userAgent, userData: { userId, userName, extra } },
    },
    roomCallbacks(client),
    client.logger,
  )
  client.room = room
  const result = await room.enter()
  signal.throwIfAborted()
  if (result.code !== ResultCode.Success || !result.room) throw entryFailure(client, result)

  client.state = ClientState.Joined
  client.setRoomUniqueId(result.room.roomUniqueId)
  watchNetworkQuality(client)
  watchDevices(client)
  watchVisibility(client)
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

/** Asks one server after the other where the signalling socket is; successive searches go round the list. */
async function findSocketAddress(client: RtcClient, roomId: string, privateKey: string): Promise<string[]> {
  const { logger, api, ssl, stay, wsUrlList } = client
  logger.info('wsUrlList,', wsUrlList.join())
  for (let count = 1; ; count++) {
    const server = wsUrlList.shift()!
    wsUrlList.push(server)
    // the socket's own retries go through the others
    if (isSocketAddress(server)) return [server, ...wsUrlList.filter(isSocketAddress).slice(0, -1)]
    try {
      logger.setServerUrl(server)
      const config = await api.getAppConfig(server, privateKey, stay.signal)
      stay.signal.throwIfAborted()
      client.setAppConfig(config)
      const address = signallingAddress(server, await api.getWsUrl(roomId, server, privateKey, stay.signal), ssl)
      logger.info(` httpUrl==>${server}  , serverIPUrl==>${address}`)
      return [address]
    } catch (error) {
      stay.signal.throwIfAborted()
      const failure = errorText(error)
      if (count < wsUrlList.length) {
        logger.warn(`http connect faild ,sdk is reconnecting,count:${count} ==>${failure}`)
        continue
      }
      const report = `http connect faild, SDK has tried reconnect , but faild,  please check your network and server ==>${failure}`
      throw refusal(client, report, new RtcError({ code: RTC_ERROR_CODES.JOIN_ROOM_FAILED, message: failure }))
    }
  }
}

const roomCallbacks = (client: RtcClient): RoomCallbacks => ({
  ...connectionCallbacks(client),
  onNotice: (notice) => takeNotice(client, notice),
  onMuteLocal: (kind, muted) => {
    client.emitter.emit(`${muted ? 'mute' : 'unmute'}-${kind}`, { userId: client.userId })
  },
})
