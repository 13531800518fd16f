/*
 * Draws the question of a workflow step and its options as buttons. A press marks the option and
 * sends its text through AskHereContext as a question that resumes the workflow. If the question
 * isn't taken, the mark is removed and the user can choose again.
 */
import { useContext, useState } from 'react'
import type { AnswerPartProps } from '../../../answers'
import { asFields, ChatSession, firstText, isBusy, useChat, gatherQuestion } from '../../../conversation'
import { MarkdownAnswer } from '../../../markdown'
import { optionsOf } from '../../composer/workflowLock'
import { AskHereContext } from './askHere'
import css from './companions.module.css'

/**
 * Gives the hook a session when none is passed in.
 */
const readOnly = new ChatSession()

/** What an agent that goes step by step asks, with the answers to choose from. */
export function WorkflowOptions({ answer, session = readOnly }: AnswerPartProps) {
  const ask = useContext(AskHereContext)
  const isOpen = useChat(session, (state) => state.mergedList[0]?.sid === answer.sid && !isBusy(state) && state.enabled)
  // An index, where 0 is a valid choice, so it has to be compared with undefined.
  const [chosen, setChosen] = useState<number>()
  const event = asFields(answer.workflowEventData)
  const options = optionsOf(answer)
  const content = firstText(event?.content)

  const choose = async (index: number, text: string): Promise<void> => {
    const giveBack = (): void => setChosen(undefined)
    setChosen(index)
    // The option is marked before the question is sent, which locks all buttons against a second
    // press. A falsy result unlocks them, as does giveBack when the receiver calls it later.
    if (!(await ask?.({ ...gatherQuestion(text), workflowOperation: 'resume', giveBack }))) giveBack()
  }
  return (
    <div className={css.options}>
      {content && <MarkdownAnswer mdText={content} from="cw" isAnswerComplete showStreamingCursor={false} />}
      {options.length > 0 && (
        <div role="group" aria-label="选项">
          {options.map(({ text, selected }, index) => (
            <button
              key={index}
              type="button"
              aria-pressed={selected === true || chosen === index}
              disabled={!ask || !isOpen || !answer.isWorkflowResp || chosen !== undefined}
              onClick={() => void choose(index, firstText(text))}
            >
              {firstText(text)}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
