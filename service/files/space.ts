/*
 * Keeps each account's space: its favorites and its readings, while the files themselves lie in
 * the account's library. `spaceOf` fills both with samples on first use, so handlers call it
 * before they look into the library. Lists are kept newest first by adding at the front, except
 * for files, which are sorted when they are asked for. Readings store file ids, which are resolved
 * again whenever a reading is shown.
 */
import { CHAT_TYPE } from '../../shared/files'
import { files } from '../../shared/service/files'
import { type Favorite, type ReadingRecord, reading, space } from '../../shared/service/space'
import type { Account } from '../account/accounts'
import { asLocalTime } from '../conversations/localTime'
import type { Call } from '../http/Call'
import { answers, type Route } from '../http/routes'
import { send } from '../http/send'
import { keptMap, nextNumber } from '../keeping/kept'
import { escapeHtml, page } from '../sites/layout'
import { idOf, keepFile, type LibraryFile, libraryOf, toStoredFile } from './library'
import { sampleFile, SAMPLES } from './samples'
import { extensionOf } from './types'

const DAY = 24 * 60 * 60_000
/**
 * Ten years from now as `readyAt` keeps a sample in processing for as long as anybody will look at
 * it.
 */
const LONG = 10 * 365 * DAY

type Kept = Favorite & { id: number; createTime: string }

interface Space {
  favorites: Kept[]
  readings: ReadingRecord[]
}

const spaces = keptMap<Account, Space>('spaces')

/** How the space sorts its files, by their endings. */
function typeOfFile(name: string): CHAT_TYPE {
  // Endings that fit no pattern count as documents, and so do pictures in formats not named here:
  // `.webp` becomes MultiDocument, `.png` OCR.
  const extension = extensionOf(name)
  if (/^(wav|mp3|m4a)$/.test(extension)) return CHAT_TYPE.LongAudio
  if (/^(webm|mp4|mov)$/.test(extension)) return CHAT_TYPE.LongVideo
  return /^(png|jpe?g|svg)$/.test(extension) ? CHAT_TYPE.OCR : CHAT_TYPE.MultiDocument
}

function spaceOf({ origin }: Call, account: Account): Space {
  // The samples are added just once per space, so a file that the user removes doesn't come back
  // with the next call.
  const known = spaces.get(account)
  if (known) return known
  const names = Object.keys(SAMPLES)
  const files = names.map((name, index): LibraryFile => {
    // Two days lie between neighbours: the sample at index 3 seems to be six days old.
    const createdAt = Date.now() - index * 2 * DAY
    return { ...sampleFile(name, origin), businessType: typeOfFile(name), createdAt }
  })
  // two are still being looked through, one couldn't be read
  const [pdf, word, sheet] = files
  // The copies need ids of their own, or they would replace the samples they are made from when
  // the library is filled.
  if (pdf && word && sheet) {
    files.push(
      { ...pdf, fileId: 'sample-processing-1', fileName: '长篇小说.pdf', readyAt: Date.now() + LONG },
      { ...word, fileId: 'sample-processing-2', fileName: '访谈记录.docx', readyAt: Date.now() + LONG },
      { ...sheet, fileId: 'sample-failed', fileName: '旧账本.xlsx', failure: '文件内容无法识别' },
    )
  }
  const library = libraryOf(account)
  for (const file of files) library.set(String(idOf(file)), file)
  // Takes the first four samples with these endings; the copies added above come later in the list
  // and stay out of the readings.
  const documents = files.filter(({ fileName }) => /\.(pdf|docx)$/.test(fileName)).slice(0, 4)
  const made: Space = {
    favorites: [
      ['先办手续，再扔东西，最后装箱。', '搬家的顺序'],
      ['周六去，下午一点半到。那时正在退潮。', '周末去海边'],
      ['小规模试行还有一个好处：错了可以马上改。', '为什么从小处开始'],
    ].map(([text = '', fileName = ''], index) =>
      makeFavorite({ text, fileName, icon: '', originFrom: 'chat' }, Date.now() - index * DAY),
    ),
    readings: [0.05, 1, 5, 12, 25, 62].map((daysAgo, index) => {
      // With four documents the six readings hold 1, 2, 3, 4, 1 and 2 of them. The latest, 0.05
      // days ago, is 72 minutes old.
      const chosen = documents.slice(0, (index % documents.length) + 1)
      return makeReading(chosen, Date.now() - daysAgo * DAY)
    }),
  }
  spaces.set(account, made)
  return made
}

const makeFavorite = (favorite: Favorite, at = Date.now()): Kept => ({
  ...favorite,
  id: nextNumber('favorite'),
  createTime: asLocalTime(at),
})

/**
 * A file whose size is missing, zero or not a number counts as 150,000 bytes. Samples carry no
 * size, so a reading of three comes to 450,000.
 */
const makeReading = (files: LibraryFile[], at = Date.now()): ReadingRecord => ({
  chatId: nextNumber('reading'),
  fileNames: files.map(({ fileName }) => fileName),
  fileIds: files.map(idOf),
  updateTime: asLocalTime(at),
  size: files.reduce((sum, { fileSize }) => sum + (Number(fileSize) || 150_000), 0),
})

