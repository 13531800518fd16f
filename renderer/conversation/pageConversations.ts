/**
 * Conversations in which the assistant was given web pages without a word of it in the questions: those of the side panel.
 * The service doesn't tell them from others.
 */
import { asList, parseJson } from './values'

const KEY = 'conversations-about-pages'
/** The newest: older ones are hardly opened again. */
const MOST = 2_000

const read = (): unknown[] => asList(parseJson(localStorage.getItem(KEY) ?? ''))

export const isAboutPages = (chatId: string): boolean => chatId !== '' && read().includes(chatId)

export function markAboutPages(chatId: string): void {
  if (chatId === '' || isAboutPages(chatId)) return
  localStorage.setItem(KEY, JSON.stringify([chatId, ...read()].slice(0, MOST)))
}
