/*
 * Lists other people who share a name with the person in the answer, as buttons that send a new
 * question about one of them. The list belongs to the newest answer while the session is idle, and
 * it goes away once another answer is newer. Sending is done by the function from AskHereContext;
 * without one nothing is drawn.
 */
import { useContext, useState } from 'react'
import type { AnswerPartProps } from '../../../answers'
import { asFields, ChatSession, firstText, isBusy, listOfFields, useChat, gatherQuestion } from '../../../conversation'
import { Icon } from '../../../shell/ui/marks/Icon'
import { AskHereContext } from './askHere'
import css from './companions.module.css'

/**
 * Stands in when no session is given, because the hook below needs one in each render. It is made
 * once, so that its identity stays the same between renders.
 */
const readOnly = new ChatSession()

/** Others of the same name. A click asks about one of them. */
export function PoliticianInfoList({ answer, session = readOnly }: AnswerPartProps) {
  const ask = useContext(AskHereContext)
  // The list is newest first, so entry 0 is the latest answer.
  const isNewest = useChat(session, (state) => state.mergedList[0]?.sid === answer.sid && !isBusy(state))
  const [isUnfolded, setUnfolded] = useState(false)
  const others = asFields(answer.otherPersons)
  const persons = listOfFields(others?.politicianVoList)
  if (!ask || !isNewest || persons.length === 0) return null
  const name = firstText(others?.name)

  const askAbout = (text: string, personId: string): void => {
    const question = gatherQuestion(text)
    // The chosen person's id is added to the agent of the question, if it has one; otherwise the
    // spread adds nothing. This list keeps no choice of its own, so there is nothing to give back.
    void ask({ ...question, ...(question.agent && { agent: { ...question.agent, personId } }), giveBack: () => {} })
  }
  return (
    <section aria-label={`其他${name}`} className={css.persons}>
      <p>
        查看其他<span title={name}>{name}</span>的人物信息 <small>（共{firstText(others?.num)}个）</small>
      </p>
      {(isUnfolded ? persons : persons.slice(0, 1)).map((person, index) => {
        // Same order as the names on the left. An absent id is sent as an empty string.
        const [id, title, position] = [person.id, person.title, person.position].map((value) => firstText(value))
        return (
          <button
            key={index}
            type="button"
            title={`${title}:${position}`}
            onClick={() => askAbout(`${title}：${position}`, id ?? '')}
          >
            {title}：{position}
          </button>
        )
      })}
      {persons.length > 1 && (
        <button type="button" className={css.fold} aria-expanded={isUnfolded} onClick={() => setUnfolded(!isUnfolded)}>
          {isUnfolded ? '收起' : '全部展开'}
          <Icon name={isUnfolded ? 'fold' : 'unfold'} size={16} />
        </button>
      )}
    </section>
  )
}
