/*
 * Checks what the cards of the first page do: fill the composer, select a form's blank, open the
 * writing editor, lead to a site, or start research at once. The tests share one desk page, and
 * what one leaves in the composer is there for the next, so the last begins by clearing it. The
 * helpers act on that page and read the composer afresh at each call.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { OutsideScripts } from '../shared/service/outsideScripts'
import { borrowApplication, type Application } from './application'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  // the built-in cards stand there until the service has sent its own
  await application.control.fail({ path: 'zidezeze/home/config', status: 500 })
  desk = await application.page(/#\/?desk/)
  await desk.getByRole('radio', { name: '对话', exact: true }).first().click()
})
afterAll(() => application.close())

/**
 * `exact` counts for strings only; a regular expression is matched as it is written.
 */
const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
const text = () => input().inputValue()
/**
 * Gives the selected part of the composer's text, or an empty string when there is just a caret.
 */
const selected = () =>
  input().evaluate((element) => {
    const { value, selectionStart, selectionEnd } = element as HTMLTextAreaElement
    return value.slice(selectionStart, selectionEnd)
  })
/**
 * Chooses a capability through the page's own channel, without looking for its card.
 */
const capability = (buttonsName: string) =>
  desk.evaluate((name) => window.pageChannel!.invoke('navigate:local', 'desk', { buttonsName: name }), buttonsName)

test('a click on an example fills the composer and asks nothing; a form waits for its first blank', async () => {
  await button('竞品分析').waitFor()
  await button('解题答疑').click()
  await desk.getByText('没能加载示例').waitFor()
  // The failure set up in `beforeAll` lasts until here, so the examples could not load; the retry
  // needs it gone.
  await application.control.clearFaults()
  await button('重试').click()
  await button('为什么天空是蓝色的？').click()
  await expect.poll(text).toBe('为什么天空是蓝色的？')

  await button('图像生成').click()
  await button(/^生同款：/)
    .first()
    .click()
  await expect.poll(text).toMatch(/^画一张/)

  await capability('general_write')
  await button(/^会议纪要/).click()
  await expect.poll(selected).toBe('[会议记录]')
  // Typing replaces the selected blank: "[会议记录]" becomes "昨天的记录" in the middle of the sentence.
  await desk.keyboard.type('昨天的记录')
  await expect.poll(text).toBe('根据昨天的记录整理一份纪要，列出决定、负责人和时间。')
  expect(await desk.getByRole('group', { name: '回答' }).count()).toBe(0)
})

test('what a form has sent to the writing editor is back in the composer if that is closed before it has a document', async () => {
  await capability('general_write')
  await button(/^手册/).click()
  // Goes to whatever has the focus, so the form must have focused the composer and selected its
  // blank by itself.
  await desk.keyboard.type('灯会')
  await input().press('Enter')
  const editor = desk.getByRole('dialog', { name: '写作编辑器' })
  await editor.getByText('写一篇灯会手册').waitFor()
  await editor.getByRole('button', { name: '关闭', exact: true }).click()
  await expect.poll(text).toMatch(/^写一篇灯会手册/)
})

test('cards lead where they promise: a partner gets the identity, research begins at once', async () => {
  await button('清除对话能力').click()
  await input().fill('')
  await button('模拟面试').click()
  const site = await application.page('/jobs/entrance')
  const query = new URL(site.url()).searchParams
  expect([query.get('active'), query.get('client')]).toEqual(['2', 'true'])
  await site.getByText('已用 Ondrel 账号登录').waitFor()
  for (const name of ['单独阅读', '打印版']) {
    // The popup is awaited together with the click, since it may open before the click has
    // returned.
    const [opened] = await Promise.all([site.waitForEvent('popup'), site.getByRole('button', { name }).click()])
    await opened.getByRole('heading', { name: '模拟面试' }).waitFor()
  }

  // taken back while the device is still being judged
  await desk.evaluate(() => {
    const page: OutsideScripts = window as Window & OutsideScripts
    const judge = page.initGeeGuard
    // The first call merely puts the real function back and starts no judging, which leaves the
    // research waiting long enough to be stopped. A second attempt meets the real function again.
    page.initGeeGuard = () => void (page.initGeeGuard = judge)
  })
  await button('行业研究').click()
  await button('停止生成').click()
  await expect.poll(text).toContain('产业链')
  await input().press('Enter') // it is still research
  await desk.getByText('开始之前想确认两点').waitFor()
})
