/*
 * Follows the ways that lead to slides, from a file of the personal space, a stored report, a
 * stored outline and an agent, through the desk to the finished deck. The result is checked in the
 * deck's own page and in the requests that `application.control` has recorded. The tests share one
 * borrowed application and one desk page, so each starts from what the one before left open. A
 * deck opens in a tab of its own, and `closeDeck` has to remove it before the next one is looked
 * up.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Application, borrowApplication } from './application'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
  await application.control.setSpeed(20)
})
afterAll(() => application.close())

/**
 * Takes the last tab for the deck, so call it only while a deck is open; otherwise it closes
 * whatever comes last.
 */
async function closeDeck(): Promise<void> {
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await titleBar.evaluate(async () => {
    const tabs = await window.browserAPI!.getTabs()
    await window.browserAPI!.closeTab(tabs.at(-1)!.id)
  })
}
const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })

/** Whether the user is asked before the desk ends, be it with its tab, the session or the application. */
const isHeld = () => desk.evaluate(() => !window.dispatchEvent(new Event('beforeunload', { cancelable: true })))

test('a file of the personal space becomes slides by one question, once a template is chosen', async () => {
  await button('Ondrel空间').click()
  await desk.getByRole('checkbox', { name: '选择把会议开短.pptx' }).check()
  // `count` doesn't wait, so this is the state right after ticking: a file that is a presentation
  // already isn't offered for conversion.
  expect(await button('生成PPT').count()).toBe(0)
  await desk.getByRole('checkbox', { name: '选择把会议开短.pptx' }).uncheck()
  await desk.getByRole('checkbox', { name: '选择补充协议.md' }).check()
  await button('生成PPT').click()
  await button('预览 补充协议.md').waitFor()
  const input = desk.getByRole('textbox', { name: '提问题，找答案' })
  await input.fill('讲给新来的同事听')
  await input.press('Enter')
  await desk.getByText('请选择ppt模板后再点发送').waitFor()
  await button('模板 2').click()
  // Nothing is typed again. The refused attempt must have left the question in its field, as the
  // deck's heading confirms.
  await input.press('Enter')
  await desk.getByRole('link', { name: '打开幻灯片' }).click()
  await (await application.page('slides/ppt')).getByRole('heading', { name: '讲给新来的同事听' }).waitFor()
  const [asked] = await application.control.requests('zidezeze-chat/u/chat_message/pallora')
  // Fields are recorded as lists of values, hence the brackets even around a single id.
  expect(asked?.fields).toMatchObject({ templateId: ['202'], fileId: ['sample-补充协议.md'] })
  await closeDeck()

  // the second time from the version that the service has stored
  await button('重新回答').click()
  // Goes back to the first of two answers and waits for "1 / 2". Asking again from there must add
  // a third answer, not replace the second.
  await button('上一个回答').click()
  await desk.getByText('1 / 2').waitFor()
  await button('重新回答').click()
  await desk.getByText('3 / 3').waitFor()
  const again = await application.control.requests('zidezeze-chat/u/chat_message/pallora_reanswer')
  const { templateId, fileId, fileUrl } = asked!.fields
  // Both repeated questions must carry the template and file of the first. The comparison is with
  // a list of two, so one request more or less fails as well.
  const whole = { fields: { templateId, fileId, fileUrl } }
  expect(again).toMatchObject([whole, whole])
})

