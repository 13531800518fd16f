/*
 * Shows the real `Ban` component in a browser against a fake host and a replaced `fetch`, and
 * checks what the user sees for the different states of an appeal. Tests steer the service through
 * `status` and `appeal`, which are looked up at each request, so an answer can change between two
 * clicks, while `filed` records the reasons that arrived. Each test must set `leave`, since the
 * cleanup calls it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { fakeHost } from '../../shell/fakeSurroundings'
import { showForTest } from '../../shell/showForTest'
import { Ban } from './Ban'

/** What the service answers to the question where the appeal stands, and to an appeal. */
let status: () => Response
let appeal: () => Response
const filed = vi.fn<(reason: string | null) => void>()
let host: ReturnType<typeof fakeHost>
let leave: () => void

/**
 * Returns a function rather than a `Response`, because a body can be read only once and the status
 * may be asked for repeatedly.
 */
const refuse = (code: number, data?: string) => () => Response.json({ code, desc: '', data })
/**
 * Thrown inside the async `fetch` replacement, this becomes a rejected promise, just as a lost
 * connection does.
 */
const noAnswer = (): Response => {
  throw new TypeError('Failed to fetch')
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(vi.fn())
  window.location.hash = '#/ban'
  host = fakeHost({ 'navigate:route': () => ({ success: true }) })
  status = refuse(98002)
  window.fetch = async (address) => {
    const { pathname, searchParams } = new URL(address as string)
    if (pathname.endsWith('/userStatus')) return status()
    filed(searchParams.get('userFeedback'))
    return appeal()
  }
})
afterEach(() => {
  leave()
  window.location.hash = ''
  vi.restoreAllMocks()
  filed.mockReset()
})

test.each<[string, () => Response, string]>([
  ['never appealed', refuse(98002), '申诉入口'],
  ['under review', refuse(98001), '您的申诉已提交'],
  ['refused', refuse(98003, '理由不充分'), '申诉失败理由：理由不充分'],
  ['an unknown code', refuse(12345), '申诉入口'],
  ['no code at all', () => Response.json({ code: 0 }), '申诉入口'],
  ['no answer', noAnswer, '申诉入口'],
])('%s', async (_why, answer, text) => {
  status = answer
  leave = showForTest(<Ban />)
  await expect.element(page.getByText(text)).toBeVisible()
  expect(host.heard('navigate:route')).toBeUndefined()
})

test.each([true, false])('an account in good standing returns to the desk (host agrees: %s)', async (success) => {
  host = fakeHost({ 'navigate:route': () => ({ success }) })
  status = refuse(98004)
  leave = showForTest(<Ban />)
  await expect.poll(() => host.heard('navigate:route')).toEqual(['desk'])
  // When the host declines to navigate, the page has to change the hash itself.
  if (!success) await expect.poll(() => window.location.hash).toBe('#/desk')
  expect(page.getByRole('heading').elements()).toEqual([])
})

const submit = page.getByRole('button', { name: '确定' })
const reason = page.getByRole('textbox')

async function beginAppeal(): Promise<void> {
  leave = showForTest(<Ban />)
  await page.getByRole('button', { name: '申诉入口' }).click()
}

test.each([
  ['申诉理由不能为空', ''],
  ['最多输入200字', '字'.repeat(201)],
])('a reason is refused: %s', async (fault, text) => {
  await beginAppeal()
  await reason.fill(text)
  await submit.click()
  await expect.element(page.getByText(fault)).toBeVisible()
  expect(filed).not.toHaveBeenCalled()
})

test('an appeal survives failures and is filed as it was written', async () => {
  await beginAppeal()
  // `&`, `=` and `#` would break a query that wasn't encoded. Eight characters times 25 make 200,
  // exactly the longest reason allowed, and the trailing space shows that nothing is trimmed.
  const text = 'a&b=c#d '.repeat(25)
  await reason.fill(text)
  for (const failure of [noAnswer, refuse(500)]) {
    appeal = failure
    await submit.click()
    await expect.element(page.getByRole('alert')).toBeVisible()
    await expect.element(reason).toHaveValue(text)
  }
  appeal = refuse(0)
  // Set before the click, because a filed appeal makes the page ask for the status again.
  status = refuse(98001)
  await submit.click()
  await expect.element(page.getByText('将在2个工作日返回申诉结果')).toBeVisible()
  await expect.element(page.getByText(/后台正在审核中/)).toBeInTheDocument()
  expect(filed).toHaveBeenLastCalledWith(text)
})
