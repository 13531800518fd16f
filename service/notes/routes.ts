/*
 * Serves an account's notes: listing, searching, adding, changing and removing them, and telling
 * the language of a text. The note handlers get their list through mine, which requires an account
 * and reads the kept map, filled with samples at the first use. New notes go to the front of that
 * list, and pages are cut from it in the order in which it stands.
 */
import { type CollectionNote, notes } from '../../shared/service/notes'
import type { Account } from '../account/accounts'
import { languageOf } from '../answers/language'
import { asLocalTime } from '../conversations/localTime'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import { answers } from '../http/routes'
import { keptMap, nextNumber } from '../keeping/kept'

const DAY = 24 * 60 * 60_000
const SAMPLES = [
  ['周三的便签', '归还图书的时间和地点', '周三下午三点，梧桐路十八号，带上借的书。'],
  ['番茄牛腩', '家里传下来的做法', '牛腩先焯水，番茄分两次放：第一次出味，第二次留形。小火一个半小时。'],
  ['老桥的碑文', '拍照识别，缺两个字', '乾隆四十年，乡人□□募资重修，三月而成。'],
  ['会议白板', '三个决定', '一、下周起会议二十分钟。二、小周负责门口的指示牌。三、九月底前试完。'],
  ['读书摘抄', '小镇的钟', '所有人都按它吃饭，没有人记得它慢了七分钟。'],
  ['药盒说明', '每天两次', '每天两次，每次一片，饭后服用。请以医生的意见为准。'],
  ['车次', '周五回家', '周五 18:05，第三候车室，提前二十分钟到。'],
  ['单词', '港口有关', 'harbour 港湾；tide 潮汐；lighthouse 灯塔。'],
] as const

const books = keptMap<Account, CollectionNote[]>('notes')

function makeNote(content: string, title = '', description = '', at = Date.now()): CollectionNote {
  return { id: nextNumber('note'), title, description, content, updateTime: asLocalTime(at) }
}

/**
 * An account without an entry gets the eight samples, dated three days apart: the first now, the
 * last 21 days back. An emptied list is still an entry, so removing the last note doesn't bring
 * the samples back.
 */
function notesOf(account: Account): CollectionNote[] {
  const known =
    books.get(account) ??
    SAMPLES.map(([title, description, content], index) =>
      makeNote(content, title, description, Date.now() - index * 3 * DAY),
    )
  books.set(account, known)
  return known
}

/** Replaces an account's notes by so many. */
export function setNotes(account: Account, count: number) {
  books.set(
    account,
    Array.from({ length: count }, (_, index) => {
      // The samples repeat: the ninth note has index 8, takes sample 0 again and differs by the
      // number in its title.
      const [title, description, content] = SAMPLES[index % SAMPLES.length] ?? SAMPLES[0]
      return makeNote(content, `${index + 1}. ${title}`, description, Date.now() - index * DAY)
    }),
  )
}

const mine = (call: Call) => notesOf(call.requireAccount())

function add(call: Call, note: CollectionNote): CollectionNote {
  mine(call).unshift(note)
  return note
}

export const noteRoutes = [
  answers(notes.list, (call) => {
    // A size that is missing, zero or no number becomes 20. Page 3 then runs from 40 up to, but
    // not including, 60; a page past the end is empty.
    const size = Number(call.text('pageSize')) || 20
    const from = (Number(call.text('pageNo') || 1) - 1) * size
    return mine(call).slice(from, from + size)
  }),
  answers(notes.search, (call) => {
    const wanted = call.text('keyword')
    return mine(call).filter(({ title, description, content }) => `${title}${description}${content}`.includes(wanted))
  }),
  answers(notes.create, (call) => {
    const content = call.text('content')
    // The title is the first line or sentence without Markdown marks and spaces, at most 20
    // characters: “# 买菜。明天去” gives “买菜”.
    const [first = ''] = content.split(/[\n。！？]/)
    return add(call, makeNote(content, first.replace(/[#>*\s]/g, '').slice(0, 20), '来自识别的文字'))
  }),
  answers(notes.createByHand, (call) =>
    add(call, makeNote(call.text('content'), call.text('title'), call.text('description'))),
  ),
  answers(notes.update, (call) => {
    const note = mine(call).find(({ id }) => String(id) === call.text('noteId'))
    if (!note) throw new Refusal('没有找到这条笔记')
    // Only fields that were sent are changed, so an empty one clears its text while an absent one
    // leaves it alone.
    for (const field of ['title', 'description', 'content'] as const)
      if (field in call.fields) note[field] = call.text(field)
    note.updateTime = asLocalTime(Date.now())
    return note
  }),
  answers(notes.remove, (call) => {
    const list = mine(call)
    // An unknown id removes nothing and isn't refused, unlike in an update.
    books.set(
      call.requireAccount(),
      list.filter(({ id }) => String(id) !== call.text('noteId')),
    )
  }),
  answers(notes.detectLanguage, (call) => ({ language: languageOf(call.text('text')) })),
]
