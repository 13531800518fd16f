/** The user's conversations. Every reader of these lists in a page goes this way. */
import { atom, getDefaultStore } from 'jotai'
import type { ChatListItem } from '../../shared/service/conversations'
import { isCancelled } from '../shell/api'
import { SharedLoad } from '../shell/api/sharedLoad'
import { getChatListV2, getMixedChatList } from './conversationsApi'
import { newestFirst } from './listedConversations'
import { takeSpare, withoutSpare } from './spareConversation'
import { dialogListAtom, mixedChatListAtom } from './state'

const { get, set } = getDefaultStore()

/** One empty entry would take the whole desk away. */
const asList = (value: unknown): ChatListItem[] => (Array.isArray(value) ? value.filter(Boolean) : [])

export const generalConversations = new SharedLoad(async () => withoutSpare(asList(await getChatListV2())))
/** Conversations with agents and AI characters. */
export const mixedConversations = new SharedLoad(async () => asList(await getMixedChatList()))

/** Most values are plain: whole lists as text would take ten times as long. */
const isSameValue = (one: unknown, other: unknown): boolean =>
  one === other || (typeof one === 'object' && JSON.stringify(one) === JSON.stringify(other))

function isSame(one: object, other: object): boolean {
  const entries = Object.entries(one)
  return (
    entries.length === Object.keys(other).length &&
    entries.every(([key, value]) => isSameValue(value, Reflect.get(other, key)))
  )
}

/** What says nothing new stays the same object and isn't drawn again: there may be thousands. */
function sameOr(known: ChatListItem[], list: ChatListItem[]): ChatListItem[] {
  const before = new Map(known.map((item) => [item.id, item]))
  const next = list.map((item) => {
    const old = before.get(item.id)
    return old && isSame(old, item) ? old : item
  })
  return next.length === known.length && next.every((item, index) => item === known[index]) ? known : next
}

/** Of the general conversations. `failed`: they could not be loaded last time. */
export const listLoadAtom = atom({ loading: true, failed: false })

/** Of the others. `known`: a load has ended. `account` is another number for each account. */
export const mixedLoadAtom = atom({ account: 0, known: false, failed: false })

/** Raised by every load: results of an older one are dropped. */
let latest = 0

/**
 * Answers the very list that is known when nothing has changed.
 * @param changed the caller knows of a change: a load begun before it won't do
 */
export async function refreshConversations({ changed = false } = {}): Promise<ChatListItem[]> {
  const turn = ++latest
  set(listLoadAtom, ({ failed }) => ({ failed, loading: true }))
  let failed = get(listLoadAtom).failed
  try {
    const loaded = await (changed ? generalConversations.reload() : generalConversations.read())
    const list = sameOr(get(dialogListAtom), loaded)
    if (turn === latest) set(dialogListAtom, list)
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

/** The newest conversation with an agent, which may have several ids: that of the market and the user's own. */
export async function lastConversationWith(botIds: readonly unknown[]): Promise<ChatListItem | undefined> {
  const wanted = botIds.filter(Boolean).map(String)
  if (wanted.length === 0) return undefined
  const list = await mixedConversations.reload()
  return newestFirst(list.filter(({ botId }) => botId && wanted.includes(String(botId))))[0]
}

/** Nothing of the former account stays, however late its lists come. */
export function forgetConversations(): void {
  latest++
  takeSpare()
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
