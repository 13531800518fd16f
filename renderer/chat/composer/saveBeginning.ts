/** What a conversation was started with is kept by the service, which the desk asks when it opens the conversation. */
import type { Id } from '../../../shared/service/endpoint'
import { saveQuickPromptInfo } from '../../conversationList'
import { GENERAL, labelOf, type Question } from '../../conversation'

/** Capabilities whose conversations keep the question that they began with. */
const usingText = new Set([
  'content_writing',
  'chinese_english_translation',
  'text_polishing',
  'travel_guide',
  'image_generation',
  'answer_question',
  'text_translation',
  'study_plan',
  'home_fitness',
  'children_education',
  'short_video_script',
  'creative_advertising_slogan',
  'code_generation',
  'web_page_summary',
  'code_debugging',
  'general_write',
])

/**
 * Once the question is on its way.
 * @param chatId empty when the question began a conversation, which was created for it
 */
export function saveBeginning(question: Question, chatId: Id, createdChatId?: Id): void {
  const { text, capability: buttonsName = '', files = [], slideTemplate = 0 } = question
  const isPlain = buttonsName === '' || buttonsName === GENERAL
  const makesSlides = buttonsName === 'ppt_generation'
  if (!isPlain && !makesSlides && !usingText.has(buttonsName)) return
  const name = labelOf(buttonsName)
  saveQuickPromptInfo({
    funcType: isPlain ? '通用' : name,
    ...(isPlain && { dialogChatId: createdChatId }),
    buttonsName,
    type: buttonsName,
    contentMap: {
      name,
      fileId: files[0]?.fileId,
      query: makesSlides ? '' : text,
      ...(makesSlides && { content: [{ name: 'PPT类型', value: [slideTemplate] }] }),
    },
    chatId: chatId || createdChatId || '',
  }).catch((error: unknown) => console.warn('The start of the conversation was not saved', error))
}
