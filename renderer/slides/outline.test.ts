/*
 * Checks how an outline is changed, how broken data is read and how chapters are numbered in
 * Chinese. Outlines are written in a short text form: one helper builds them from it and another
 * turns the result back, so that most cases compare plain strings.
 */
import { expect, test } from 'vitest'
import type { PptChapter } from '../../shared/service/slides'
import { formatChapterOrdinal, move, type Place, readChapters, remove, rename } from './outline'

/** "ab|c|" is a chapter with pages a and b, one with c, and an empty one. */
const written = (text: string): PptChapter[] =>
  text.split('|').map((pages, index) => ({
    id: index,
    chapterTitle: pages.toUpperCase(),
    chapterContents: pages.split('').map((page) => ({ id: page, chapterTitle: page, chapterContents: [] })),
  }))
/**
 * Shows page titles only, so a chapter is recognised by its pages and an empty one leaves nothing
 * between the bars.
 */
const read = (outline: PptChapter[]): string =>
  outline.map(({ chapterContents }) => chapterContents.map(({ chapterTitle }) => chapterTitle).join('')).join('|')

// The target counts after the entry was taken out: moving chapter 0 of "ab|c|" leaves "c|", and
// inserting at 2 gives "c||ab". The last two rows expect no change, as a page can't take a
// chapter's place and chapter 2 has no page to move.
test.each<[string, Place, Place, string]>([
  ['a chapter down', { chapter: 0 }, { chapter: 2 }, 'c||ab'],
  ['a chapter up', { chapter: 1 }, { chapter: 0 }, 'c|ab|'],
  ['a page in its chapter', { chapter: 0, page: 0 }, { chapter: 0, page: 1 }, 'ba|c|'],
  ['a page into another chapter', { chapter: 0, page: 1 }, { chapter: 1, page: 0 }, 'a|bc|'],
  ['the last page out of its chapter, into an empty one', { chapter: 1, page: 0 }, { chapter: 2, page: 0 }, 'ab||c'],
  ['a page among chapters', { chapter: 0, page: 0 }, { chapter: 1 }, 'ab|c|'],
  ['what is not there', { chapter: 2, page: 0 }, { chapter: 0, page: 0 }, 'ab|c|'],
])('moves %s', (_what, from, to, expected) => expect(read(move(written('ab|c|'), from, to))).toBe(expected))

test('a change touches only its own entry', () => {
  const outline = written('ab|c|')
  const renamed = rename(outline, { chapter: 0, page: 1 }, 'x')
  // The identity check matters as much as the text: an untouched chapter must stay the same
  // object.
  expect([read(renamed), renamed[1] === outline[1]]).toEqual(['ax|c|', true])
  expect(read(remove(outline, { chapter: 0 }))).toBe('c|')
  expect(read(remove(outline, { chapter: 0, page: 0 }))).toBe('b|c|')
})

test('of a broken outline the whole entries remain, each with an id of its own', () => {
  // null, "x" and the page 7 are no objects and drop out, while a chapter with unreadable fields
  // stays with an empty title and no pages.
  const chapters = readChapters([
    null,
    'x',
    { id: 1, chapterTitle: { evil: true }, chapterContents: 'none' },
    { id: 1, chapterTitle: 'b', chapterContents: [{ chapterTitle: 'c', require: 'short' }, 7] },
  ])
  expect(chapters.map(({ chapterTitle }) => chapterTitle)).toEqual(['', 'b'])
  expect(chapters[1]!.chapterContents).toMatchObject([{ chapterTitle: 'c', require: 'short' }])
  // Both chapters came with id 1 and the page with none. The first keeps its id and the other two
  // get random ones, which makes three different ids.
  expect(new Set(chapters.flatMap((one) => [one.id, ...one.chapterContents.map(({ id }) => id)])).size).toBe(3)
  expect(readChapters(undefined)).toEqual([])
})

// Ten has neither a leading "一" nor a trailing zero, so 12 gives "十" and "二", and 40 gives "四" and
// "十". From 100 on, digits are used.
test.each([
  [1, '一'],
  [10, '十'],
  [12, '十二'],
  [40, '四十'],
  [99, '九十九'],
  [100, '100'],
])('chapter %i is %s in Chinese', (ordinal, expected) => expect(formatChapterOrdinal(ordinal, 'zh')).toBe(expected))
