/**
 * Whether something is being answered. Every part that answers reports here; the stored values by which other windows and
 * older parts judge the same are written here alone.
 */
import { getDefaultStore } from 'jotai'
import { useSyncExternalStore } from 'react'
import { ask } from '../shell/host'
import { popups } from '../shell/popups'
import { answerComplete, answerLoad } from './state'
import { localeConfig } from '../shell/texts'
import { persistedLocale } from '../shell/texts/locale'
import { isWriting } from '../shell/useHold'

/** "slides": an outline is being written. "panel": the assistant beside web pages, which is a page of its own. */
export type AnswerSource = 'chat' | 'task' | 'slides' | 'panel'

export interface AnswerProgress {
  /** A question is on its way, its answer hasn't begun. */
  loading: boolean
  /** False from the moment a question is sent until its answer has ended. */
  complete: boolean
  /**
   * The answer goes on at the service and can be returned to, so the user may open another conversation. "soon": the
   * service hasn't taken the question yet.
   */
  canBeLeft?: boolean | 'soon'
}

const atoms = getDefaultStore()
const running = new Map<AnswerSource, AnswerProgress>()
const listeners = new Set<() => void>()

/** Call it at every change; a part that ends without another word must report `{ loading: false, complete: true }`. */
export function reportAnswer(source: AnswerSource, { loading, complete, canBeLeft }: AnswerProgress): void {
  const before = running.get(source)
  if ((before?.loading ?? false) === loading && (before?.complete ?? true) === complete) {
    if (!before || before.canBeLeft === canBeLeft) return
    before.canBeLeft = canBeLeft
    for (const listener of listeners) listener()
    return
  }
  if (loading || !complete) running.set(source, { loading, complete, canBeLeft })
  else running.delete(source)
  mirror(source)
  for (const listener of listeners) listener()
}

export const isAnswering = (): boolean => running.size > 0

export const useIsAnswering = (): boolean => useSyncExternalStore(subscribe, isAnswering)

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** Calls back once nothing is being answered, which may be at once. The returned function gives up. */
export function onceIdle(callback: () => void): () => void {
  if (!isAnswering()) {
    callback()
    return () => {}
  }
  const end = subscribe(() => {
    if (isAnswering()) return
    end()
    callback()
  })
  return end
}

let isHandedOver = false

/** A question of another window waits for the chat page to ask it. */
export function reportHandedOver(isWaiting: boolean): void {
  if (isHandedOver === isWaiting) return
  isHandedOver = isWaiting
  for (const listener of listeners) listener()
}

/** Whether a question is on its way that the service hasn't taken. */
export const isSending = (): boolean =>
  isHandedOver || [...running.values()].some(({ canBeLeft }) => canBeLeft === 'soon')

/** Milliseconds after which the user is rather told why nothing happens. */
const SENDING_PATIENCE = 5_000

/** Resolves when the service has taken all questions, has refused them, or keeps us waiting. */
export const onceSent = (): Promise<void> =>
  new Promise((resolve) => {
    const end = subscribe(() => isSending() || finish())
    const giveUp = setTimeout(() => finish(), SENDING_PATIENCE)
    const finish = (): void => {
      end()
      clearTimeout(giveUp)
      resolve()
    }
    if (!isSending()) finish()
  })

/** Before another conversation takes the place of the open one: true, with a word to the user, if something would be lost. */
export function refuseToLeave(): boolean {
  const isLost = [...running.values()].some(({ canBeLeft }) => canBeLeft !== true)
  if (isLost) void popups.message.warning('请先停止当前回复，再切换任务')
  else if (isWriting()) void popups.message.warning('请先提交或关闭正在填写的内容，再切换任务')
  else return false
  return true
}

export const tellAnswering = (): void => void popups.message.warning(localeConfig[persistedLocale].talkingTip)

/** Before conversations are created or deleted: true, with a word to the user, while anything is answered. */
export function judgeAnswering(): boolean {
  if (isAnswering()) tellAnswering()
  return isAnswering()
}

/** For other windows than the desk: whether that or the window itself answers. */
export async function isAnsweringAnywhere(): Promise<boolean> {
  const { deskAnswerLoad, deskAnswerComplete, deskPptGenProcess } = await readDeskAnswerState()
  return deskAnswerLoad || !deskAnswerComplete || deskPptGenProcess === 'outline' || isAnswering()
}

/** Before another window asks: true, with a word to the user, while it or the desk answers. */
export async function refuseToAsk(): Promise<boolean> {
  const isBusy = await isAnsweringAnywhere()
  if (isBusy) void popups.message.warning('回答中，请稍后再试')
  return isBusy
}

export interface DeskAnswerState {
  deskAnswerLoad: boolean
  deskAnswerComplete: boolean
  /** Step of the slide generator; empty when it doesn't run. */
  deskPptGenProcess: string
}

/** What the desk is answering, for windows that may ask only while it rests. */
export async function readDeskAnswerState(): Promise<DeskAnswerState> {
  const keys = ['is-answer-loading', 'is-answer-complete', 'ppt-gen-process']
  const [isLoading, isComplete, process] = await Promise.all(keys.map((key) => ask('store:get', key)))
  return {
    deskAnswerLoad: isLoading === true,
    // unknown until the first answer
    deskAnswerComplete: isComplete !== false,
    deskPptGenProcess: typeof process === 'string' ? process : '',
  }
}

function mirror(changed: AnswerSource): void {
  const all = [...running.values()]
  const isComplete = all.every(({ complete }) => complete)
  atoms.set(
    answerLoad,
    all.some(({ loading }) => loading),
  )
  atoms.set(answerComplete, isComplete)
  if (changed === 'panel') {
    keep('right-is-answer-loading', running.get('panel')?.loading ?? false)
    keep('right-is-answer-completed', running.get('panel')?.complete ?? true)
  } else {
    keep('is-answer-loading', all.length > 0)
    keep('is-answer-complete', isComplete)
  }
}

function keep(key: string, value: boolean): void {
  ask('store:set', key, value).catch((error: unknown) => console.warn(`The host did not take "${key}"`, error))
}
