import { atom, getDefaultStore } from 'jotai'
import { type ChatAnswerRecord, firstText, isRecommendQAtom, usesPluginAtom } from '../../../conversation'
import { answers } from '../../../../shared/service/answers'
import { conversationAtom, isBotMode, useAiCharacterStore } from '../../../conversationList'
import { call } from '../../../shell/api/call'
import { persistedLocale } from '../../../shell/texts/locale'
import { chatTypeAtom } from '../../../uploads'

interface Recommended {
  /** Of the answer after which they are offered. */
  sid: string
  /** null while they are being thought of. */
  questions: string[] | null
}

const { get, set } = getDefaultStore()
const recommended = conversationAtom<Recommended | null>(null)
export const recommendedAtom = atom((read) => read(recommended))

const SHORTEST = 3

const isOffered = (): boolean =>
  get(isRecommendQAtom) &&
  persistedLocale === 'zh' &&
  get(chatTypeAtom).initType === null &&
  !get(isBotMode) &&
  !useAiCharacterStore.getState().isAiMode &&
  !get(usesPluginAtom)

/** Finds questions with which the conversation may go on after an answer. Without any, nothing is shown. */
export async function getRecommendQlist(query: string, answer: ChatAnswerRecord): Promise<void> {
  if (query.length < SHORTEST || !isOffered()) return
  const wanted: Recommended = { sid: firstText(answer.sid), questions: null }
  set(recommended, wanted)
  try {
    const found = (await call(answers.questionsAfterOlderAnswer, { body: { query, content: answer.message } })) ?? []
    // the user has asked something else meanwhile, or gone elsewhere
    if (get(recommended) !== wanted) return
    set(recommended, { ...wanted, questions: found.map(({ question }) => firstText(question)).filter(Boolean) })
  } catch (error) {
    if (get(recommended) === wanted) set(recommended, null)
    throw error
  }
}

export const clearRecommendQlist = (): void => set(recommended, null)
