import { atom } from 'jotai'
import { buttonsInfo } from '../../conversation'

/** Examples stand under the composer for these capabilities. */
const pages = new Map(
  Object.entries({
    ai_search: 'aiSearch',
    ai_search_deep: 'aiSearch',
    general_write: 'generalWrite',
    answer_question: 'answerQuestion',
    text_translation: 'textTranslation',
    image_generation: 'imageGenPage',
    help_read: 'helpRead',
    ppt_generation: 'pptPage',
    zq_melvar: 'contentPage',
  } as const),
)

/** What stands under the composer of a new conversation; "adPage": the cards. */
export const specialPageTypeAtom = atom((get) => pages.get(get(buttonsInfo).buttonsName as never) ?? 'adPage')
