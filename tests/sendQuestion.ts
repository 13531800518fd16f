import type { Locator } from 'playwright'
import { expect } from 'vitest'

/** Sends a question, or what stands there, and waits until it is accepted. A short answer may have ended by then. */
export async function sendQuestion(input: Locator, question?: string): Promise<void> {
  if (question) await input.fill(question)
  await input.press('Enter')
  await expect.poll(() => input.inputValue()).toBe('')
}
