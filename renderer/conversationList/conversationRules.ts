/** How conversations are named and how each of them opens. */
import type { ChatListItem, QuickPromptInfo } from '../../shared/service/conversations'

export type DeskMode = 'work' | 'chat'
/** What a question of the chat may be besides a plain one. */
export interface Capability {
  buttonsName: string
  buttonsType: number
}

export const NO_CAPABILITY: Capability = { buttonsName: '', buttonsType: 0 }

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

export interface Opening {
  mode: DeskMode
  /** What its questions go on with. */
  capability: Capability
  readOnly: boolean
}

/** How a stored conversation opens. */
export function openingOf(item: OpenableConversation, record: CapabilityRecord | null | undefined): Opening {
  const { buttonsName = '', funcType = '' } = record ?? {}
  if (isTaskHelperEntry(record ?? {})) return { mode: 'work', capability: NO_CAPABILITY, readOnly: false }
  const readOnly =
    Boolean(item.botId || item.personalityId || item.specialType) ||
    Boolean(buttonsName && !openNames.has(buttonsName)) ||
    Boolean(funcType && !openFunctions.has(funcType))
  const buttonsType = retained[buttonsName]
  const goesOn = !readOnly && buttonsType !== undefined
  return { mode: 'chat', capability: goesOn ? { buttonsName, buttonsType } : NO_CAPABILITY, readOnly }
}

export const conversationName = (item: ChatListItem): string => item.chatListName || item.name || item.title || ''

/** The conversation that a link names, or nothing when it names none that can exist. */
export function chatIdFromQuery(query: string | URLSearchParams): number | undefined {
  const id = Number(new URLSearchParams(query).get('chatId'))
  return Number.isSafeInteger(id) && id > 0 ? id : undefined
}
