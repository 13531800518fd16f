/*
 * Lists the sentences of a film and, below them, the backgrounds proposed for the active one. It
 * keeps no state: the active sentence, the chosen address and the loaded candidates come from the
 * parent, and clicks go back to it as a number or an address. The sentences stay usable while the
 * backgrounds load or after they failed.
 */
import { loadable } from '../../shell/loadable'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import type { useLoaded } from '../../shell/useLoaded'
import { sentencesOf } from './editedFilm'
import css from './editing.module.css'

interface BackgroundChoiceProps {
  pieces: readonly string[]
  /** A list for each piece. */
  candidates: ReturnType<typeof useLoaded<{ url: string }[][]>>
  /** The number of the active one. */
  sentence: number
  /**
   * Gets a number counted from 0, which also picks the row of candidates: the third sentence gives
   * 2 and shows candidates.value[2]. Without such a row the grid stays empty.
   */
  onSentence: (sentence: number) => void
  /**
   * Compared by address, so a background that isn't among the candidates leaves none of them
   * pressed.
   */
  chosen: string | undefined
  onChoose: (address: string) => void
}

/** What stands behind the person while a sentence is said. */
export function BackgroundChoice(props: BackgroundChoiceProps) {
  const { pieces, candidates, sentence, onSentence, chosen, onChoose } = props
  return (
    <>
      <div className={`${css.rows} ${css.sentences}`}>
        {sentencesOf(pieces).map((text, index) => (
          <button key={index} type="button" aria-pressed={index === sentence} onClick={() => onSentence(index)}>
            {text}
          </button>
        ))}
      </div>
      {candidates.isFailed ? (
        <StateNotice kind="failed" title="没能加载背景" action={{ label: '重试', onClick: candidates.retry }} />
      ) : !candidates.value ? (
        <LoadingRows count={2} />
      ) : (
        <div className={css.backgrounds}>
          {candidates.value[sentence]?.map(({ url }, index) => (
            <button
              key={url}
              type="button"
              aria-label={`背景 ${index + 1}`}
              aria-pressed={url === chosen}
              onClick={() => onChoose(url)}
            >
              <img src={loadable(url)} alt="" />
              <span>16:9</span>
            </button>
          ))}
        </div>
      )}
    </>
  )
}
