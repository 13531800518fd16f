import { type ChatSession, useChat } from '../../conversation'
import { Thinking } from '../process/Thinking'
import { isWaiting } from './useTimeline'

/** What comes after the last entry while an answer of the older protocol hasn't begun. */
export const NextAnswer = ({ session }: { session: ChatSession }) => useChat(session, isWaiting) && <Thinking />
