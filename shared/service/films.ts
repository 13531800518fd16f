import { endpoint, type Id } from './endpoint'

/** How a virtual person shall look and sound. Descriptions (JSON) at first, the ids that they led to afterwards. */
export interface VmsStartProps {
  ava: string
  /** At first the spoken text: the service finds a background for it. */
  bgi: string
  bgm: string
  vcn: string
  thumbnail: string
  editMode?: true
  /** Where the person stands. */
  scene?: string | null
}

/** What comes back from `start`, as JSON text. */
export interface VmsStartResult {
  header: {
    /** "telvo://HOST:PORT/…/ROOM" */
    stream_url?: string
    session: string
  }
  payload: { ava_id: string; bgi_id: string; bgm_id: string; vcn_id: string; thumbnail: string }
}

export interface VmsGoingProps {
  session: string
  /** The text to speak. */
  content: string
  vcn: string
  /** JSON text of what accompanies the words. */
  ctrlW: string | null
}

/** What comes back from `going`, as JSON text. */
export interface VmsGoingResult {
  payload: {
    bgi: { Sentence: string }[]
    /** In Base64. */
    ctrlw_text: string
    vcn_id: string
  }
}

export interface VmsAvatar {
  picUrl: string
  name: string
  oldId: Id
}

export interface VmsSpeaker {
  vcn: string
  name: string
  picUrl: string
  /** A sample. */
  audioUrl: string
}

export interface VmsMusic {
  name: string
  audioUrl: string
}

export interface VmsConfigList {
  ava: VmsAvatar[]
  speaker: VmsSpeaker[]
  bgm: VmsMusic[]
}

/** A film that becomes an answer of the conversation. */
export interface VideoAnswerPost {
  botId: Id
  ask: string
  content: string
  answer: string
  clientType: 1
  sid: string
  type: 'video' | 'multi_video_edited'
  chatId: Id
  thumbUrl?: string
}

export interface VideoShareRequest {
  roomId: string
  anchorId: string
  bgMusicUrl: string
  vcn: string
  content: string
  ctrlW: string
  aspect: 0
  format: 'mp4'
  ratio: '1080'
  needSubtitle: 1
  defaultImgUrl: string
}

const vms = (name: string) => `zidezeze-chat/u/vms/${name}`

/** Films in which a virtual person speaks, live in a room of the media library. */
export const films = {
  start: endpoint<{ body: VmsStartProps; answer: string }>('POST', vms('start')),
  /** Lets the person speak. */
  going: endpoint<{ body: VmsGoingProps; answer: string }>('POST', vms('going')),
  /** Signs the user in to the media server. */
  signature: endpoint<{ answer: string }>('POST', vms('auth')),
  /** Keeps how an answer was played: its `url` from then on. */
  keep: endpoint<{ body: { chatId: Id; sid: string; vmsJson: string } }>('POST', vms('nextSave')),
  /** Answers the address of a page. */
  share: endpoint<{ body: VideoShareRequest; answer: string }>('POST', vms('getVmsShareUrl')),
  /** Answers the new answer's `sid`. */
  post: endpoint<{ body: VideoAnswerPost; answer: string }>('POST', vms('toBot')),
  choices: endpoint<{ answer: VmsConfigList }>('GET', vms('config-list')),
  /** A list for each sentence. */
  backgrounds: endpoint<{ body: { contentList: string[] }; answer: { url: string }[][] }>(
    'POST',
    vms('all-background-list'),
  ),
}

/** Turns a text into a film, answered in the older protocol of answers. */
export const FILM_FROM_TEXT = 'zidezeze-chat/u/chat_message/bot-debug'
