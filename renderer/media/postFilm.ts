import { getDefaultStore } from 'jotai'
import type { VideoAnswerPost } from '../../shared/service/films'
import { currentBotId } from '../conversationList'
import { postVmsToBot } from './filmsApi'
import type { FilmTarget } from './mediaPage'

/**
 * Stores a film as a new answer of the conversation, after the answer that is still coming.
 * @returns its id; undefined when the user closed the dialog before that answer had ended
 */
export async function postFilm(
  { chatId, getLastSid, waitForTurn }: FilmTarget,
  film: Pick<VideoAnswerPost, 'ask' | 'content' | 'type' | 'thumbUrl'>,
): Promise<string | undefined> {
  if (!(await waitForTurn())) return undefined
  const { content } = film
  const about = { botId: getDefaultStore().get(currentBotId), chatId, sid: getLastSid(), clientType: 1 } as const
  return (await postVmsToBot({ ...film, ...about, answer: content })) ?? ''
}
