/*
 * The queue runs here against a fake `store` whose promises stay open in `begun`, in the order the
 * uploads started, so that a test settles them by index. What follows a settled promise runs later
 * and is polled for, while the effects of `add`, `retry`, `remove` and `giveBack` show at once.
 * The table at the end calls `judge` directly, without a queue.
 */
import { expect, test } from 'vitest'
import { CLIENT_ERROR, ClientError } from '../shell/api'
import { type FileRules, judge } from './fileRules'
import { type QueuedFile, UploadQueue } from './UploadQueue'

const file = (name: string): File => new File(['x'], name)

/** A service that answers when the test says so. */
function uploads(atOnce?: number) {
  const begun: { name: string; signal: AbortSignal; end: (address: string) => void; fail: (error: Error) => void }[] =
    []
  const queue = new UploadQueue({
    rules: { count: 3 },
    atOnce,
    // A promise's executor runs at once, so the entry is in `begun` as soon as `add` returns.
    store: ({ name }, { signal }) => new Promise<string>((end, fail) => void begun.push({ name, signal, end, fail })),
  })
  const states = () => queue.files.getState().map(({ name, status }: QueuedFile) => `${name} ${status}`)
  return { queue, begun, states }
}

test('files go in turn; one that failed says why, holds up nobody, and goes again when it is asked to', async () => {
  const { queue, begun, states } = uploads(1)
  const [first] = queue.add([file('a'), file('b')])
  expect(states()).toEqual(['a uploading', 'b waiting'])
  begun[0]!.fail(new ClientError(CLIENT_ERROR.business, '文件已损坏'))
  await expect.poll(states).toEqual(['a failed', 'b uploading'])
  expect(queue.files.getState()[0]!.reason).toBe('文件已损坏')
  queue.retry(first!.id)
  // The one place is taken by b, so a waits although it stands first in the list.
  expect(states()).toEqual(['a waiting', 'b uploading'])
  begun[1]!.end('b')
  await expect.poll(states).toEqual(['a uploading', 'b ready'])
  begun[2]!.end('a')
  // List order, not the order of arrival: b was stored first.
  await expect.poll(() => queue.stored).toEqual(['a', 'b'])
  expect(queue.refusal()).toBe('')
})

test('what was removed ends, and what it still answers changes nothing', async () => {
  const { queue, begun, states } = uploads(1)
  const [first] = queue.add([file('a'), file('b')])
  queue.remove(first!.id)
  expect(begun[0]!.signal.aborted).toBe(true)
  begun[0]!.end('late')
  // The late answer is handled only after this synchronous check, so the poll at the end covers it
  // too.
  expect(states()).toEqual(['b uploading'])
  begun[1]!.end('b')
  await expect.poll(states).toEqual(['b ready'])
})

test('taken files come back before newer ones, and those that were on their way go again', async () => {
  const { queue, begun, states } = uploads()
  queue.put([{ name: 'known', stored: 'k', status: 'ready' }])
  queue.add([file('a')])
  // Taking aborts the first try of a, `begun[0]`. Then b becomes `begun[1]`, and a, given back,
  // `begun[2]`.
  const { giveBack } = queue.take()
  expect(states()).toEqual([])
  queue.add([file('b')])
  giveBack()
  expect(states()).toEqual(['known ready', 'a uploading', 'b uploading'])
  // The aborted run may no longer write, so this answer must not show up as what is stored of a.
  begun[0]!.end('first try')
  begun[2]!.end('second try')
  await expect.poll(() => queue.stored).toEqual(['k', 'second try'])
})

const pictures: FileRules = {
  kinds: [
    { accept: ['image/'], size: 1 },
    { accept: ['pdf'], size: 2, tooLarge: '文档太大' },
  ],
  count: 3,
}
const sized = (name: string, megabytes = 0, type = '') => ({ name, size: megabytes * 1024 * 1024, type })
// Columns: title, files, rules, number already listed, names taken, refusals. With a count of 3
// and 2 listed there is room for 1, so two files are refused together unless `fillsUp` lets the
// first in. In the strict row 2 MB meets the limit exactly and is refused, and 252 characters plus
// ".pdf" make 256, one more than a name may have.
test.each([
  ['the limit belongs to the kind', [sized('a', 1, 'image/png'), sized('b.PDF', 3)], pictures, 0, ['a'], ['文档太大']],
  ['each reason once', [sized('a.exe'), sized('b.exe')], pictures, 0, [], ['请上传正确格式的文件']],
  ['too many: none', [sized('a.pdf'), sized('b.pdf')], pictures, 2, [], ['最多上传3个文件']],
  [
    'or what there is room for',
    [sized('a.pdf'), sized('b.pdf')],
    { ...pictures, fillsUp: true },
    2,
    ['a.pdf'],
    ['最多上传3个文件'],
  ],
  [
    'strictly: less than the limit, and a name that can be stored',
    [sized('a.pdf', 2), sized('b?.pdf'), sized(`${'长'.repeat(252)}.pdf`), sized('c.PDF', 1.9)],
    { ...pictures, count: 9, isStrict: true },
    0,
    ['c.PDF'],
    ['文档太大', '文件名包含非法字符', '文件名过长，请缩短文件名'],
  ],
  ['no rules', [sized('a.exe', 5000)], {}, 9, ['a.exe'], []],
])('%s', (_why, files, rules, listed, taken, refusals) => {
  const judgement = judge(files, rules, listed)
  expect(judgement.taken.map(({ name }) => name)).toEqual(taken)
  expect(judgement.refusals).toEqual(refusals)
})
