/** Which conversations the lists of all conversations show, and how. */
import type { ChatListItem } from '../../shared/service/conversations'

/** Notes of recordings have a place of their own since then. */
const RECORDING_NOTES = '录音纪要'
const NOTES_MOVED = '2025-05-20 00:00:00'
/** Its conversations need what this client doesn't have. */
const BLOCKED_AGENT = '有声绘本创作助手'

const isListedGeneral = ({ title, createTime }: ChatListItem): boolean =>
  title !== RECORDING_NOTES || createTime < NOTES_MOVED

/** Agents without a picture stay out of sight; characters never have one here. */
const isListedWithAgent = ({ botAvatar, botTitle = '', personalityId }: ChatListItem): boolean =>
  Boolean(botAvatar || personalityId) && botTitle.trim() !== BLOCKED_AGENT

export const listedConversations = (general: readonly ChatListItem[]): ChatListItem[] => general.filter(isListedGeneral)

/** @param mixed conversations with agents and characters */
export const listedWithAgents = (mixed: readonly ChatListItem[]): ChatListItem[] => mixed.filter(isListedWithAgent)

/** Times of the service compare as text. Old entries may lack both. */
export const changeTime = ({ updateTime, createTime }: Partial<ChatListItem>): string => updateTime || createTime || ''

export const newestFirst = (list: readonly ChatListItem[]): ChatListItem[] =>
  list.toSorted((one, other) => {
    const [time, otherTime] = [changeTime(one), changeTime(other)]
    if (time === otherTime) return 0
    return time < otherTime ? 1 : -1
  })

/** The name of an agent or a character stands for a conversation with it. */
export const listedName = ({ botTitle, agentName, title, chatListName, name }: ChatListItem): string =>
  botTitle || agentName || title || chatListName || name || '未命名任务'
