/** One question with its answer: by which protocol it goes, how it is shown, asked again and reported. */
export { buildConversationTurns, splitTurn } from './conversationTurns'
export { type ReanswerQuestion, stripTurnIdentity } from './reanswer'
export { type GeneralChatTelemetry } from './telemetry'
