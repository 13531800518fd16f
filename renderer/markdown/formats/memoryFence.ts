export interface MemoryInfo {
  memorySource?: string
  memoryExtraction?: string
}

const FENCE = /^```(memorySource|memoryExtraction)([^]*)$/

/** Adds what a fenced block tells about the memories used or made by an answer. Answers null for any other text. */
export function applyMemoryFence(text: string, memory: MemoryInfo): MemoryInfo | null {
  const [, kind, content] = FENCE.exec(text) ?? []
  return kind && content !== undefined ? { ...memory, [kind]: content.replace('```', '') } : null
}
