/*
 * Drives the desk by its buttons and text field to see how a chosen capability changes the
 * question, its request and its conversation. A listener on the page's requests adds to `created`,
 * which the tests read to learn when a conversation is asked for. Both tests use one borrowed
 * application in turn, so the second starts the count anew.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { OutsideScripts } from '../shared/service/outsideScripts'
import { borrowApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'

let application: Application
let desk: Page
/** Conversations that the service was asked to create. */
let created = 0

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
  // A true comparison counts as 1, so each request to such an address adds one.
  desk.on('request', (request) => (created += Number(request.url().endsWith('/create-chat-list'))))
})
afterAll(() => application.close())

const button = (name: string) => desk.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
const text = () => input().inputValue()
const chosen = () => desk.getByRole('group', { name: '对话能力' }).locator('[aria-pressed=true]').allTextContents()
const lastAnswer = () => desk.getByRole('group', { name: '回答' }).last()

async function send(): Promise<void> {
  await sendQuestion(input())
  await button('发送').waitFor()
}

test('what was typed stays when a capability is chosen, changed, cleared, or begins a new conversation', async () => {
  await desk.getByRole('radio', { name: '对话' }).click()
  await input().fill('雪地里的狐狸')
  await button('图像生成').click()
  // The image capability puts its opening words before the typed text; switching or clearing has
  // to take exactly those off again, back to 雪地里的狐狸.
  await expect.poll(text).toBe('帮我生成一张图片：雪地里的狐狸')
  await button('解题答疑').click()
  await expect.poll(text).toBe('雪地里的狐狸')
  await button('图像生成').click()
  await button('清除对话能力').click()
  await expect.poll(text).toBe('雪地里的狐狸')
  expect(created).toBe(0)

  await button('图像生成').click()
  await expect.poll(chosen).toEqual(['图像生成'])
  // stopped while the device is still being judged, the question comes back as it was
  await desk.evaluate(() => {
    const page: OutsideScripts = window as Window & OutsideScripts
    const judge = page.initGeeGuard
    // Swallows one call without reporting back, then restores the real function: the first
    // question hangs until it is stopped, and the next is judged as usual.
    page.initGeeGuard = () => void (page.initGeeGuard = judge)
  })
  await input().press('Enter')
  await button('停止生成').click()
  await expect.poll(text).toBe('帮我生成一张图片：雪地里的狐狸')
  await expect.poll(chosen).toEqual(['图像生成'])
  await send()
  await lastAnswer().locator('img').first().waitFor()

  const asked = created
  await input().fill('做得对吗？')
  await button('更多操作').click()
  await button('解题答疑').click()
  await expect.poll(chosen).toEqual(['解题答疑'])
  await expect.poll(text).toBe('做得对吗？')
  expect(created).toBe(asked)
  await desk.getByRole('radio', { name: '批改' }).click()
  // The wait is set up before sending, or a quick request could pass unseen.
  const [request] = await Promise.all([desk.waitForRequest(/set-service-type/), send()])
  expect(request.postDataJSON()).toMatchObject({ serviceType: 'mark-homework' })
})

test('a capability that is asked for while another page stands in place of the desk is chosen once, out of work mode', async () => {
  created = 0
  await desk.getByRole('radio', { name: '工作' }).click()
  await desk.evaluate(() => void window.pageChannel?.invoke('navigate:local', 'history'))
  await desk.waitForURL(/history/)
  await desk.evaluate(
    () => void window.pageChannel?.invoke('navigate:local', 'desk', { buttonsName: 'text_translation' }),
  )
  await desk.getByRole('button', { name: '文本翻译', pressed: true }).waitFor()
  // The capability may have put words into the field; typing at its end keeps them, where `fill`
  // would replace them.
  await input().press('End')
  await desk.keyboard.type('你好')
  await send()
  expect(created).toBe(1)
  expect(desk.url()).not.toContain('initPage')
})
