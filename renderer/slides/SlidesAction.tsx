/*
 * Offers a button for making slides under the newest answer of the listed agents. The agent is
 * checked first, then the answer's position in the chat; a click only emits an event on the bus,
 * and the listener does the rest.
 */
import { useAtomValue } from 'jotai'
import { ActionButton, type AnswerPartProps } from '../answers'
import { type ChatSession, useChat } from '../conversation'
import { currentBotId } from '../conversationList'
import { eventBus } from '../shell/eventBus'
import { Icon } from '../shell/ui/marks/Icon'

/** Agents whose answers are often shown to others. */
const pptPromoteBotId = new Set(
  [
    '1623 2008722 2062862 18110 5403 1895 2127948 10855 6578 2069998 2095814 2488485 2183670 2081128 2318255 19189',
    '2468977 2100098 2220037 6603 2061732 2092192 1935 18710 2071666 4129 17964 2255909 2367805 2173480 2228327 2018444',
  ].flatMap((ids) => ids.split(' ')),
)

/** Under the newest answer of some agents: the next question, in a conversation of its own, makes slides. */
export function SlidesAction({ answer, session }: AnswerPartProps) {
  // The set holds strings and compares strictly, so a numeric id has to be converted or it would
  // never match.
  const isOffered = pptPromoteBotId.has(String(useAtomValue(currentBotId)))
  return isOffered && session && <OfNewest answer={answer} session={session} />
}

/**
 * A component of its own because useChat needs a session, which may be missing in SlidesAction,
 * and a hook can't be called conditionally there.
 */
function OfNewest({ answer, session }: Pick<AnswerPartProps, 'answer'> & { session: ChatSession }) {
  // The newest entry stands first in mergedList. As the selector gives a boolean, the button needs
  // a new render only when that answer changes.
  const isNewest = useChat(session, ({ mergedList }) => mergedList[0]?.sid === answer.sid)
  return (
    isNewest && (
      <ActionButton
        icon={<Icon name="monitor" size={18} />}
        label="立即生成PPT"
        onClick={() => eventBus.emit('handleOperationClick', { buttonsName: 'ppt_generation' })}
      />
    )
  )
}
