/**
 * Conversations in which the assistant was given web pages without a word of it in the questions: those of the side panel.
 * The service doesn't tell them from others.
 */
import { markedConversations } from '../conversationList'

export const { has: isAboutPages, mark: markAboutPages } = markedConversations('conversations-about-pages')
