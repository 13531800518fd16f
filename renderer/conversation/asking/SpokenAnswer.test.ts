/*
 * Gives a speaker that records what it is fed two successive states of one answer, and compares
 * everything said with the expected text.
 */
import { expect, test } from 'vitest'
import { SpokenAnswer } from './SpokenAnswer'

test.each([
  ['the last words come with the end', ['每箱写上“先开”', '每箱写上“先开”或“后开”。'], '每箱写上“先开”或“后开”。'],
  ['another sentence took the place of one', ['有雨。周六去', '有雨。周日去，'], '有雨。周六去\n周日去，'],
  ['the end is shorter', ['今天晴。\n\n', '今天晴。'], '今天晴。\n\n'],
])('a growing answer is read whole: %s', (_why, texts, expected) => {
  let said = ''
  const nothing = (): void => {}
  const feedText = (text: string): void => void (said += text)
  const speaker = { expect: nothing, start: nothing, feedText, finish: nothing, stop: nothing }
  const spoken = new SpokenAnswer(speaker)
  spoken.follow(texts[0]!)
  // `finish` follows its text before it ends, so this second state adds words, repeats a sentence
  // or adds nothing.
  spoken.finish(texts[1]!)
  expect(said).toBe(expected)
})
