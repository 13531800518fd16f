/*
 * Takes the personal space of the desk through its uses: previews, uploads, questions about files,
 * deletion, failure and reading. `application` and `desk` are shared and replaced on the way, as a
 * restart gives a new application and `openSpace` looks the desk up again. The tests depend on
 * their order: 潮水表.txt is uploaded early, asked about, found again after a restart and deleted
 * near the end.
 */
import type { Locator, Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { pressInDialog } from './pressInDialog'
import { sendQuestion } from './sendQuestion'
import { signIn } from './signIn'

const OTHER_ACCOUNT = '13800138009'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  await openSpace()
})
afterAll(() => application.close())

const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })
/**
 * Matches part of the text, so a name must not be contained in that of another listed file.
 */
const row = (name: string) => desk.getByRole('listitem').filter({ hasText: name })
/** The shown file; the others wait behind it. */
const preview = () => desk.getByRole('region', { name: /^文件预览/ }).locator(':scope > :not([inert])')

/** Until its end: the desk refuses to leave an answer that would be lost by that, such as an agent's. */
async function answered(text: string): Promise<void> {
  // The last group is the newest answer; an earlier one could contain the same text.
  await desk.getByRole('group', { name: '回答' }).last().getByText(text).waitFor()
  await desk.getByRole('status').filter({ hasText: '回答已结束' }).waitFor()
}

