import { getDefaultStore } from 'jotai'
import type { VideoAnswerPost } from '../../shared/service/films'
import { currentBotId } from '../conversationList'
import { postVmsToBot } from './filmsApi'
import type { FilmTarget } from './mediaPage'

/** Stores a film as a new answer of the conversation. @returns its id */
export async function postFilm(
  { chatId, getLastSid }: FilmTarget,
  film: Pick<VideoAnswerPost, 'ask' | 'content' | 'type' | 'thumbUrl'>,
): Promise<string> {
  const { content } = film
  const about = { botId: getDefaultStore().get(currentBotId), chatId, sid: getLastSid(), clientType: 1 } as const
  return (await postVmsToBot({ ...film, ...about, answer: content })) ?? ''
}
