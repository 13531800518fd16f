/** The user's conversations. Every reader of these lists in a page goes this way. */
import { atom, getDefaultStore } from 'jotai'
import type { ChatListItem } from '../../shared/service/conversations'
import { isCancelled } from '../shell/api'
import { SharedLoad } from '../shell/api/sharedLoad'
import { getChatListV2, getMixedChatList } from './conversationsApi'
import { dialogListAtom, mixedChatListAtom } from './state'

const { get, set } = getDefaultStore()

/** One empty entry would take the whole desk away. */
const asList = (value: unknown): ChatListItem[] => (Array.isArray(value) ? value.filter(Boolean) : [])

export const generalConversations = new SharedLoad(async () => asList(await getChatListV2()))
/** Conversations with agents and AI characters. */
export const mixedConversations = new SharedLoad(async () => asList(await getMixedChatList()))

/** A list that says nothing new isn't drawn again: it may hold thousands. */
const sameOr = (known: ChatListItem[], list: ChatListItem[]): ChatListItem[] =>
  known.length === list.length && JSON.stringify(known) === JSON.stringify(list) ? known : list

/** Of the general conversations. `failed`: they could not be loaded last time. */
export const listLoadAtom = atom({ loading: true, failed: false })

/** Of the others. `known`: a load has ended. `account` is another number for each account. */
export const mixedLoadAtom = atom({ account: 0, known: false, failed: false })

/** Raised by every load: results of an older one are dropped. */
let latest = 0

/** @param changed the caller knows of a change: a load begun before it won't do */
export async function refreshConversations({ changed = false } = {}): Promise<ChatListItem[]> {
  const turn = ++latest
  set(listLoadAtom, ({ failed }) => ({ failed, loading: true }))
  let failed = get(listLoadAtom).failed
  try {
    const list = await (changed ? generalConversations.reload() : generalConversations.read())
    if (turn === latest) set(dialogListAtom, (known) => sameOr(known, list))
    failed = false
    return list
  } catch (error) {
    if (!isCancelled(error)) failed = true
    throw error
  } finally {
    if (turn === latest) set(listLoadAtom, { loading: false, failed })
  }
}

/** Conversations with agents and AI characters. */
export async function refreshMixedConversations(): Promise<void> {
  const { account: begun } = get(mixedLoadAtom)
  const update = (failed: boolean): void =>
    set(mixedLoadAtom, (load) => (load.account === begun ? { ...load, known: true, failed } : load))
  try {
    const list = await mixedConversations.reload()
    if (get(mixedLoadAtom).account === begun) set(mixedChatListAtom, (known) => sameOr(known, list))
    update(false)
  } catch (error) {
    if (!isCancelled(error)) update(true)
    throw error
  }
}

/** Nothing of the former account stays, however late its lists come. */
export function forgetConversations(): void {
  latest++
  set(dialogListAtom, [])
  set(mixedChatListAtom, [])
  set(mixedLoadAtom, ({ account }) => ({ account: account + 1, known: false, failed: false }))
}

interface BothLists {
  /** Both lists, newest first. */
  mixedList: ChatListItem[]
  chatList: ChatListItem[]
  botList: ChatListItem[]
}

const changedAt = ({ updateTime = '' }: ChatListItem): number => Date.parse(updateTime) || 0

/** All conversations of the user; three empty lists when either kind can't be loaded. */
export async function getNormalAndBotMixList(): Promise<BothLists> {
  try {
    const [chatList, botList] = await Promise.all([generalConversations.reload(), mixedConversations.reload()])
    const mixedList = [...chatList, ...botList].toSorted((one, other) => changedAt(other) - changedAt(one))
    return { mixedList, chatList, botList }
  } catch (error) {
    console.error('getNormalAndBotMixList error', error)
    return { mixedList: [], chatList: [], botList: [] }
  }
}
