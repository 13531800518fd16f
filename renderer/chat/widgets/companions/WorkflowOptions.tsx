import { useContext, useState } from 'react'
import type { AnswerPartProps } from '../../../answers'
import { asFields, ChatSession, firstText, isBusy, listOfFields, useChat, gatherQuestion } from '../../../conversation'
import { MarkdownAnswer } from '../../../markdown'
import { AskHereContext } from './askHere'
import css from './companions.module.css'

const readOnly = new ChatSession()

/** What an agent that goes step by step asks, with the answers to choose from. */
export function WorkflowOptions({ answer, session = readOnly }: AnswerPartProps) {
  const ask = useContext(AskHereContext)
  const isOpen = useChat(session, (state) => state.mergedList[0]?.sid === answer.sid && !isBusy(state) && state.enabled)
  const [chosen, setChosen] = useState('')
  const event = asFields(answer.workflowEventData)
  const options = listOfFields(event?.option).map(({ id, text, selected }) => ({
    id: firstText(id),
    text: firstText(text),
    isSelected: selected === true,
  }))
  const content = firstText(event?.content)

  const choose = async (id: string, text: string): Promise<void> => {
    setChosen(id)
    if (!(await ask?.({ ...gatherQuestion(text), workflowOperation: 'resume' }))) setChosen('')
  }
  return (
    <div className={css.options}>
      {content && <MarkdownAnswer mdText={content} from="cw" isAnswerComplete showStreamingCursor={false} />}
      {options.some(({ text }) => text) && (
        <div role="group" aria-label="选项">
          {options.map(
            ({ id, text, isSelected }) =>
              text && (
                <button
                  key={id}
                  type="button"
                  aria-pressed={isSelected || chosen === id}
                  disabled={!ask || !isOpen || !answer.isWorkflowResp || chosen !== ''}
                  onClick={() => void choose(id, text)}
                >
                  {text}
                </button>
              ),
          )}
        </div>
      )}
    </div>
  )
}
