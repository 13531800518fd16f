/*
 * Runs questions that failed through findUnsent and insertUnsent and compares the resulting order
 * of texts. Small builders turn a string such as "甲 乙!" into turns, into records of the older
 * protocol or into reports, so that each case runs over the combinations of shown and stored form.
 */
import { expect, test } from 'vitest'
import type { ChatRecord, NewLineTurn } from '../records'
import { findUnsent, insertUnsent } from './unsent'

type Lists = Parameters<typeof findUnsent>[0]

/** "甲" has arrived, "甲!" has not. The service numbers questions, this page goes by the time. */
const turns = (names: string, first = 0): Lists => ({
  turns: names.split(' ').map(
    (name, index): NewLineTurn =>
      ({
        request: { origin: 'req', message: name.replace('!', ''), conversationOrder: first + index },
        response: name.endsWith('!') ? null : { sid: name },
        error: name.endsWith('!') ? { reason: 'network' } : null,
      }) as unknown as NewLineTurn,
  ),
  mergedList: [],
})
/** The same in the older protocol. */
const records = (names: string, first = 0): Lists => ({
  turns: [],
  mergedList: names
    .split(' ')
    .flatMap((name, index): ChatRecord[] => {
      // Question and answer are numbered separately: the second pair gets 2 and 3 when counting
      // starts at 0.
      const conversationOrder = first + 2 * index
      const answer = name.endsWith('!') ? { message: '', failure: 'network' } : { message: '好', sid: name }
      return [
        { origin: 'req', message: name.replace('!', ''), conversationOrder },
        { origin: 'resp', ...answer, conversationOrder: conversationOrder + 1 },
      ]
    })
    .toReversed(),
})

/** Of an agent that writes reports, which are stored as lists. */
const reports: typeof records = (names, first) => {
  // Only a failed answer becomes a report. Its message isn't empty although it holds no words, so
  // a plain test for text would take it for an answer.
  const asReport = (record: ChatRecord): ChatRecord =>
    record.origin === 'req' || record.sid ? record : { ...record, protocolType: 1, message: '[{}]' }
  const lists = records(names, first)
  return { ...lists, mergedList: lists.mergedList.map(asReport) }
}

/**
 * Both lists are read together, because an older failed question may be put back among questions
 * stored as turns; the order numbers then decide.
 */
const questionsOf = ({ turns: found, mergedList }: Lists): string =>
  [
    ...found.flatMap(({ request }) => request ?? []),
    ...mergedList.filter(({ origin }) => origin === 'req').toReversed(),
  ]
    .toSorted((one, other) => one.conversationOrder! - other.conversationOrder!)
    .map(({ message }) => message)
    .join(' ')

/**
 * Shown questions are numbered from here and stored ones from 0, so a question can't find its
 * place by its old number.
 */
const NOW = 1_700_000_000_000

// In the first case "乙" has one arrived question before it. With turns stored as 0 and 1 it gets 1
// - 0.5 = 0.5 and lands between them. Reports aren't needed on the stored side, where no answer
// has failed.
test.each([
  ['where it was asked', '甲 乙! 丙', '甲 丙', '甲 乙 丙'],
  ['before everything', '甲! 乙', '乙', '甲 乙'],
  ['two of them in their order', '甲 乙! 丙! 丁', '甲 丁', '甲 乙 丙 丁'],
  ['at the end', '甲 乙! 丙!', '甲', '甲 乙 丙'],
  ['not once it was asked again by hand', '甲 乙! 丙 乙', '甲 丙 乙', '甲 丙 乙'],
  ['though the same was asked before', '甲 乙 甲!', '甲 乙', '甲 乙 甲'],
  ['not when it has arrived all the same', '甲 乙!', '甲 乙', '甲 乙'],
  ['behind one that has arrived all the same', '甲! 乙! 丙!', '甲', '甲 乙 丙'],
])('a question that never arrived stands there %s', (_where, shown, stored, expected) => {
  // answers of the older protocol may come back as turns
  for (const here of [turns, records, reports])
    for (const there of [turns, records])
      expect(questionsOf(insertUnsent(there(stored), findUnsent(here(shown, NOW))))).toBe(expected)
})
