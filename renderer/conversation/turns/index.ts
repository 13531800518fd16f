/** One question with its answer: by which protocol it goes, how it is shown, asked again and reported. */
export { buildConversationTurns, mergeTurnRequest, newLineTurnKey, splitTurn } from './conversationTurns'
export { buildReanswerQuestion, type ReanswerQuestion, stripTurnIdentity } from './reanswer'
export { applyRouteToForm, type ConversationRoute, resolveConversationRoute, type RouteInfo } from './route'
export { createGeneralChatTelemetry, type GeneralChatTelemetry } from './telemetry'
