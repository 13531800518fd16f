import { useState } from 'react'
import { Icon } from '../../shell/ui/Icon'
import { parseMultiAudioFrame } from '../legacy/multiAudio'
import type { ChatAnswerRecord } from '../records'
import { firstText } from '../values'
import { AnswerPicture } from './AnswerPicture'
import { isFilm, pictureOfAnswer } from './mediaAnswer'
import css from './media.module.css'

/** The film, the picture or the spoken text that an answer is, or brings along. */
export function MultiModeAnswerBlock({ answerObj }: { answerObj: ChatAnswerRecord }) {
  const { type, error, message, pictureLoading } = answerObj
  if (pictureLoading) return <Drawing />
  const picture = pictureOfAnswer(answerObj)
  if (isFilm(answerObj)) return <Film cover={picture} />
  if (type === 'audio') return spokenText(message) && <p>{spokenText(message)}</p>
  const reason = type === 'picture' && firstText(error)
  if (reason) return <p>{reason}</p>
  return picture && <AnswerPicture key={picture} address={picture} name="回答中的图片" className={css.picture} />
}

/** As large as a page's picture: what stands below keeps its place. */
const Drawing = () => (
  <p role="status" className={css.drawing}>
    正在画这一页
  </p>
)

function Film({ cover }: { cover: string }) {
  const [failed, setFailed] = useState(false)
  return (
    <figure className={css.film}>
      {cover && !failed ? <img src={cover} alt="" onError={() => setFailed(true)} /> : <Icon name="play" />}
      <figcaption>视频</figcaption>
    </figure>
  )
}

/** Nothing when the instruction can't be read. */
function spokenText(message: string): string {
  const frame = parseMultiAudioFrame(message)
  return frame.type === 'instruction' ? frame.content : ''
}
