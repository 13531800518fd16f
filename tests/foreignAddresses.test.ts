/*
 * Checks which addresses the desk fetches without being asked. A small server on this computer
 * plays a foreign site and notes each path in `requests`. The first test puts a link and pictures
 * from that site into a document, and the second clicks the link in the same open editor. The
 * third lets the service name a local file as if it were the user's upload.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Application, borrowApplication } from './application'
import { sendQuestion } from './sendQuestion'

const SPACE_FILES = 'zidezeze-longcontext/u/personal_space/historyFilesV2'

/**
 * A picture fetched twice counts once, and the paths keep the order in which they were first asked
 * for, on which the comparisons rely.
 */
const requests = new Set<string>()
const site = createServer(({ url = '' }, response) => {
  requests.add(url)
  // Without `no-store` the browser could take a picture from its cache, and the fetch would go
  // unnoticed.
  response.writeHead(200, { 'content-type': 'image/svg+xml', 'cache-control': 'no-store' })
  response.end('<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"/>')
})
let foreign: string
let application: Application
let desk: Page

beforeAll(async () => {
  // Port 0 lets the system choose a free port, which is known once the server listens.
  await once(site.listen(0, '127.0.0.1'), 'listening')
  foreign = `http://127.0.0.1:${(site.address() as AddressInfo).port}`
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
})
afterAll(async () => {
  site.close()
  await application.close()
})

const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })
const editor = () => desk.getByRole('dialog', { name: '写作编辑器' })
/**
 * Matches the text while it can be edited, so waiting for it also waits until the document is
 * ready for typing.
 */
const text = () => editor().getByRole('textbox', { name: '正文' }).and(desk.locator('[contenteditable=true]'))
/**
 * A picture that is not fetched is replaced by a button naming its host, here the 127 of the
 * site's address.
 */
const held = /^显示 127.* 的图片/

/**
 * The event carries its own data and leaves the system's clipboard alone. The function runs in the
 * page and can't see this scope, so `type` and `data` are handed over as an argument.
 */
const paste = (type: string, data: string): Promise<void> =>
  text().evaluate(
    (element, copied) => {
      const clipboardData = new DataTransfer()
      clipboardData.setData(copied.type, copied.data)
      element.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
    },
    { type, data },
  )

const openConversation = () =>
  desk.getByRole('region', { name: '任务历史' }).getByRole('button', { name: '搬家清单' }).click()

test("the editor shows the user's pictures, also after a reload, and asks for no other until it is pressed", async () => {
  await openConversation()
  await sendQuestion(desk.getByRole('textbox', { name: '提问题，找答案' }), '写成文档')
  await desk.getByText('手册写好了').waitFor()
  await button('发送').waitFor()
  await button('编辑').last().click()
  await text().getByText('灯会').first().waitFor()
  await text().press('Control+a')
  await paste('text/html', `<p><a href="${foreign}/page">出处</a></p><img src="${foreign}/mine.png"><p>完</p>`)
  // Markdown is what models write
  await paste('text/plain', `## 附图\n\n![图](${foreign}/written.png)`)
  await editor().getByRole('button', { name: '关闭', exact: true }).click()
  await editor().waitFor({ state: 'detached' })

  await desk.reload()
  // Forgets what was fetched while pasting; from here on the set shows what reopening the document
  // asks for.
  requests.clear()
  await openConversation()
  await button(/灯会志愿者手册.*Markdown/).click()
  await text().getByRole('button', { name: held }).waitFor()
  await button('版本历史').click()
  await desk.getByRole('region', { name: '所选版本的内容' }).getByRole('button', { name: held }).waitFor()
  await button('返回文档').click()

  const events = [{ event: 'message', content: `${foreign}/answer.png` }, { event: 'message_end' }]
  const lastFrames = events.map((event) => JSON.stringify({ ...event, messageId: 'm' }))
  const path = 'vedrix/article/v1/chat/completions'
  // The stream is cut before its first frame and ends with these two instead, so the model's whole
  // answer is the address of a foreign picture.
  await application.control.fail({ path, times: 1, cutAfterFrames: 0, endCleanly: true, lastFrames })
  await editor().getByRole('textbox', { name: '输入消息...' }).fill('你好')
  await desk.keyboard.press('Enter')
  await editor().getByRole('figure').getByRole('button', { name: held }).waitFor()

  await text().getByRole('button', { name: held }).waitFor()
  // By now the held pictures in the document, in its old version and in the answer have all been
  // waited for. A fetch by one of them would stand beside '/mine.png'; pressing the button then
  // adds just '/written.png'.
  await expect.poll(() => [...requests]).toEqual(['/mine.png'])
  await text().getByRole('button', { name: held }).click()
  await expect.poll(() => [...requests]).toEqual(['/mine.png', '/written.png'])
})

test('one click on a link in the document opens one tab', async () => {
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await titleBar.evaluate(() => window.pageChannel!.invoke('preferences:set', 'linkOpenMode', 'internal'))
  await text().getByText('出处').click()
  await application.page(`${foreign}/page`)
  // The list is read after the page has come, so that a second tab opened by the same click would
  // be counted.
  const tabs = await titleBar.evaluate(() => window.browserAPI!.getTabs())
  const opened = tabs.filter(({ url }) => url.startsWith(foreign))
  expect(opened).toHaveLength(1)
  await titleBar.evaluate((id) => window.browserAPI!.closeTab(id), opened[0]!.id)
})

test('a file of this computer is not read because the service names it', async () => {
  // A `file:` address next to this test, under a name that looks like an ordinary upload.
  const records = [{ fileId: 1, fileName: '单词.txt', fileUrl: new URL('README.md', import.meta.url).href }]
  await application.control.fail({ path: SPACE_FILES, code: 0, data: { records, total: 1 } })
  await desk.reload()
  await button('Ondrel空间').click()
  await desk.getByRole('listitem').filter({ hasText: '单词.txt' }).getByRole('button').first().click()
  await desk.getByText('找不到这个文件').waitFor()
})
