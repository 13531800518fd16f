/*
 * Says whether a new question is barred, by a busy session or a disabled conversation.
 */
import { type ChatState, isBusy } from '../../conversation'

export const cannotAsk = (state: ChatState): boolean => isBusy(state) || !state.enabled
