/*
 * Opens agents that work through plugins and follows them from their dialog to the answer,
 * checking the fields that reach the service. Two pages take part: an agent is chosen in `center`,
 * while its dialog and conversation appear on the desk in `page`. The tests build on each other,
 * as the mail conversation is continued after a restart that replaces the application and both
 * pages.
 */
import type { Page } from 'playwright'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { type Application, borrowApplication } from './application'
import { pressInDialog } from './pressInDialog'
import { sendQuestion } from './sendQuestion'

const MAIL = 'zidezeze-chat/u/chat_message/mail_chat'
const RENAME = 'zidezeze-laptop/u/chat-list/v2/rename-chat-list'

let application: Application
let control: Application['control']
/** The desk, where agents open. */
let page: Page
let center: Page

beforeAll(async () => {
  application = await borrowApplication()
  control = application.control
  await openAgentCenter()
})
afterAll(() => application.close())
afterEach(() => control.clearFaults())

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const input = () => page.getByRole('textbox', { name: '提问题，找答案' })
const dialog = () => page.getByRole('dialog')
const answer = () => page.getByRole('group', { name: '回答' }).last()
/**
 * Undefined when nothing was sent to that path, which fails the comparison.
 */
const lastFields = async (path: string) => (await control.requests(path)).at(-1)?.fields

