/** How conversations are named and how each of them opens. */
import type { ChatListItem, QuickPromptInfo } from '../../shared/service/conversations'

export type DeskMode = 'work' | 'chat'
/** The capability that the next question goes with. */
export interface NextQuestion {
  buttonsName: string
  buttonsType: number
}

/** The capability that the composer is in also tells the mode. */
export const WORK_BUTTONS: NextQuestion = { buttonsName: 'task_helper', buttonsType: 0 }
export const CHAT_BUTTONS: NextQuestion = { buttonsName: '', buttonsType: 0 }

export const modeOf = ({ buttonsName }: NextQuestion): DeskMode =>
  buttonsName === WORK_BUTTONS.buttonsName ? 'work' : 'chat'

/** What a message from another window may hand over: a list entry, or just its id. */
export type OpenableConversation = Pick<
  ChatListItem,
  'botId' | 'botTitle' | 'personalityId' | 'agentName' | 'specialType'
> & { id: number | string }

type CapabilityRecord = Partial<Pick<QuickPromptInfo, 'buttonsName' | 'type' | 'funcType'>>

/** Capabilities that go on when their conversation is opened again, with their numbers. */
const retained: Readonly<Record<string, number>> = { answer_question: 28, text_translation: 29, image_generation: 4 }
const openNames = new Set(['usaul_write', 'normal', 'chat', ...Object.keys(retained)])
const openFunctions = new Set(['通用', '普通对话', '对话', '解题答疑', '文本翻译', '图像生成'])

const isTaskHelperEntry = ({ buttonsName, type, funcType }: CapabilityRecord): boolean =>
  buttonsName === 'task_helper' || type === 'task_helper' || funcType === '任务助手' || funcType === '任务助理'

/** How a stored conversation opens: in work mode, in chat mode, or only to be read. */
export function openingOf(
  item: OpenableConversation,
  record: CapabilityRecord | null | undefined,
): { nextQuestion: NextQuestion; readOnly: boolean } {
  const { buttonsName = '', funcType = '' } = record ?? {}
  if (isTaskHelperEntry(record ?? {})) return { nextQuestion: WORK_BUTTONS, readOnly: false }
  const readOnly =
    Boolean(item.botId || item.personalityId || item.specialType) ||
    Boolean(buttonsName && !openNames.has(buttonsName)) ||
    Boolean(funcType && !openFunctions.has(funcType))
  const buttonsType = retained[buttonsName]
  if (readOnly || buttonsType === undefined) return { nextQuestion: CHAT_BUTTONS, readOnly }
  return { nextQuestion: { buttonsName, buttonsType }, readOnly }
}

export const conversationName = (item: ChatListItem): string => item.chatListName || item.name || item.title || ''

/** The conversation that a link names, or nothing when it names none that can exist. */
export function chatIdFromQuery(query: string): number | undefined {
  const id = Number(new URLSearchParams(query).get('chatId'))
  return Number.isSafeInteger(id) && id > 0 ? id : undefined
}
