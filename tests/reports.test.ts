/*
 * Follows one research report on the desk through its whole life: a failed first request, a
 * question back, progress, the finished text, its side panels and its export. It is a single long
 * test in which each step needs the state left by the one before. Buttons are mostly found by name
 * on the desk page, and the send button coming back is the sign that an answer has ended.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
})
afterAll(() => application.close())

const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })
const answered = () => button('发送').waitFor()

const ask = (question: string) => sendQuestion(desk.getByRole('textbox', { name: '提问题，找答案' }), question)

test('a report is asked for, grows, is explored and exported', async () => {
  const { service } = application
  await desk.getByRole('radio', { name: '对话' }).click()
  // An address of the service typed as a question switches the desk to that ability. The button to
  // clear the ability shows that the switch is done.
  await desk.getByRole('textbox', { name: '提问题，找答案' }).fill(`${service}/desk?initPage=ai_search`)
  await desk.keyboard.press('Enter')
  await button('清除对话能力').waitFor()

  const path = 'zidezeze-longcontext/u/chat_message/web/deep_report/chat'
  // Only the first request fails, so asking again reaches the service without clearing the fault.
  await application.control.fail({ path, code: 500, desc: '太忙了', times: 1 })
  await ask('研究一下城市夜市?speed=10')
  await button('重新回答').click()
  await desk.getByText('报告写给谁看').waitFor()
  await answered()
  // the question back can still be answered after a look elsewhere
  const history = desk.getByRole('region', { name: '任务历史' })
  await history.getByRole('button', { name: '黄山两日游' }).click()
  await desk.getByText('报告写给谁看').waitFor({ state: 'detached' })
  // Matched by its beginning, since the question was sent with a suffix.
  await history.getByRole('button', { name: /^研究一下城市夜市/ }).click()
  await desk.getByText('报告写给谁看').waitFor()
  await ask('写给街道?speed=5')
  const progress = desk.getByRole('region', { name: '研究过程' })
  await progress.getByText('深度研究中').waitFor()
  await progress.getByRole('switch', { name: '完成时提醒我' }).click()
  await progress.getByText(/首先，我将对谁在逛夜市进行研究/).waitFor()
  await answered()
  await progress.getByText(/深度研究已完成/).waitFor()

  const panel = (name: string) => desk.getByRole('region', { name, exact: true })
  // opened along with the notice
  await panel('研究框架').waitFor()
  // by key: the panel that has just come still moves the text under the pointer
  await button('15篇溯源').press('Enter')
  await panel('搜索结果').getByText('海城夜市客流时段的计数记录').waitFor()
  await button('查看研究框架').press('Enter')
  // The two panels take turns: opening the framework must close the search results.
  await expect.poll(() => panel('搜索结果').count()).toBe(0)
  await panel('研究框架').getByRole('button', { name: '让邻居也得到好处' }).click()
  // Less than 120 pixels from the top in either direction counts: a heading at 80 passes, one at
  // 300 doesn't.
  const isAtTop = () =>
    desk
      .getByRole('heading', { name: '让邻居也得到好处' })
      .evaluate((heading) => Math.abs(heading.getBoundingClientRect().top) < 120)
  await expect.poll(isAtTop).toBe(true)

  await button('HTML').press('Enter')
  await panel('HTML').or(desk.getByTitle('生成的网页')).first().waitFor()
  // looked into before it has loaded, the frame never shows anything to a test
  await desk.getByRole('status', { name: '正在加载...' }).waitFor({ state: 'hidden' })
  await desk.frameLocator('iframe[title="生成的网页"]').getByRole('heading', { name: '城市夜市调研' }).waitFor()
  await desk.keyboard.press('Escape')
  await expect.poll(() => panel('HTML').count()).toBe(0)

  await application.evaluate(({ dialog, app }) => {
    // Answers the save dialog without showing it. The options are the last argument, whether or
    // not a window comes before them. Only the last part of the suggested path is kept, so a/b.md
    // is saved as b.md in the data folder.
    dialog.showSaveDialog = (async (...given: unknown[]) => {
      const { defaultPath = '' } = given.at(-1) as { defaultPath?: string }
      return { canceled: false, filePath: `${app.getPath('userData')}/${defaultPath.split(/[\\/]/).at(-1)}` }
    }) as typeof dialog.showSaveDialog
  })
  await button('MarkDown').click()
  await desk.getByText('文件已保存').waitFor()
  // the service has none
  await button('PDF').click()
  await desk.getByText('下载失败，请稍后重试').waitFor()
})
