/*
 * Checks a paged list against a small service made of an array of numbers, which the tests alter
 * between and during loads. The order of calls is the point of each test: a change made after a
 * refresh has started meets an answer that still holds the old entries.
 */
import { beforeEach, expect, test } from 'vitest'
import { PAGE_SIZE, PagedList } from './PagedList'

let stored: number[]
let isDown: boolean

/**
 * Cuts its page before the first await, so an answer reflects the array at the time of the call.
 * Pages count from 1: page 2 is positions 50 to 99.
 */
const read = async (_query: null, pageNum: number) => {
  if (isDown) throw new Error('down')
  return { records: stored.slice((pageNum - 1) * PAGE_SIZE, pageNum * PAGE_SIZE), total: stored.length }
}
const shown = (list: PagedList<null, number>) => list.state.getState().entries
/**
 * Works right after a call that loads, because the list sets its status to loading before it
 * returns; the former "ready" can't be mistaken for the new one.
 */
const settled = (list: PagedList<null, number>, status = 'ready') =>
  expect.poll(() => list.state.getState().status).toBe(status)

beforeEach(() => {
  isDown = false
  // 1000 down to 881, newest first: two full pages and one of 20.
  stored = Array.from({ length: 120 }, (_, index) => 1000 - index)
})

async function readAll(list: PagedList<null, number>): Promise<void> {
  // The limit of 10 turns ends the loop should the list stop growing, so the test fails on its
  // comparison and doesn't hang.
  for (let turn = 0; turn < 10 && shown(list).length < list.state.getState().total; turn++) {
    list.loadMore()
    await settled(list)
  }
}

test('every entry comes once, also when others come and go between two pages', async () => {
  const list = new PagedList(null, read, String)
  list.search(null)
  await settled(list)
  // Leaves 49 of the 50 entries read. The next loadMore therefore asks for page floor(49 / 50) + 1
  // = 1 again, and that page brings in 1001, too.
  list.change((entry) => (entry === 990 ? undefined : entry))
  stored = [1001, ...stored.filter((entry) => entry !== 990)]
  await readAll(list)
  list.refresh()
  await settled(list)
  expect(shown(list)).toEqual(stored)
})

test('what was deleted elsewhere goes at the next look; what was read stays when that fails', async () => {
  const list = new PagedList(null, read, String)
  list.search(null)
  await settled(list)
  await readAll(list)
  stored = stored.filter((entry) => entry !== 995)
  list.refresh()
  await settled(list)
  // The page read again runs from 1000 to 950 without 995. It replaces everything between those
  // two entries, so 995 goes, and 949 and older stay.
  expect(shown(list)).toEqual(stored)
  isDown = true
  list.refresh()
  await settled(list, 'failed')
  expect(shown(list)).toEqual(stored)
})

test('what is deleted while the list is being read stays deleted', async () => {
  const list = new PagedList(null, read, String)
  list.search(null)
  await settled(list)
  list.refresh()
  // Has to follow the refresh, whose answer still holds 990. The total is 120 - 1 = 119, as the
  // entry is taken out of the answer as well.
  list.change((entry) => (entry === 990 ? undefined : entry))
  await settled(list)
  expect(shown(list)).not.toContain(990)
  expect(list.state.getState().total).toBe(119)
})

test('what is deleted while the beginning is read again takes no others out of sight', async () => {
  // 52 entries, 1000 to 949, so the second page holds just 950 and 949.
  stored = stored.slice(0, PAGE_SIZE + 2)
  const list = new PagedList(null, read, String)
  list.search(null)
  await settled(list)
  await readAll(list)
  const deleted = [999, 998]
  list.refresh()
  list.change((entry) => (deleted.includes(entry) ? undefined : entry))
  await settled(list)
  // Without the two deleted ones the answer has 48 records and a total of 50. Whether it is the
  // last page is judged by the service's 52, so 950 and 949 are kept.
  expect(shown(list)).toEqual(stored.filter((entry) => !deleted.includes(entry)))
})
