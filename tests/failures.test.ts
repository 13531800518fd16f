/*
 * Lets the service fail in different ways and checks that the user is told once and can go on.
 * Each case runs through two calls on the same desk: creating a conversation, then reading an old
 * one. An observer in the page collects toasts and dialogs as they appear, and `notices` reads
 * that list. It lives in the page, so the desk must not be reloaded between the tests.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Fault } from '../service/control/faults'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'

const CREATE = 'zidezeze-laptop/u/chat-list/v1/create-chat-list'
const HISTORY = 'zidezeze/u/chat_history/all/*'

let application: Application
let control: Application['control']
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  control = application.control
  desk = await application.page(/#\/?desk/)
  await desk.evaluate(() => {
    // A toast may be gone before a poll sees it, so its text is kept here. The observer looks
    // through all notices at each change, and `known` prevents an element from being listed again.
    const seen: string[] = []
    const known = new WeakSet<Element>()
    new MutationObserver(() => {
      for (const element of document.querySelectorAll<HTMLElement>('.ant-message-notice, .ant-modal h2')) {
        if (!known.has(element)) seen.push(element.innerText.trim())
        known.add(element)
      }
    }).observe(document.body, { childList: true, subtree: true })
    Object.assign(window, { seen })
  })
})
afterAll(() => application.close())

/** Every toast and dialog since the last time that they were forgotten. */
const notices = () => desk.evaluate(() => (window as unknown as { seen: string[] }).seen)
/**
 * Empties the array in place, because the observer goes on writing to this same one.
 */
const forgetNotices = () => desk.evaluate(() => void (window as unknown as { seen: string[] }).seen.splice(0))

/** `everywhere`: what any call shows; a call that the user waits for also shows `text`. */
const failures: [string, Partial<Fault>, { everywhere?: string; text?: string }][] = [
  ['not signed in', { code: 80000, desc: '尚未登录' }, { text: '尚未登录' }],
  ['signed in too long ago', { code: 90000, desc: '登录已过期' }, { text: '登录已过期' }],
  ['a deleted account', { code: 99900 }, { everywhere: '欢迎回来' }],
  ['information that is missing', { code: 10003 }, { everywhere: '获取信息失败' }],
  ['a refusal', { code: 40000, desc: '今日次数已用完' }, { text: '今日次数已用完' }],
  ['a refusal without a reason', { code: 40000 }, { text: '创建失败，请稍后重试' }],
  ['HTTP status 401', { status: 401 }, { text: '尚未登录，请重新登录' }],
  ['a broken service', { status: 500 }, { text: '响应超时，请重试' }],
]

test.each(failures)('%s is told once and leaves a desk that works', async (_why, fault, { everywhere, text }) => {
  const closeDialog = async (): Promise<void> => {
    // Code 99900 brings a dialog instead of a toast; it has to be closed before the desk can be
    // used further.
    if (fault.code === 99900) await pressInDialog(desk, '关闭')
  }
  // a question that can't begin its conversation returns to the composer
  await desk.getByRole('radio', { name: '对话' }).click()
  const composer = desk.getByRole('textbox', { name: '提问题，找答案' })
  await composer.fill('你好')
  await forgetNotices()
  // Fails a single call. The same holds for the history below, which is why loading it again
  // succeeds.
  await control.fail({ path: CREATE, times: 1, ...fault })
  await composer.press('Enter')
  await expect.poll(notices).toEqual([everywhere ?? text])
  await closeDialog()
  await expect.poll(() => composer.inputValue()).toBe('你好')

  // a conversation that can't be read can be loaded again
  await control.fail({ path: HISTORY, times: 1, ...fault })
  await desk.getByRole('region', { name: '任务历史' }).getByRole('button').first().click()
  const again = desk.getByRole('button', { name: '重新加载历史' })
  await again.waitFor()
  await closeDialog()
  await again.click()
  await desk.getByText('体检').first().waitFor()
  // The list hasn't been emptied since the first failure, so the second one must have added
  // nothing to it.
  await expect.poll(notices).toEqual([everywhere ?? text])
})