async function openSpace(): Promise<void> {
  // Assigned anew because signing in or restarting can leave the former handle pointing at a page
  // that is gone.
  desk = await application.page(/#\/?desk/)
  await button('Ondrel空间').click()
}

async function upload(...names: string[]): Promise<void> {
  // The wait has to start before the click, or the chooser could open unnoticed.
  const [chooser] = await Promise.all([desk.waitForEvent('filechooser'), button('上传文件').click()])
  // The type is left empty, so the name alone tells what kind of file it is. All files of one call
  // have the same content.
  await chooser.setFiles(names.map((name) => ({ name, mimeType: '', buffer: Buffer.from('初一，早潮六点') })))
}

test('a file of each kind opens', async () => {
  // Each entry names something that appears only when the content itself is drawn, such as a page,
  // a chart or a cell. A preview that shows just the file's name wouldn't pass.
  const kinds: [string, () => Locator][] = [
    ['租房合同.pdf', () => preview().getByRole('article', { name: '第 1 页' })],
    ['夜市调研.docx', () => preview().getByText('三个周末在街口数出来的，误差不超过一成。')],
    ['各地销售.xlsx', () => preview().getByRole('img', { name: '各季度销售' })],
    ['把会议开短.pptx', () => preview().getByText('从一小时到二十分钟')],
    ['补充协议.md', () => preview().getByRole('heading', { name: '补充协议' })],
    ['单词.txt', () => preview().getByText('harbour 港湾')],
    ['交通费.csv', () => preview().getByRole('cell', { name: '东湖' })],
    ['倒数.html', () => preview().frameLocator('iframe').getByText('9')],
    ['夜市.jpeg', () => preview().getByRole('img').first()],
  ]
  for (const [name, content] of kinds) {
    await row(name).getByRole('button').first().click()
    await content().waitFor()
  }
  // The switch for reading in full sits in the title bar, which is a page apart from the desk. The
  // list of files has to go and come back with it.
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await titleBar.getByRole('button', { name: '全屏阅读' }).click()
  await row('租房合同.pdf').waitFor({ state: 'hidden' })
  await titleBar.getByRole('button', { name: '退出全屏阅读' }).click()
  await row('租房合同.pdf').waitFor()
})

test('what was uploaded is found by its name, and a question takes it along', async () => {
  // The two differ in name only, and just the second is expected to fail. It must stay in the list
  // with its reason instead of vanishing.
  await upload('潮水表.txt', '失败的记录.txt')
  await row('失败的记录.txt').getByText('文件内容无法识别').waitFor()
  await desk.getByRole('searchbox', { name: '搜索文件' }).fill('潮水')
  // Waits for the filtered list before ticking, so that the box isn't replaced under the pointer.
  await row('租房合同.pdf').waitFor({ state: 'detached' })
  await desk.getByRole('checkbox', { name: '选择潮水表.txt' }).check()
  await button('提问').click()
  await button('预览 潮水表.txt').waitFor()
  const input = desk.getByRole('textbox', { name: '提问题，找答案' })
  await input.fill('早潮几点？')
  await input.press('Enter')
  await answered('潮水表.txt')
})

test('a table that is ticked in a tab of its own goes to the agent for tables', async () => {
  // `void` drops the promise, so the call returns at once and the new tab is awaited by its
  // address.
  await desk.evaluate(() => void window.tabAPI!.createTabHash('bookmarks'))
  const tab = await application.page('#/bookmarks')
  await tab.getByRole('checkbox', { name: '选择各地销售.xlsx' }).check()
  await tab.getByRole('button', { name: '分析表格' }).click()
  await button('预览 各地销售.xlsx').waitFor()
  await sendQuestion(desk.getByRole('textbox', { name: '提问题，找答案' }), '哪里卖得最好？')
  await answered('哪里卖得最好？')
  const bound = await application.control.requests('zidezeze-longcontext/chat/enhance/batchBindFile')
  // The outer list holds the values of the field and the inner one is the value itself: one
  // binding with one file.
  expect(bound.at(-1)?.fields.fileIds).toEqual([['sample-各地销售.xlsx']])
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await titleBar.evaluate(async () => {
    const tabs = await window.browserAPI!.getTabs()
    await window.browserAPI!.closeTab(tabs.at(-1)!.id)
  })
  // Returns to the earlier conversation with its file, which the test about files beside a
  // conversation builds on.
  await button('早潮几点？').first().click()
  await button('预览 潮水表.txt').waitFor()
})

test('uploads that begin while the space is left say where they go', async () => {
  await openSpace()
  const [chooser] = await Promise.all([desk.waitForEvent('filechooser'), button('上传文件').click()])
  // The space is left while the chooser is still open. The files arrive afterwards and must be
  // stored all the same, with a notice that leads to them.
  await desk.getByRole('radio', { name: '对话' }).click()
  await chooser.setFiles([{ name: '帆.txt', mimeType: '', buffer: Buffer.from('白帆') }])
  // by key: the notice may still move on a busy machine
  await button('点击查看').press('Enter')
  await row('帆.txt').waitFor()
  // Leaves the desk in the conversation, where the next test expects its file.
  await desk.getByRole('radio', { name: '对话' }).click()
})

test('files beside a conversation wait there while the space is looked at', async () => {
  await button('预览 潮水表.txt').click()
  await preview().getByText('初一，早潮六点').waitFor()
  await openSpace()
  // The file must be gone from the page here, not merely covered, and come back with the
  // conversation.
  await preview().getByText('初一，早潮六点').waitFor({ state: 'detached' })
  await desk.getByRole('radio', { name: '对话' }).click()
  await preview().getByText('初一，早潮六点').waitFor()
})

test('another window sends files into the space', async () => {
  await application.evaluate(({ webContents }) => {
    const buffer = new TextEncoder().encode('海')
    const file = { type: 'PersonalSpace', buffer, fileName: '海图.txt', fileType: 'text/plain' }
    // Sent to every page, because the sender doesn't pick out the desk; the file must turn up in
    // the space through whichever page handles the message.
    for (const contents of webContents.getAllWebContents()) contents.send('desk:upload-files', [file])
  })
  // stored; beside an open file its row has no room for the time
  await row('海图.txt').getByRole('time', { includeHidden: true }).waitFor({ state: 'attached' })
})

test('files are there after a restart, until they are deleted; another account has its own', async () => {
  // The variable must take the new application, since the other helpers and the closing at the end
  // go through it.
  application = await application.restart()
  await openSpace()
  await row('潮水表.txt').waitFor()

  await signIn(application, OTHER_ACCOUNT)
  await openSpace()
  // Waits for a file that this account does have. Without it an empty list that is still loading
  // would pass the check for the absent one.
  await row('租房合同.pdf').waitFor()
  await expect.poll(() => row('潮水表.txt').count()).toBe(0)

  await signIn(application)
  await openSpace()
  // The pointer is put on the row before its delete button is used.
  await row('潮水表.txt').hover()
  await button('删除潮水表.txt').click()
  // The dialog must open with the focus on cancelling, so that a hasty Enter deletes nothing. The
  // pattern allows for a space between the two characters of the label.
  await desk
    .getByRole('dialog')
    .getByRole('button', { name: /取\s*消/ })
    .and(desk.locator(':focus'))
    .waitFor()
  await pressInDialog(desk, /删\s*除/)
  await row('潮水表.txt').waitFor({ state: 'detached' })
})

test('a service that fails says so, and can be asked again', async () => {
  // Fails exactly one request, so the first listing shows the error and the retry gets a real
  // answer.
  await application.control.fail({
    path: 'zidezeze-longcontext/u/personal_space/historyFilesV2',
    status: 500,
    times: 1,
  })
  await desk.getByRole('navigation', { name: '空间分类' }).getByRole('button', { name: '图片' }).click()
  await button('重试').click()
  await row('夜市.jpeg').waitFor()
  // The contract is no picture, so its absence shows that the retry kept the chosen category.
  await expect.poll(() => row('租房合同.pdf').count()).toBe(0)
})

test('documents that are picked for reading open together in a tab of their own', async () => {
  await desk.evaluate(() => void (window.location.hash = '#/desk/read'))
  const [chooser] = await Promise.all([desk.waitForEvent('filechooser'), button('上传文档').click()])
  await chooser.setFiles(
    ['潮汐.pdf', '海岸.pdf'].map((name) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') })),
  )
  // Each file has only 8 bytes and is shown as 1KB. Two such sizes mean that both have been taken
  // in before reading starts.
  await expect.poll(() => desk.getByText('1KB', { exact: true }).count()).toBe(2)
  await button('开始阅读').click()
  const reader = await application.page('/deskPdf-reader/')
  await reader.getByRole('link', { name: '潮汐.pdf' }).waitFor()
  await reader.getByRole('link', { name: '海岸.pdf' }).waitFor()
})