async function openAgentCenter(): Promise<void> {
  // Both pages are fetched anew each time, because after a restart the old ones belong to an
  // application that has ended.
  page = await application.page(/#\/?desk/)
  await page.getByRole('radio', { name: '对话' }).click()
  await button('更多智能体').click()
  center = await application.page(/#\/?botcenter/)
}

/**
 * Clicks in the agents' page; what it opens has to be looked for on the desk.
 */
async function openAgent(name: RegExp): Promise<void> {
  await center.getByRole('radio', { name: '职场' }).click()
  await center.getByRole('button', { name }).first().click()
}

test('a letter is written from a dialog, which a failure brings back; then one goes on by typing', async () => {
  await openAgent(/^邮件助手/)
  // Nothing is filled in yet, so this has to be turned down with a hint.
  await pressInDialog(page, '立即生成')
  await page.getByText('请填写邮件内容').waitFor()
  const topic = dialog().getByRole('textbox').first()
  await topic.fill('告诉客户周五的会议改到下周二')
  await dialog()
    .getByRole('textbox', { name: /参考邮件/ })
    .fill('周五见。')
  // `void` keeps the evaluation from waiting for the reply; the desk's hint is what counts.
  await center.evaluate(() => void window.pageChannel!.invoke('open:home', 'no-reload'))
  await page.getByText('请先提交或关闭正在填写的内容').waitFor()
  // Only the first attempt fails. The dialog must come back with its text, so that the second can
  // send the same letter.
  await control.fail({ path: 'zidezeze/u/chat-list/v1/set-plugin-info-id', code: 500, desc: '人太多了', times: 1 })
  await pressInDialog(page, '立即生成')
  await page.getByText('人太多了').waitFor()
  expect(await topic.inputValue()).toBe('告诉客户周五的会议改到下周二')

  await pressInDialog(page, '立即生成')
  await dialog().waitFor({ state: 'hidden' })
  await answer().getByText('来信已经读过').waitFor()
  await button('发送').waitFor()
  // From the dialog the topic goes into `textExpected` and `text` is empty. For a typed question,
  // below, it is the other way round.
  expect(await lastFields(MAIL)).toMatchObject({
    text: [''],
    textExpected: ['告诉客户周五的会议改到下周二'],
    textReference: ['周五见。'],
  })
  await sendQuestion(input(), '再短一点')
  await answer().getByText('再短一点').first().waitFor()
  await button('发送').waitFor()
  expect(await lastFields(MAIL)).toMatchObject({ text: ['再短一点'], textExpected: [''], textReference: [''] })
})

test('the conversation with a plugin goes on by typing after a restart, and with another letter as a new topic', async () => {
  application = await application.restart()
  await openAgentCenter()
  await openAgent(/^邮件助手/)
  // The conversation from before the restart is shown again, so the next question continues it.
  await answer().getByText('再短一点').first().waitFor()
  await sendQuestion(input(), '换个称呼')
  await answer().getByText('换个称呼').first().waitFor()
  expect(await lastFields(MAIL)).toMatchObject({ text: ['换个称呼'] })

  await button('发送').waitFor()
  await button('点击此按钮前往生成专属邮件内容文案').press('Enter')
  await dialog().getByRole('textbox').first().fill('祝贺新店开张')
  await pressInDialog(page, '立即生成')
  await answer().getByText('祝贺新店开张').first().waitFor()
  // Only the letter from the dialog began a new topic; the typed question before it did not.
  expect(await control.requests('zidezeze/u/chat/restart')).toHaveLength(1)
  await button('发送').waitFor()
})

test('a translation is translated on, and keeps the name of its conversation when it is asked again', async () => {
  await openAgent(/^翻译助手/)
  await dialog().getByRole('textbox', { name: '需要翻译的内容' }).fill('今天下雨')
  // a look at the other forms costs nothing
  for (const form of ['图片翻译', '文本翻译']) await dialog().getByText(form, { exact: true }).click()
  await dialog().getByRole('combobox').last().click()
  await page.getByTitle('英语').last().click()
  await dialog().getByText('自动检测').waitFor({ state: 'hidden' }) // until the text's own language is found
  await pressInDialog(page, '开始翻译')
  await button('发送').waitFor()
  await button('重新回答').click()
  // The second version is there, so a name sent along with it would be among the requests by now.
  await page.getByText('2 / 2').waitFor()
  const names = (await control.requests(RENAME)).map(({ fields }) => fields.chatListName)
  expect(names.at(-1)).toEqual(['文本翻译：今天下雨'])

  await button('立即翻译').click()
  const translated = await page.locator('.translate-result.has-result').innerText()
  // nothing follows the text, such as the block that the toolbar is drawn from
  expect(translated).toMatch(/The original:\)\s+今天下雨$/)
})

test('a link under an answer opens a dialog once, in chat mode', async () => {
  const desk = await application.page(/#\/?desk/)
  await desk.getByRole('radio', { name: '对话' }).click()
  await desk.getByRole('button', { name: '更多智能体' }).waitFor()
  await sendQuestion(desk.getByRole('textbox', { name: '提问题，找答案' }), '邮件怎样写得短？')
  await desk.getByRole('link', { name: '邮件生成' }).press('Enter')
  // The dialog opens on this page, and the helpers look at whatever `page` holds.
  page = desk
  await pressInDialog(page, '关闭')
  await dialog().waitFor({ state: 'hidden' })
  // The reload would open the dialog again if the address still asked for it.
  await page.reload()
  await page.getByRole('radio', { name: '对话' }).click()
  await input().waitFor()
  expect(await dialog().count()).toBe(0)
  expect(page.url()).not.toContain('sharePlugin')
})

test('a consent that was refused is over: no later address finishes it', async () => {
  await openAgentCenter()
  await openAgent(/^流程图/)
  await page.getByRole('link', { name: '不同意' }).click()
  await page.getByRole('radio', { name: '对话' }).waitFor()
  // Refusing removes what was remembered about the plugin, so nothing is left to be finished.
  await expect.poll(() => page.evaluate(() => localStorage.getItem('deskPluginInfo'))).toBeNull()
})

test('a plugin that its maker has to allow leads there, and back to its agent', async () => {
  await openAgentCenter()
  await openAgent(/^流程图/)
  // Without the exact match, 不同意 would be found as well, since it contains 同意.
  await page.getByRole('link', { name: '同意', exact: true }).click()
  await page.getByText('插件授权成功').waitFor()
  await sendQuestion(input(), '洗衣服')
  await answer().getByText('开始 → 洗衣服').waitFor()
  // The code that came back with the consent is gone from the address once it has been used.
  expect(page.url()).not.toContain('code=')
})
