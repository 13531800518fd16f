import { atom, getDefaultStore, type SetStateAction } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import { userInfo } from '../shell/state/account'
import { type ConversationAtom, onAdoption, onConversationChange } from './openConversation'
import { currentChatId } from './state'

const { get, set } = getDefaultStore()

/** Names the open conversation of the signed-in account; a new one has no id yet. */
export const placeAtom = atom((read) => `${read(userInfo)?.uid ?? ''}/${read(currentChatId)}`)
export const placeOf = (chatId: Id): string => `${get(userInfo)?.uid ?? ''}/${chatId}`

export interface KeptAtom<T> extends ConversationAtom<T> {
  /** Changes the value of every conversation. */
  everywhere: (change: (value: T) => T) => void
}

/** An atom of which each conversation has a value of its own: it waits there for the user's return. */
export function keptAtom<T>(initial: T): KeptAtom<T> {
  const values = atom<ReadonlyMap<string, T>>(new Map())
  const setAt = (place: string, update: SetStateAction<T>): void => {
    const known = get(values)
    const before = known.get(place) ?? initial
    const value = typeof update === 'function' ? (update as (value: T) => T)(before) : update
    if (value !== before) set(values, new Map(known).set(place, value))
  }
  const open = atom(
    (read) => read(values).get(read(placeAtom)) ?? initial,
    (read, _write, update: SetStateAction<T>) => setAt(read(placeAtom), update),
  )
  onAdoption((chatId) => {
    const known = new Map(get(values))
    const value = known.get(placeOf(''))
    if (value === undefined) return
    known.delete(placeOf(''))
    set(values, known.set(placeOf(chatId), value))
  })
  onConversationChange(({ newSession }) => {
    if (newSession) set(values, new Map())
  })
  const everywhere = (change: (value: T) => T): void => {
    const known = [...get(values)]
    const changed = known.map(([place, value]) => [place, change(value)] as const)
    if (changed.some(([, value], index) => value !== known[index]![1])) set(values, new Map(changed))
  }
  return Object.assign(open, {
    everywhere,
    setIn: (chatId: Id, update: SetStateAction<T>) => setAt(placeOf(chatId), update),
  })
}
