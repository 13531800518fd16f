import { Button } from 'antd'
import { useState } from 'react'
import { showPictures } from '../../preview'
import { Icon } from '../../shell/ui/Icon'
import { parseMultiAudioFrame } from '../legacy/multiAudio'
import type { ChatAnswerRecord } from '../records'
import { firstText } from '../values'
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
  return picture && <Picture key={picture} address={picture} />
}

function Picture({ address }: { address: string }) {
  const [attempt, setAttempt] = useState(0)
  const [failed, setFailed] = useState(false)
  if (failed) {
    const retry = (): void => {
      setFailed(false)
      setAttempt(attempt + 1)
    }
    return (
      <p role="alert">
        图片没能打开{' '}
        <Button size="small" onClick={retry}>
          重试
        </Button>
      </p>
    )
  }
  return (
    <button
      type="button"
      aria-label="放大图片"
      className={css.picture}
      onClick={() => showPictures([{ url: address, fileName: '回答中的图片' }])}
    >
      <img key={attempt} src={address} alt="" onError={() => setFailed(true)} />
    </button>
  )
}

/** As large as a page's picture: what stands below keeps its place. */
const Drawing = () => (
  <p role="status" className={css.drawing}>
    正在画这一页
  </p>
)

const Film = ({ cover }: { cover: string }) => (
  <figure className={css.film}>
    {cover ? <img src={cover} alt="" /> : <Icon name="play" />}
    <figcaption>视频</figcaption>
  </figure>
)

/** Nothing when the instruction can't be read. */
function spokenText(message: string): string {
  const frame = parseMultiAudioFrame(message)
  return frame.type === 'instruction' ? frame.content : ''
}
