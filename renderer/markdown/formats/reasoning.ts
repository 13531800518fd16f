/** The thinking of the mathematical model, as far as it has arrived. */
export interface MathThinkInfo {
  current_title?: string
  text: string
  /** Seconds. */
  thinking_cost: number
}

/** Adds a frame of thinking. Answers null for one that can't be read. */
export function transformMathThinkData(frame: string, previous: Partial<MathThinkInfo> = {}): MathThinkInfo | null {
  const info: MathThinkInfo = { text: '', thinking_cost: 0, ...previous }
  const kind = frame.startsWith('<math_thinking') ? 'math_thinking' : 'thinking'
  if (frame.includes('math_thinking_title')) {
    const title = frame.replaceAll('<math_thinking_title>', '')
    return { ...info, current_title: title, text: info.text + title }
  }
  if (frame.includes(`${kind}_content`)) return { ...info, text: info.text + frame.replaceAll(`<${kind}_content>`, '') }
  if (!frame.includes(`${kind}_end`)) return info
  try {
    const { thinking_cost } = JSON.parse(frame.replaceAll(`<${kind}_end>`, '')) as { thinking_cost?: number | string }
    return { ...info, thinking_cost: Number(thinking_cost) || 0 }
  } catch {
    return null
  }
}

/** Keeps the thinking of an answer of the type "o1" with the answer. */
export const applyO1Reasoning = <T extends object>(
  answer: T,
  { text, thinking_cost }: MathThinkInfo,
  type: string,
): T & { reasoning?: string; reasoningElapsedSecs?: number } =>
  type === 'o1' ? { ...answer, reasoning: text, reasoningElapsedSecs: thinking_cost } : { ...answer }
