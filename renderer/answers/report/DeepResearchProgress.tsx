import { Switch } from 'antd'
import { useAtom } from 'jotai'
import { isEqual } from 'lodash-es'
import { memo, useDeferredValue, useState } from 'react'
import { MarkdownAnswer } from '../../markdown'
import { openLink } from '../../shell/openLink'
import { Icon } from '../../shell/ui/marks/Icon'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { Spark } from '../../shell/ui/marks/Spark'
import { Running } from '../process/Running'
import { Foldable } from '../pieces/Foldable'
import css from './DeepResearchProgress.module.css'
import type { ResearchChapter, ShownReport } from './readReport'
import { researchSteps, type ResearchStep } from './researchSteps'
import { isAllowNotice } from './state'
import { useBodyEnd } from './useBodyEnd'
import { useOneByOne } from './useOneByOne'

interface DeepResearchProgressProps extends Pick<ShownReport, 'thinking' | 'chapters' | 'step' | 'time'> {
  /** More of the report is coming. */
  running?: boolean
  startsFolded?: boolean
}

/** What is studied for a report; the text that is written meanwhile doesn't draw it again. */
export const DeepResearchProgress = memo(function DeepResearchProgress(props: DeepResearchProgressProps) {
  const { thinking, time, running = false, startsFolded = false } = props
  const [choice, setChoice] = useState<boolean>()
  const [hasRun] = useState(running)
  const offersNotice = useDeferredValue(hasRun, false) // making the switch takes as long as all the rest
  const isOpen = choice ?? !startsFolded
  if (!thinking) return null
  return (
    <section aria-label="研究过程" className={css.progress}>
      <header>
        <Spark running={running} />
        <p>{running ? <Running>深度研究中...</Running> : <Result time={time} />}</p>
        {running && <small>预计5~10分钟</small>}
        <span className={css.space} />
        {/* the kit takes its styles away with the last switch, and the browser then goes through the whole report */}
        {offersNotice && <NoticeSwitch hidden={!running} />}
        <IconButton
          icon={isOpen ? 'fold' : 'unfold'}
          label={isOpen ? '收起研究过程' : '展开研究过程'}
          expanded={isOpen}
          onClick={() => setChoice(!isOpen)}
        />
      </header>
      {isOpen && <Steps {...props} />}
    </section>
  )
})

/** So many steps fill the body. */
const FILLS_BODY = 2

/** While they grow, they stay at their end until the reader scrolls. */
function Steps({ running = false, ...report }: DeepResearchProgressProps) {
  const { body, content } = useBodyEnd(running)
  const steps = researchSteps(report, running)
  const count = useOneByOne(steps.length, running ? 0 : FILLS_BODY)
  return (
    <div ref={body} className={css.body} tabIndex={0} role="group" aria-label="研究步骤">
      <ol ref={content}>
        {steps.slice(0, count).map((step, index) => (
          <Step key={index} {...step} />
        ))}
      </ol>
    </div>
  )
}

/** The stored report has new objects for what the running one showed. */
const Step = memo(function Step({ title, isRunning, text, chapter }: ResearchStep) {
  return (
    <li>
      {text || chapter ? (
        <Foldable title={title} running={isRunning} startsOpen>
          {text && <Thoughts text={text} complete={!isRunning} />}
          {chapter && <Chapter chapter={chapter} />}
        </Foldable>
      ) : (
        <p className={css.plain}>{title}</p>
      )}
    </li>
  )
}, isEqual)

/** One that was stopped or broke off has no time. */
const Result = ({ time }: Pick<ShownReport, 'time'>) =>
  time ? `深度研究已完成 · ${time.min}m${time.sec}s` : '深度研究已停止'

function NoticeSwitch({ hidden }: { hidden: boolean }) {
  const [isAllowed, setAllowed] = useAtom(isAllowNotice)
  return (
    <label className={css.notice} hidden={hidden}>
      完成时提醒我
      <Switch size="small" checked={isAllowed} onChange={setAllowed} />
    </label>
  )
}

const Thoughts = ({ text, complete = true }: { text: string; complete?: boolean }) => (
  <MarkdownAnswer mdText={text} isAnswerComplete={complete} showStreamingCursor={false} isThinking showQuote={false} />
)

/** Drawn again only when something was added to it. */
const Chapter = memo(function Chapter({ chapter }: { chapter: ResearchChapter }) {
  return chapter.entries.map(({ thinking, queries, pages }, index) => (
    <div key={index} className={css.entry}>
      {thinking && (
        <Foldable title="思考分析" startsOpen>
          <Thoughts text={thinking} />
        </Foldable>
      )}
      {queries.length > 0 && (
        <Foldable title={`搜索并学习：${queries.join('、')}`} startsOpen>
          <ul>
            {pages.map(({ title, url }, place) => (
              <li key={place}>
                <button type="button" title={title} onClick={() => openLink(url)}>
                  <Icon name="globe" size={16} />
                  <span>{title}</span>
                </button>
              </li>
            ))}
          </ul>
        </Foldable>
      )}
    </div>
  ))
})
