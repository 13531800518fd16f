import { useContext, useState } from 'react'
import { parseMultiAudioFrame, type ChatAnswerRecord, firstText, isFilm, pictureOfAnswer } from '../../conversation'
import { useBotStore } from '../../conversationList'
import { Icon } from '../../shell/ui/marks/Icon'
import { AnswerPlacesContext } from '../timeline/answerPlaces'
import { AnswerPicture } from './AnswerPicture'
import css from './media.module.css'

interface MultiModeAnswerBlockProps {
  answerObj: ChatAnswerRecord
  /** Films can be made into new ones. */
  canEdit?: boolean
}

/** The film, the picture or the spoken text that an answer is, or brings along. */
export function MultiModeAnswerBlock({ answerObj, canEdit = false }: MultiModeAnswerBlockProps) {
  const { type, error, message, pictureLoading } = answerObj
  if (pictureLoading) return <Drawing />
  const picture = pictureOfAnswer(answerObj)
  if (isFilm(answerObj)) return <Film answer={answerObj} cover={picture} canEdit={canEdit} />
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

const CHANGES = ['变更形象', '调整音库', '替换背景']

function Film({ answer, cover, canEdit }: { answer: ChatAnswerRecord; cover: string; canEdit: boolean }) {
  const [failed, setFailed] = useState('')
  const { films } = useContext(AnswerPlacesContext)
  const isWish = useBotStore(({ botDetailInfo }) => botDetailInfo?.channel === 'wish')
  const picture = cover && cover !== failed && <img src={cover} alt="" onError={() => setFailed(cover)} />
  // until its end an answer has no name at the service, which keeps how its film was played
  if (!films || !answer.sid) return <figure className={css.film}>{picture || <Icon name="play" />}</figure>
  return (
    <>
      <button type="button" className={css.film} aria-label="播放视频" onClick={() => films.open(answer)}>
        {picture}
        <span className={css.play}>
          <Icon name="play" size={28} />
        </span>
      </button>
      {isWish && canEdit && (
        <p className={css.changes}>
          您还可以{' '}
          {CHANGES.map((change) => (
            <button key={change} type="button" onClick={() => films.edit(answer)}>
              {change}
            </button>
          ))}
        </p>
      )}
    </>
  )
}

/** Nothing when the instruction can't be read. */
function spokenText(message: string): string {
  const frame = parseMultiAudioFrame(message)
  return frame.type === 'instruction' ? frame.content : ''
}