/** Gives an account so many files more. */
export function addSpaceFiles(call: Call, account: Account, count: number) {
  spaceOf(call, account)
  const names = Object.keys(SAMPLES)
  const library = libraryOf(account)
  for (let index = 0; index < count; index++) {
    // Starts over when the samples run out: with 22 of them, index 22 is the first again, shown
    // under the number 23.
    const name = names[index % names.length] ?? ''
    // Ids begin at `many-0` in each call, so a second call writes over the files of the first.
    const fileId = `many-${index}`
    // A minute between neighbours makes the list, sorted by newest, follow the numbers in the
    // names.
    const createdAt = Date.now() - index * 60_000
    library.set(fileId, {
      ...sampleFile(name, call.origin),
      fileId,
      fileName: `${index + 1} ${name}`,
      businessType: typeOfFile(name),
      createdAt,
    })
  }
}

function pageOf<T>(call: Call, list: T[]) {
  const size = Number(call.text('pageSize')) || 20
  // Pages count from 1: page 3 with a size of 20 covers the indexes 40 to 59. A page past the end
  // has no records but still gives the full total.
  const from = (Number(call.text('pageNum') || 1) - 1) * size
  return { records: list.slice(from, from + size), total: list.length }
}

export const spaceRoutes: Route[] = [
  answers(space.upload, (call) => {
    const account = call.requireAccount()
    spaceOf(call, account)
    const { fileName, fileUrl, fileSize, fileBusinessKey } = call.record() as Record<string, string>
    const sent = {
      fileName: fileName ?? '',
      fileUrl: fileUrl ?? '',
      fileSize: Number(fileSize),
      fileBusinessKey: fileBusinessKey ?? '',
    }
    // The ending decides how the file is kept: a `.webm` gets a link id and some seconds of
    // processing, a `.docx` a file id and is ready at once.
    return idOf(keepFile(account, { ...sent, businessType: typeOfFile(sent.fileName) }))
  }),
  answers(space.files, (call) => {
    const account = call.requireAccount()
    // Without this, the first listing of a new account would lack the samples.
    spaceOf(call, account)
    // No types in the call means files of all types.
    const types = call.all('businessTypes').map(Number)
    const fitting = [...libraryOf(account).values()].filter(
      ({ businessType = CHAT_TYPE.MultiDocument, fileName }) =>
        (types.length === 0 || types.includes(businessType)) && fileName.includes(call.text('keyWord')),
    )
    // Sorting has to come before `toStoredFile`, which drops `createdAt`.
    return pageOf(call, fitting.toSorted((a, b) => b.createdAt - a.createdAt).map(toStoredFile))
  }),
  answers(space.keep, (call) => {
    const { text = '', fileName = '', icon = '', originFrom = '' } = call.record() as Partial<Favorite>
    spaceOf(call, call.requireAccount()).favorites.unshift(makeFavorite({ text, fileName, icon, originFrom }))
  }),
  answers(space.favorites, (call) => pageOf(call, spaceOf(call, call.requireAccount()).favorites)),
  answers(reading.list, (call) => spaceOf(call, call.requireAccount()).readings),
  answers(reading.create, (call) => {
    const account = call.requireAccount()
    const { readings } = spaceOf(call, account)
    const library = libraryOf(account)
    const record = makeReading(call.all('fileList').flatMap((id) => library.get(String(id)) ?? []))
    readings.unshift(record)
    return record.chatId
  }),
  answers(files.bindForReading, (call) => {
    const account = call.requireAccount()
    const found = spaceOf(call, account).readings.find(({ chatId }) => String(chatId) === call.text('chatId'))
    const library = libraryOf(account)
    const added = call.all('fileIds').flatMap((id) => library.get(String(id)) ?? [])
    // Replaces the files, size and time of the reading but keeps its number, under which its page
    // is found. An unknown reading changes nothing.
    if (found) Object.assign(found, { ...makeReading(added), chatId: found.chatId })
  }),
  answers(reading.remove, (call) => {
    const known = spaceOf(call, call.requireAccount())
    const gone = call.all('chatLists').map(String)
    known.readings = known.readings.filter(({ chatId }) => !gone.includes(String(chatId)))
  }),
  { method: 'GET', path: 'deskPdf-reader/:id', answer: showReader },
]

/** A plain page in the place of the reader: it names the documents and shows the first. */
function showReader(call: Call) {
  const { identity } = call
  // Without a logged-in account `found` stays empty, and the visitor gets the same 404 page as for
  // a deleted reading.
  const found = identity && spaceOf(call, identity).readings.find(({ chatId }) => String(chatId) === call.text('id'))
  if (!found) return send(call, 'text/html', page('没有这次阅读', '<p>它可能已被删除，或者您还没有登录。</p>'), 404)
  // Files removed from the library since then are missing from the page, though the reading still
  // names them.
  const files = found.fileIds.flatMap((id) => libraryOf(identity).get(String(id)) ?? [])
  const items = files.map(
    ({ fileName, fileUrl }) => `<li><a href="${escapeHtml(fileUrl)}">${escapeHtml(fileName)}</a></li>`,
  )
  const first = files.find(({ fileName }) => extensionOf(fileName) === 'pdf')
  const frame = first
    ? `<iframe title="文档" src="${escapeHtml(first.fileUrl)}" style="width:100%;height:70vh;border:0"></iframe>`
    : ''
  send(call, 'text/html', page('阅读', `<ul>${items.join('')}</ul>${frame}`))
}
