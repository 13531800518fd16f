/*
 * Follows one conversation on the desk through a long journey: its answers are opened at their
 * sources, rated, kept and shared, then looked for again after a restart, together with words that
 * were never sent. The steps build on each other and can't be reordered. Answers are found by a
 * phrase in their text, not by position, so that the same helper finds them before and after the
 * restart.
 */
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'
import { sendQuestion } from './sendQuestion'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
})
afterAll(() => application.close())

/**
 * The helpers read `desk` at each call, so they go on working when the restart puts another page
 * there.
 */
const button = (name: string) => desk.getByRole('button', { name, exact: true })
const answerTo = (text: string) => desk.getByRole('group', { name: '回答', exact: true }).filter({ hasText: text })

async function ask(question: string): Promise<void> {
  await sendQuestion(desk.getByRole('textbox', { name: '提问题，找答案' }), question)
  await button('发送').waitFor()
}

test('an answer with sources: they open, it is rated and kept, and all is there after a restart, also what was typed', async () => {
  await desk.getByRole('radio', { name: '对话' }).click()
  await ask('查资料?speed=5')
  const research = () => answerTo('海城图书馆')
  await research().getByText('使用工具： 联网搜索 论文检索').waitFor()
  await research()
    .getByRole('button', { name: /获取到5篇资料/ })
    .click()
  await research()
    .getByRole('button', { name: /读者问卷/ })
    .waitFor()
  // links of the desk open in the system's browser unless the user wants them here
  await application.evaluate(({ shell }) => {
    // The function runs in the host and can't reach variables of the test, so the addresses are
    // left on `globalThis` for a later call to read.
    const addresses: string[] = []
    Object.assign(globalThis, { addresses })
    // Records the address instead of opening a browser. The replacement lasts as long as this
    // host, which the restart below ends.
    shell.openExternal = async (address) => void addresses.push(address)
  })
  await research().locator('.custom-footnote').first().click()
  await expect
    .poll(() => application.evaluate(() => (globalThis as unknown as { addresses: string[] }).addresses))
    .toEqual(['https://city.example/library-night'])

  await ask('引用原文?speed=5')
  const cited = () => answerTo('老桥边的灯会')
  await cited().locator('.custom-footnote').nth(1).click()
  const source = desk.getByRole('dialog', { name: '参考来源' })
  await source.getByText('来自音频 01:05~02:10').waitFor()
  await pressInDialog(desk, '关闭')
  // a film keeps to its cited span
  await cited().locator('.custom-footnote').nth(2).click()
  await source.getByText('00:01/00:03').waitFor()
  // Playback starts at second 1 of 3. The play button has to come back without a click, and the
  // position has to be 00:01 again: the film stopped by itself and went back to the start of its
  // span.
  await source.getByRole('button', { name: '播放', exact: true }).click()
  await source.getByRole('button', { name: '暂停' }).waitFor()
  await source.getByRole('button', { name: '播放', exact: true }).waitFor()
  await source.getByText('00:01/00:03').waitFor()
  await pressInDialog(desk, '关闭')

  // the older of both: buttons act on the answer under which they stand
  await research().hover()
  await research().getByRole('button', { name: '点赞' }).click()
  await desk.getByRole('checkbox', { name: '回答准确且专业' }).check()
  await desk.getByRole('button', { name: /提.?交/ }).click()
  await desk.getByText('反馈提交成功！').waitFor()
  await research().hover()
  await research().getByRole('button', { name: '收藏' }).click()
  await desk.getByText(/收藏成功/).waitFor()
  const [kept] = await application.control.requests('zidezeze-longcontext/u/personal_space_collect/collectString')
  const text = String(kept?.fields.text)
  // `[^]` also matches line breaks, which a dot would not. The next check makes sure that the
  // younger answer wasn't kept along with it.
  expect(text).toMatch(/^问：查资料[^]*答：<[^]*工作日晚间的读者增加了四成/)
  expect(text).not.toContain('老桥')

  // what was asked just now has no id of the service yet
  await research().getByRole('button', { name: '分享' }).click()
  await button('预览').or(button('预 览')).click()
  await desk
    .getByRole('dialog', { name: /分享内容预览/ })
    .getByText('工作日晚间')
    .waitFor()
  await desk.getByRole('button', { name: '复制分享链接' }).click()
  await desk.getByText('分享链接复制成功').waitFor()

  const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
  await input().fill('还没问完')
  // The old application and its pages are gone after this, so both variables are set anew;
  // `afterAll` then closes the one that runs.
  application = await application.restart()
  desk = await application.page(/#\/?desk/)
  await desk
    .getByRole('region', { name: '任务历史' })
    .getByRole('button', { name: /查资料/ })
    .click()
  await research()
    .getByRole('button', { name: /获取到5篇资料/ })
    .waitFor()
  await research().getByRole('button', { name: '点赞', pressed: true }).waitFor()
  // The rating must return on the answer that got it, and not on its neighbour.
  await expect.poll(() => cited().getByRole('button', { name: '点赞', pressed: true }).count()).toBe(0)

  await expect.poll(() => input().inputValue()).toBe('还没问完')

  // the service takes no more questions here, today or later
  await ask('到此为止?speed=5')
  const topics = desk.getByRole('region', { name: '新话题推荐' })
  await topics.waitFor()
  const listed = desk.getByRole('region', { name: '任务历史' })
  await listed.getByRole('button', { name: '城市夜市调研' }).click()

  // a record that is only read can still be kept
  await answerTo('夜市不必做大').last().getByRole('button', { name: '收藏' }).click()
  await expect
    .poll(async () => {
      // The click doesn't wait for its request, hence the poll. The service ran on through the
      // restart and still lists the earlier request, so the last one counts.
      const requests = await application.control.requests('zidezeze-longcontext/u/personal_space_collect/collectString')
      return String(requests.at(-1)?.fields.text)
    })
    .toMatch(/^问：按默认的来[^]*答：<[^]*夜市不必做大/)
  await listed.getByRole('button', { name: /查资料/ }).click()
  await topics.waitFor()
})
