import { useSyncExternalStore } from 'react'
import type { Id } from '../../shared/service/endpoint'
import type { ChatQuestionRecord, ChatRecord, DialogTreeItem, NewLineTurn } from './records'
import type { LegacyAnswer } from './legacy/legacyAnswer'
import type { NewLineStreamState } from './stream/types'

export interface ChatState {
  /** The open conversation; empty for one that doesn't exist yet. */
  chatId: string
  /** Questions and answers of the older protocol, newest first; also a question whose answer hasn't begun. */
  mergedList: ChatRecord[]
  trees: DialogTreeItem[]
  /** Finished turns, oldest first. */
  turns: NewLineTurn[]
  /** The running answer with its question; also one that hasn't shown its protocol. */
  live: { request: ChatQuestionRecord; stream: NewLineStreamState } | null
  /** The running answer of the older protocol; its question is the newest message. */
  legacy: LegacyAnswer | null
  /** An answer was asked for and hasn't shown what it is. */
  pending: boolean
  answerLoading: boolean
  answerComplete: boolean
  history: { loading: boolean; failed: boolean; error: string }
  /** Shown at the end of the conversation. */
  error: string
  /** Whether the conversation takes questions. */
  enabled: boolean
}

export const emptyChat: ChatState = {
  chatId: '',
  mergedList: [],
  trees: [],
  turns: [],
  live: null,
  legacy: null,
  pending: false,
  answerLoading: false,
  answerComplete: true,
  history: { loading: false, failed: false, error: '' },
  error: '',
  enabled: true,
}

/** A conversation that was just created: there is nothing to load, and answers have a topic to go to. */
export const createdChat = (id: Id): Pick<ChatState, 'chatId' | 'trees'> => ({
  chatId: String(id),
  trees: [{ chatId: id, historyList: [] }],
})

/** Whether a question is on its way here or being answered. */
export const isBusy = ({ pending, answerLoading, answerComplete }: ChatState): boolean =>
  pending || answerLoading || !answerComplete

/**
 * What is known of one conversation. Asking, history and the view all work on one such object. Reads are synchronous, so
 * that a timer or a stream never acts on what a former drawing remembered.
 */
export class ChatSession {
  private current: ChatState = emptyChat
  private readonly listeners = new Set<() => void>()

  get state(): ChatState {
    return this.current
  }

  update(change: Partial<ChatState> | ((state: ChatState) => Partial<ChatState>)): void {
    const changed = typeof change === 'function' ? change(this.current) : change
    this.current = { ...this.current, ...changed }
    for (const listener of this.listeners) listener()
  }

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }
}

/** Redraws when the chosen part changes; `select` returns a part of the state, not a new object. */
export function useChat<T>(session: ChatSession, select: (state: ChatState) => T): T {
  return useSyncExternalStore(session.subscribe, () => select(session.state))
}
