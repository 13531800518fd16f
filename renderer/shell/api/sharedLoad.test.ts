/*
 * Checks what readers of a `SharedLoad` receive when loads overlap, fail or have already ended.
 * Each test settles the requests by hand, so it decides in which order they end.
 */
import { expect, test } from 'vitest'
import { SharedLoad } from './sharedLoad'

interface Request {
  resolve: (list: string) => void
  reject: (error: Error) => void
}

/** Requests that the test answers, in the order in which they were made. */
function service() {
  const requests: Request[] = []
  // The promise's executor runs at once, so a request is in the list as soon as `read` or `reload`
  // returns.
  const load = new SharedLoad(() => new Promise<string>((resolve, reject) => requests.push({ resolve, reject })))
  return { requests, load }
}

test('readers at the same time share one request, a later one asks again', async () => {
  const { requests, load } = service()
  const readers = [load.read(), load.read()]
  requests[0]!.resolve('list')
  expect(await Promise.all(readers)).toEqual(['list', 'list'])
  void load.read()
  expect(requests).toHaveLength(2)
})

test.each([
  ['answered before the newer one', (older: Request) => older.resolve('before the rename')],
  ['cancelled by it', (older: Request) => older.reject(new Error('cancelled'))],
])('who waits for an older request, %s, gets the newer list', async (_how, end) => {
  const { requests, load } = service()
  // The first read makes request 0, the reload request 1, and the last read joins request 1.
  const readers = [load.read(), load.reload(), load.read()]
  end(requests[0]!)
  requests[1]!.resolve('after the rename')
  expect(await Promise.all(readers)).toEqual(Array(3).fill('after the rename'))
  expect(requests).toHaveLength(2)
})

test('a failure reaches everybody who waits, and the next reader asks again', async () => {
  const { requests, load } = service()
  const readers = [load.read(), load.reload()]
  // This value reaches nobody: the older load gives way to the newer one, whose failure both
  // readers then get.
  requests[0]!.resolve('old')
  requests[1]!.reject(new Error('offline'))
  await expect(readers[0]).rejects.toThrow('offline')
  await expect(readers[1]).rejects.toThrow('offline')
  void load.read()
  expect(requests).toHaveLength(3)
})
