/** What a conversation was started with is kept by the service, which the desk asks when it opens the conversation. */
import { getDefaultStore } from 'jotai'
import type { Id } from '../../../shared/service/endpoint'
import { saveQuickPromptInfo } from '../../conversationList'
import { askPptTemplateType } from '../../slides'
import { contentInfoOne } from './state'

/** The capability as it was chosen; `funcType` is its label. */
export interface FunctionSelection {
  funcType?: string
}

interface SentQuestion {
  /** Empty when the question begins a conversation. */
  chatId: Id
  capability: { buttonsName: string; buttonsType: number }
  selection: FunctionSelection | null
  /** The question after the capability's template. */
  prompt: string
  /** Of the first attachment. */
  fileId?: Id | null
}

interface Extra {
  funcType: string
  dialogChatId?: Id
}

const { get, set } = getDefaultStore()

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
  const { chatId, capability, selection, fileId } = question
  const { buttonsName, buttonsType } = capability
  const slides = buttonsType === 2 && { content: [{ name: 'PPT类型', value: [get(askPptTemplateType)] }] }
  saveQuickPromptInfo({
    ...selection,
    ...extra,
    buttonsName,
    type: buttonsName,
    contentMap: { name: selection?.funcType, fileId, query, ...slides },
    chatId,
  }).catch((error: unknown) => console.warn('The start of the conversation was not saved', error))
}

/** Once the question is on its way. `createdChatId`: the conversation that was created for it. */
export function finishSend(sent: SentQuestion, createdChatId?: Id): void {
  const question = { ...sent, chatId: sent.chatId || createdChatId || '' }
  const { buttonsName } = question.capability
  if (usingTaskValues.has(buttonsName)) {
    set(contentInfoOne, {})
    saveFunctionSelection(question, question.prompt)
  } else if (buttonsName === 'ppt_generation') saveFunctionSelection(question, '')
  else if (usingText.has(buttonsName)) saveFunctionSelection(question, question.prompt)
  else if (buttonsName === 'usaul_write' || buttonsName === '')
    saveFunctionSelection(question, question.prompt, { funcType: '通用', dialogChatId: createdChatId })
}