test('a stored report becomes slides: a template, the outline put in order, the deck', async () => {
  await desk.getByText('城市夜市调研').first().click()
  await button('生成PPT').click()
  await button('模板 4').click()
  await button('下一步').click()
  await desk.getByRole('textbox', { name: '主标题' }).fill('夜市怎样长久')
  expect(await isHeld()).toBe(true)
  // Leaving with changes brings up a question, and choosing to go on must keep the steps open.
  await button('返回').click()
  await button('继续编辑').click()
  // as it goes it gives the focus back
  await button('继续编辑').waitFor({ state: 'hidden' })
  // Going a step back and forward must not lose the changed title, which the deck shows at the
  // end. Escape must not close the steps either, since the same button is clicked right after it.
  await button('上一步').press('Enter')
  await button('下一步').press('Escape')
  await button('下一步').click()
  await button('预览 城市夜市调研').click()
  const reference = desk.getByRole('dialog', { name: '城市夜市调研' })
  await reference.getByText('谁在逛夜市').first().waitFor()
  await desk.keyboard.press('Escape')
  await reference.waitFor({ state: 'hidden' })
  // Reads chapters and their pages as one list in the order shown, which makes each move visible
  // as a change of index.
  const rows = () =>
    desk
      .getByRole('textbox', { name: /^章节 [一二]/ })
      .evaluateAll((inputs) => inputs.map((input) => (input as HTMLInputElement).value))
  // Index 0 is the first chapter and index 2 its second page.
  const [first, , second = ''] = await rows()
  expect(first).toBe('谁在逛夜市')

  // the second page of the first chapter, by the pointer, in front of the pages of the second one
  await button('移动 章节 一, 正文 2').hover()
  await desk.mouse.down()
  // The lower edge of the second chapter's field is the target, so that the page lands directly
  // below that heading. The order turns from chapter 1, page, `second`, chapter 2 into chapter 1,
  // page, chapter 2, `second`, which puts it at index 3.
  const { x, y, height } = (await desk.getByRole('textbox', { name: '章节 二', exact: true }).boundingBox())!
  await desk.mouse.move(x, y + height, { steps: 3 })
  // The mark shows that the move has been taken in; letting go earlier could drop the page before
  // a place is known.
  await desk.waitForFunction(() => document.querySelector('ol > i:not([hidden])'))
  await desk.mouse.up()
  await expect.poll(async () => (await rows())[3]).toBe(second)
  // the first chapter after the second
  await button('移动 章节 一').press('ArrowDown')
  // Chapter 2 now leads and takes its pages along, so `second` rises from index 3 to 1.
  await expect.poll(async () => (await rows())[1]).toBe(second)

  // Two quick clicks stand for an impatient user, and the single recorded request at the end shows
  // that only one deck was made.
  await button('开始生成').dblclick()
  const deck = await application.page('slides/ppt')
  await deck.getByRole('heading', { name: '夜市怎样长久' }).waitFor()
  const chapters = deck.getByRole('heading', { level: 2 })
  expect((await chapters.allTextContents()).slice(0, 2)).toEqual(['摊位怎样摆', '谁在逛夜市'])
  await expect.poll(() => desk.getByRole('dialog').count()).toBe(0)
  const made = await application.control.requests('zidezeze-longcontext/aiPpt/advanceCreatePpt')
  expect(made).toHaveLength(1)
  await closeDeck()
})

test('an outline that another client has stored is changed, kept and made into a deck', async () => {
  await desk.getByText('社区图书角的介绍').first().click()
  const subtitle = desk.getByRole('textbox', { name: '副标题' })
  await subtitle.waitFor()
  // Opening alone changes nothing, so nobody is asked before leaving. The question is due after an
  // edit and no longer once the outline is stored.
  expect(await isHeld()).toBe(false)
  await subtitle.fill('给新邻居')
  expect(await isHeld()).toBe(true)
  expect(await desk.getByText('仅支持查看').count()).toBe(0)
  await button('删除 章节 一').click()
  await button('确认').click()
  await button('暂存').click()
  await desk.getByText('暂存大纲成功').waitFor()
  expect(await isHeld()).toBe(false)
  // Another conversation is shown in between, so the outline has to come back with the stored
  // changes. The wait for its button makes sure that the switch has happened.
  await desk.getByText('城市夜市调研').first().click()
  await button('生成PPT').waitFor()
  await desk.getByText('社区图书角的介绍').first().click()
  await button('开始生成').click()
  const deck = await application.page('slides/ppt')
  await deck.getByText('给新邻居').waitFor()
  expect(await deck.getByRole('heading', { level: 2 }).first().textContent()).toBe('现状')
  await closeDeck()
})

test('agents lead to slides: one by its card, another by the button under its newest answer', async () => {
  // Clicks the first match in the centre, which opens in a page of its own; what follows is
  // awaited on the desk.
  const openAgent = async (name: RegExp): Promise<void> => {
    await desk.evaluate(() => window.pageChannel!.invoke('open:agent-center'))
    const center = await application.page(/#\/?botcenter/)
    await center.getByRole('radio', { name: '职场' }).click()
    await center.getByRole('button', { name }).first().click()
  }
  await openAgent(/^PPT助手/)
  await button('模板 2').waitFor()

  // The first agent is still attached to the conversation and is removed before another is opened.
  await button('清除对话能力').click()
  await openAgent(/^年终总结/)
  await desk.getByRole('img', { name: '年终总结' }).waitFor() // until then the desk shows its former conversation
  const input = desk.getByRole('textbox', { name: '提问题，找答案' })
  await input.fill('这一年修了三座桥')
  await input.press('Enter')
  await button('立即生成PPT').click()
  await button('模板 2').waitFor()
})
