/** What a conversation was started with is kept by the service, which the desk asks when it opens the conversation. */
import type { Id } from '../../../shared/service/endpoint'
import { saveQuickPromptInfo } from '../../conversationList'
import { type ChatDraft, labelOf } from '../../conversation'

interface SentQuestion {
  /** Empty when the question begins a conversation. */
  chatId: Id
  content: ChatDraft['now']
  /** The question after the capability's template. */
  prompt: string
  /** Of the first attachment. */
  fileId?: Id | null
}

interface Extra {
  funcType: string
  dialogChatId?: Id
}

const usingTaskValues = new Set([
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
])
const usingText = new Set(['web_page_summary', 'code_debugging', 'general_write'])

function saveFunctionSelection(question: SentQuestion, query: string, extra?: Extra): void {
  const { chatId, content, fileId } = question
  const { buttonsName } = content.capability
  const funcType = labelOf(buttonsName)
  const { slideTemplate = 0 } = content.additions
  const slides = buttonsName === 'ppt_generation' && { content: [{ name: 'PPT类型', value: [slideTemplate] }] }
  saveQuickPromptInfo({
    funcType,
    ...extra,
    buttonsName,
    type: buttonsName,
    contentMap: { name: funcType, fileId, query, ...slides },
    chatId,
  }).catch((error: unknown) => console.warn('The start of the conversation was not saved', error))
}

/** Once the question is on its way. `createdChatId`: the conversation that was created for it. */
export function finishSend(sent: SentQuestion, createdChatId?: Id): void {
  const question = { ...sent, chatId: sent.chatId || createdChatId || '' }
  const { buttonsName } = question.content.capability
  if (usingTaskValues.has(buttonsName)) saveFunctionSelection(question, question.prompt)
  else if (buttonsName === 'ppt_generation') saveFunctionSelection(question, '')
  else if (usingText.has(buttonsName)) saveFunctionSelection(question, question.prompt)
  else if (buttonsName === 'usaul_write' || buttonsName === '')
    saveFunctionSelection(question, question.prompt, { funcType: '通用', dialogChatId: createdChatId })
}
