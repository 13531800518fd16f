/*
 * Turns an answer's film into a link on the clipboard. The replay kept as text with the answer is
 * read and reshaped into a share request, and the address that comes back is copied within a
 * sentence. Whatever goes wrong after the text was found ends in one failure message.
 */
import type { VideoShareRequest } from '../../shared/service/films'
import type { ChatAnswerRecord } from '../conversation'
import { copyFormats } from '../markdown'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import { getVmsShareUrl } from './filmsApi'
import { readReplay, replayTextOf, type VmsReplayRecord } from './live/replay'

const FAILED = '分享链接获取失败，请稍后重试'

const requestOf = ({ newStartProps, newGoingProps, roomId }: VmsReplayRecord): VideoShareRequest => ({
  roomId,
  anchorId: newStartProps.ava,
  bgMusicUrl: newStartProps.bgm,
  vcn: newStartProps.vcn,
  content: newGoingProps.content,
  ctrlW: newGoingProps.ctrlW ?? '',
  aspect: 0,
  format: 'mp4',
  ratio: '1080',
  needSubtitle: 1,
  defaultImgUrl: newStartProps.bgi,
})

/** Puts a link to an answer's film on the clipboard. It can be shared once it was played. */
export async function shareVideo(answer: ChatAnswerRecord): Promise<void> {
  const text = replayTextOf(answer)
  // Without that text there is nothing to build a request from, so the service isn't asked.
  if (!text) return void popups.message.info('请先观看视频后再分享')
  try {
    const replay = readReplay(text)
    const address = replay && (await getVmsShareUrl(requestOf(replay)))
    // An unreadable replay, a missing address and a refused copy count as one failure; throwing
    // brings them to the `catch`.
    if (!address || !copyFormats({ 'text/plain': `我用Ondrel大模型做了一条视频，快来看看：${address}` }))
      throw new Error(FAILED)
    void popups.message.success('分享链接已复制到剪切板')
  } catch (error) {
    tellFailure(error, FAILED)
  }
}
