/*
 * Checks the language logic of the translation forms without drawing them: how a pair for pictures
 * is corrected, and when a typed text is searched for its language. Time is faked, so the half
 * second of rest passes only when a test says so.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { choosePictureLanguage, type LanguagePair } from './languages'
import { SourceLanguage } from './SourceLanguage'

// Vitest lifts this above the imports, so `languages` takes its list from the tables alone.
vi.mock('../../markdown', () => import('../../markdown/pluginTables'))
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each<[string, LanguagePair, LanguagePair, LanguagePair]>([
  ['a foreign source makes the target Chinese', { target: 'ja' }, { current: 'en' }, { current: 'en', target: 'cn' }],
  ['a foreign target gives way', { current: 'en' }, { target: 'ja' }, { current: 'en', target: 'cn' }],
  ['from Chinese into anything', { current: 'cn' }, { target: 'ja' }, { current: 'cn', target: 'ja' }],
  ['one alone', {}, { current: 'ko' }, { current: 'ko' }],
])('languages of a picture: %s', (_what, pair, change, expected) =>
  expect(choosePictureLanguage(pair, change)).toEqual(expected),
)

test('the language of a text is found once it rests; a chosen one stays, also when an answer comes late', async () => {
  const shown: (string | undefined)[] = []
  // One for each search: cn is taken, xx is no known language and becomes undefined, en comes too
  // late.
  const answers = ['cn', 'xx', 'en']
  const detect = vi.fn((_text: string) => Promise.resolve(answers.shift()))
  const source = new SourceLanguage(detect, (code) => shown.push(code))
  const rest = () => vi.advanceTimersByTimeAsync(500)

  // The next call ends this one's timer, so a single search runs.
  source.follow('春')
  source.follow('春'.repeat(60))
  await rest()
  expect(detect.mock.calls).toEqual([['春'.repeat(50)]])
  source.follow('春'.repeat(61)) // known by now
  await rest()
  expect(detect).toHaveBeenCalledTimes(1)
  source.follow('short')
  await rest()
  expect(shown).toEqual(['cn', undefined])

  source.follow('late')
  // Advanced without awaiting: the search has begun, but its answer is taken only after `choose`.
  vi.advanceTimersByTime(500)
  source.choose('de')
  await rest()
  source.follow('more')
  await rest()
  expect(shown.at(-1)).toBe('de')
  expect(detect).toHaveBeenCalledTimes(3)
})
