interface ReadableAnswer {
  /** There is a voice for its language. */
  isTtsLanguage: boolean
  /** It came in the newer protocol and has a text. */
  isNewLineHistory: boolean
  hasReadableMessage: boolean
  botChannel?: string
  usedPlugin: boolean
  accountType?: number
  protocolType?: number
}

/** Whether reading aloud is offered for an answer. */
export function canReadAloud(answer: ReadableAnswer): boolean {
  const { isTtsLanguage, isNewLineHistory, hasReadableMessage, botChannel, usedPlugin } = answer
  if (botChannel === 'deep_report' || answer.protocolType === 1) return false
  if (answer.accountType === 2 || botChannel === 'asean_ten_country_bot') return true
  return (isTtsLanguage || (isNewLineHistory && hasReadableMessage)) && botChannel !== 'mctts' && !usedPlugin
}
