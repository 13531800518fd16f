/** Between the texts on the wire and the records of the library. A text that nobody knows becomes the first member. */
import {
  AudioSource,
  type MediaInfo,
  type SimulcastLayer,
  SimulcastType,
  type StreamInfo,
  StreamType,
  VideoSource,
} from '../types/media'
import type { StreamNotification, WireLayer, WireMedia, WireStream } from '../types/protocol'

/**
 * In these four lists the position of a text is the number of its enum member, for reading and for
 * writing. Reordering one without its enum would change the meaning of what is sent and received.
 */
const STREAM_TYPES = ['', 'forward', 'mixed']
const AUDIO_SOURCES = ['', 'mic', 'screen', 'file']
const VIDEO_SOURCES = ['', 'camera', 'screen', 'file']
const LAYERS = ['', 'h', 'm', 'l']

/**
 * `indexOf` gives -1 for an unknown text, which is raised to 0: "mixed" becomes 2, "other" becomes
 * 0.
 */
const indexIn = (texts: string[], text: string) => Math.max(0, texts.indexOf(text))

export const layerType = (rid: string): SimulcastType => indexIn(LAYERS, rid)
/**
 * Both `false` and a number outside the list give the empty text.
 */
export const layerId = (type: SimulcastType | false) => (type === false ? '' : (LAYERS[type] ?? ''))
export const streamTypeText = (type: StreamType) => STREAM_TYPES[type] ?? ''

export const readLayers = (layers: WireLayer[]): SimulcastLayer[] =>
  layers.map(({ rid, maxWidth, maxHeight }) => ({ type: layerType(rid), maxWidth, maxHeight }))

export const writeLayers = (layers: SimulcastLayer[]): WireLayer[] =>
  layers.map(({ type, maxWidth, maxHeight }) => ({ rid: layerId(type), maxWidth, maxHeight }))

function readMedia({ audio, video }: WireMedia): MediaInfo {
  const info: MediaInfo = {}
  if (audio) {
    const source: AudioSource = indexIn(AUDIO_SOURCES, audio.source)
    info.audio = { source, muted: audio.muted, floor: audio.floor }
  }
  if (video) {
    const source: VideoSource = indexIn(VIDEO_SOURCES, video.source)
    info.video = { source, muted: video.muted, floor: video.floor }
    // An empty list is kept here, whereas `writeMedia` leaves it out.
    if (video.simulcast) info.video.simulcast = readLayers(video.simulcast)
  }
  return info
}

export function writeMedia({ audio, video }: MediaInfo): WireMedia {
  const media: WireMedia = {}
  // The source has to follow the spread, so that the text replaces the number.
  if (audio) media.audio = { ...audio, source: AUDIO_SOURCES[audio.source] ?? '' }
  if (video) {
    // Taken out of the rest, so that the layers go out only in the form built below.
    const { simulcast, ...rest } = video
    media.video = { ...rest, source: VIDEO_SOURCES[video.source] ?? '' }
    // These layers keep their numeric `type` beside the `rid`, unlike those of `writeLayers`.
    if (simulcast?.length) media.video.simulcast = simulcast.map((layer) => ({ ...layer, rid: layerId(layer.type) }))
  }
  return media
}

/** A stream as the login's answer lists it. */
export function readStream({ userId, streamId, type, info }: WireStream): StreamInfo {
  const stream: StreamInfo = { userId, streamId, type: indexIn(STREAM_TYPES, type) }
  // The key is missing, not undefined, when no media was told, as when a notification has no
  // `media`.
  if (info) stream.info = readMedia(info)
  return stream
}

/** A stream as its notification tells it. */
export const readAddedStream = ({ userId, streamId, data }: Extract<StreamNotification, { type: 'add' }>): StreamInfo =>
  readStream({ userId, streamId, type: data.type, info: data.media?.info })
