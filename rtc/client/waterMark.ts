/*
 * Keeps one watermark for the client and applies it to remote screen streams. `client.waterMark`
 * holds the finished options and the image, and it also serves as the switch: `markScreen` does
 * nothing while it is unset, so it can be called for a stream of any type at any time.
 */
import { errorText } from '../errors'
import { createWaterMarkImage } from '../streams/createWaterMarkImage'
import type { RemoteStream } from '../streams/RemoteStream'
import { SCREEN_STREAM, type WaterMarkOptions } from '../types/media'
import type { RtcClient } from './RtcClient'

const DEFAULTS: WaterMarkOptions = { fontColor: 'rgba(200,200,200,0.6)', fontSize: '12', fontType: 'Microsoft Yahei' }

/** Lays the local user's id over every remote screen, also over those that come later. */
export function startWaterMark(client: RtcClient, options: Partial<WaterMarkOptions> = {}) {
  if (client.waterMark) return
  // Drops options that are unset, since a key holding undefined would overwrite its default in the
  // spread below: `{ fontSize: undefined }` still gives '12'.
  const given = Object.fromEntries(Object.entries(options).filter(([, value]) => value))
  const complete = { ...DEFAULTS, ...given }
  // Has to be set before the loop, because `markScreen` reads it from the client.
  client.waterMark = { options: complete, image: createWaterMarkImage(complete, client.userId) }
  for (const stream of client.remoteStreams.values()) markScreen(client, stream)
}

export function markScreen({ waterMark, logger }: RtcClient, stream: RemoteStream) {
  if (!waterMark || stream.getType() !== SCREEN_STREAM) return
  stream.startWaterMark(waterMark.options, waterMark.image).catch((error: unknown) => {
    logger.warn('watermark', errorText(error))
  })
}

export function closeWaterMark(client: RtcClient) {
  if (!client.waterMark) return
  client.waterMark = undefined
  for (const stream of client.remoteStreams.values()) if (stream.getType() === SCREEN_STREAM) stream.closeWaterMark()
}
