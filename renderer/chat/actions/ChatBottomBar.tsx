/*
 * Adds to an answer's toolbar the buttons that depend on its kind and on what the desk offers:
 * editing, keeping, redrawing and making a note. If the question is known, NextSteps adds ways to
 * go on, which send a new question through handleSendBtnClick. Those appear under the newest
 * answer only and are disabled while nothing can be asked.
 */
import { ActionButton } from '../../answers'
import {
  asFields,
  type ChatAnswerRecord,
  type ChatQuestionRecord,
  firstText,
  isBusy,
  useChat,
  gatherQuestion,
} from '../../conversation'
import { useBotStore } from '../../conversationList'
import { Icon } from '../../shell/ui/marks/Icon'
import type { ChatPage } from '../ChatPage'
import { handleSendBtnClick } from '../handleSendBtnClick'
import css from './ChatBottomBar.module.css'
import { collectNote } from './collectNote'
import { EditButton } from './EditButton'
import { KeepButton } from './KeepButton'
import { RedrawButton } from './RedrawButton'

interface ChatBottomBarProps {
  page: ChatPage
  answer: ChatAnswerRecord
  /**
   * Without it the answer can still be kept, but NextSteps is left out.
   */
  question?: ChatQuestionRecord
  /** What there is to read in the answer. */
  text: string
}

/** What can be done with an answer beside what the toolbar has for all. */
export function ChatBottomBar({ page, answer, question, text }: ChatBottomBarProps) {
  // A desk without places gives two undefined openers, and the buttons that need them are not
  // rendered.
  const { openNotes, openVedrix } = page.desk.places ?? {}
  return (
    <>
      {openVedrix && <EditButton answer={answer} openVedrix={openVedrix} />}
      <KeepButton answer={answer} question={question} text={text} />
      <RedrawButton page={page} answer={answer} />
      {answer.intention === 'document' && openNotes && (
        <ActionButton
          icon={<Icon name="text" size={18} />}
          label="收藏OCR笔记"
          onClick={() => void collectNote(text, openNotes)}
        />
      )}
      {question && <NextSteps page={page} answer={answer} question={question} />}
    </>
  )
}

/**
 * Each name is used twice: as the key of its label in the answer's workflowOperation, and as the
 * value sent back when the button is pressed.
 */
const WORKFLOW_STEPS = ['abort', 'ignore'] as const

interface NextStepsProps {
  page: ChatPage
  answer: ChatAnswerRecord
  /**
   * Required here, because the deep search asks its message once more.
   */
  question: ChatQuestionRecord
}

/** How the newest answer can go on. */
function NextSteps({ page, answer, question }: NextStepsProps) {
  // The list runs from newest to oldest, so the newest entry is at index 0. As soon as another
  // question is put there, the steps under this answer vanish.
  const isNewest = useChat(page.session, ({ mergedList }) => mergedList[0]?.sid === answer.sid)
  const cannotAsk = useChat(page.session, (state) => isBusy(state) || !state.enabled)
  const agentVersion = useBotStore(({ botDetailInfo }) => botDetailInfo?.version ?? 0)
  if (!isNewest) return null
  const { resFunctionType, protocolType, workflowOperation } = answer
  // Below version 2, or without usable fields, this is an empty object and no workflow button
  // appears. With version 2 and a label for abort alone, there is just that one button.
  const labels = (agentVersion >= 2 && asFields(workflowOperation)) || {}
  return (
    <>
      {resFunctionType === 'ai_search' && protocolType !== 1 && (
        <button
          type="button"
          className={css.step}
          disabled={cannotAsk}
          onClick={() => void handleSendBtnClick(page, gatherQuestion(question.message, 'ai_search_deep'))}
        >
          深度搜索
        </button>
      )}
      {WORKFLOW_STEPS.map((step) => {
        // Both the caption of the button and the text of the question it sends.
        const label = firstText(labels[step])
        return (
          label && (
            <button
              key={step}
              type="button"
              className={css.step}
              disabled={cannotAsk}
              onClick={() => {
                // Hides the outer question on purpose of this handler: what is sent is the label,
                // not the question asked before.
                const question = gatherQuestion(label)
                // one that didn't go needs no place in the composer: the button is still there
                void handleSendBtnClick(page, { ...question, workflowOperation: step, giveBack: () => {} })
              }}
            >
              {label}
            </button>
          )
        )
      })}
    </>
  )
}
