/*
 * Brings files into the desk's composer in several ways (chosen from the menu, cut out of a
 * picture, sent by the host, dropped) and follows them until a question takes them along or they
 * are removed. The tests share one application and run in order: files, drafts and conversations
 * that one leaves are what the next begins with. How many files wait is read from the number of
 * their remove buttons. Positions in the task history pick the conversation, so a test that adds
 * one shifts those after it.
 */
import type { FileChooser, Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { borrowApplication, type Application } from './application'
import { sendQuestion } from './sendQuestion'

let application: Application
let desk: Page

beforeAll(async () => {
  application = await borrowApplication()
  desk = await application.page(/#\/?desk/)
  await desk.getByRole('radio', { name: '对话' }).click()
})
afterAll(() => application.close())

const button = (name: string | RegExp) => desk.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })
const lastAnswer = () => desk.getByRole('group', { name: '回答' }).last()

/**
 * Fetches a sample from the local service in the shape that Playwright's `setFiles` takes. The
 * name is encoded because it may hold characters that an address can't.
 */
async function sample(name: string) {
  const response = await fetch(`${application.service}/files/${encodeURIComponent(name)}`)
  const mimeType = response.headers.get('content-type') ?? ''
  return { name, mimeType, buffer: Buffer.from(await response.arrayBuffer()) }
}

/**
 * Opens the menu first, since the entry is pressed inside it. The samples load side by side, but
 * `Promise.all` keeps their order.
 */
async function add(entry: string, ...names: string[]): Promise<void> {
  await button('更多操作').click()
  const chooser = await pressForFiles(entry)
  await chooser.setFiles(await Promise.all(names.map(sample)))
}

/** By key: what still opens may move between the pointer's press and release on a busy machine. */
async function pressForFiles(entry: string): Promise<FileChooser> {
  // The listener is set up before the key is pressed; the other way round the chooser could open
  // unnoticed and the wait would run out.
  const [chooser] = await Promise.all([desk.waitForEvent('filechooser'), button(entry).press('Enter')])
  return chooser
}

/**
 * Without a question it sends what the composer already holds. Where no file waits, the wait for
 * the remove buttons ends at once.
 */
async function ask(question = ''): Promise<void> {
  if (question) await input().fill(question)
  await input().press('Enter')
  // the question has taken its files along
  await button(/^移除/).first().waitFor({ state: 'detached' })
  await button('发送').waitFor()
}

test('a question takes its file along', async () => {
  await input().fill('有什么要注意的？')
  await add('添加文件', '租房合同.pdf')
  await button('预览 租房合同.pdf').waitFor()
  // the file has created the conversation
  await expect.poll(() => input().inputValue()).toBe('有什么要注意的？')
  await ask()
  await lastAnswer().getByText('租房合同.pdf').waitFor()
  await expect.poll(() => button(/^移除/).count()).toBe(0)
})

test('pictures go without words, too', async () => {
  await add('添加图片', '练习题.png', '小图.png', '夜市.jpeg')
  // One of the three pictures is refused for its size; the others must still go.
  await desk.getByText('图片分辨率超出限制（长和宽都不能小于50）').waitFor()
  await button('预览 夜市.jpeg').waitFor()
  await ask()
  await lastAnswer().getByText('夜市.jpeg').waitFor()
})

test('one problem is cut out of an exercise sheet', async () => {
  // a conversation that was begun with this capability goes on with it
  await application.control.fail({
    path: 'zidezeze/u/quick-prompt/query',
    code: 0,
    data: { buttonsName: 'answer_question' },
    times: 1,
  })
  await desk.getByRole('region', { name: '任务历史' }).getByRole('button').nth(1).click()
  await add('上传题目图片', '练习题.png')
  // The cut is made by keys alone: the second problem is picked, its frame changed by one step,
  // and Enter hands it to the composer as a new picture.
  await desk.getByRole('button', { name: '第 2 题' }).press('Enter')
  await desk.keyboard.press('Shift+ArrowRight')
  await desk.keyboard.press('Enter')
  await button('预览 题目.png').waitFor()
  await ask('怎么做？')
  await lastAnswer().getByText('题目.png').waitFor()
})

test('what another window sends waits for the end of an answer', async () => {
  await sendQuestion(input(), '讲一个故事?speed=0.2')
  const { name, buffer } = await sample('单词.txt')
  await application.evaluate(
    ({ webContents }, { fileName, text }) => {
      // The bytes are built inside the host, because the file reaches this function as text. Every
      // page gets the message, so the test needn't find out which one is the desk.
      const file = { type: 'MultiDocument', buffer: new TextEncoder().encode(text), fileName, fileType: 'text/plain' }
      for (const contents of webContents.getAllWebContents()) contents.send('desk:upload-files', [file])
    },
    { fileName: name, text: String(buffer) },
  )
  await desk.getByText('当前回答结束后会自动添加到对话').waitFor()
  // Stopping counts as the end of the answer, too: the file that was held back now joins the
  // composer. It stays there, and the next test counts on it.
  await button('停止生成').click()
  await button('预览 单词.txt').waitFor()
  await expect.poll(() => desk.getByRole('group', { name: '提问' }).count()).toBe(0)
})

test('dropped files join those that wait for their question; what nobody can read is named', async () => {
  const { buffer, name, mimeType } = await sample('补充协议.docx')
  // A `DataTransfer` exists only in the page, so the test keeps a handle to it and passes that to
  // the events. The bytes travel as a plain list of numbers.
  const data = await desk.evaluateHandle(
    ({ bytes, name, type }) => {
      const transfer = new DataTransfer()
      transfer.items.add(new File([new Uint8Array(bytes)], name, { type }))
      transfer.items.add(new File(['x'], 'a.zip', { type: 'application/zip' }))
      return transfer
    },
    { bytes: [...buffer], name, type: mimeType },
  )
  await desk.dispatchEvent('main', 'dragenter', { dataTransfer: data })
  await desk.getByText('将文件拖拽到此处上传').waitFor()
  await desk.getByText('将文件拖拽到此处上传').dispatchEvent('drop', { dataTransfer: data })
  await button('预览 补充协议.docx').waitFor()
  await desk.getByText('不支持 "a.zip" 类型上传').waitFor()
  // The two are the text file left by the test before and the document dropped here; the archive
  // was refused and doesn't count.
  await expect.poll(() => button(/^移除/).count()).toBe(2)
})

test('a file that is dropped on the composer joins the question of the open conversation', async () => {
  const history = desk.getByRole('region', { name: '任务历史' }).getByRole('button')
  await history.nth(1).click()
  await desk.getByRole('group', { name: '提问' }).first().waitFor()
  await input().fill('写到一半')
  const data = await desk.evaluateHandle(() => {
    const transfer = new DataTransfer()
    transfer.items.add(new File(['周一开会'], '安排.txt', { type: 'text/plain' }))
    return transfer
  })
  const conversation = await desk.getByRole('group', { name: '提问' }).first().textContent()
  await desk.dispatchEvent('main', 'dragenter', { dataTransfer: data })
  const cover = desk.getByText('将文件拖拽到此处上传')
  await cover.waitFor()
  // the pointer reaches the composer through the cover
  await input().click({ trial: true })
  await input().dispatchEvent('drop', { dataTransfer: data })
  await cover.waitFor({ state: 'detached' })
  await button('移除 安排.txt').click()
  expect(await input().inputValue()).toBe('写到一半')
  // The drop must neither replace the draft nor lead to another conversation.
  expect(await desk.getByRole('group', { name: '提问' }).first().textContent()).toBe(conversation)
  // Drafts stay with their conversation, so this one is cleared before leaving; otherwise it would
  // turn up when a later test comes back.
  await input().fill('')
  await history.first().click()
  await button('预览 补充协议.docx').waitFor()
})

test('files come back with their conversation, and what was typed with them', async () => {
  await input().fill('两份文件有什么不同？')
  const history = desk.getByRole('region', { name: '任务历史' }).getByRole('button')
  await history.nth(1).click()
  await expect.poll(() => button(/^移除/).count()).toBe(0)
  await history.first().click()
  await button('预览 补充协议.docx').waitFor()
  await button('预览 单词.txt').waitFor()
  await expect.poll(() => input().inputValue()).toBe('两份文件有什么不同？')
  // No words are passed, so this sends the draft that has just come back.
  await ask()
  await lastAnswer().getByText('补充协议.docx').waitFor()
  await history.nth(1).click()
  await expect.poll(() => lastAnswer().getByText('补充协议.docx').count()).toBe(0)
  await history.first().click()
  await lastAnswer().getByText('补充协议.docx').waitFor()
  // they belong to their question now
  await expect.poll(() => button(/^移除/).count()).toBe(0)
})

test('the file of a question that never arrived stands with it, and not in the composer, too', async () => {
  const history = desk.getByRole('region', { name: '任务历史' }).getByRole('button')
  await add('添加文件', '租房合同.pdf')
  // The same file may also stand with an earlier question, so the last button of this name is
  // taken.
  await button('预览 租房合同.pdf').last().waitFor()
  await application.control.fail({
    path: 'zidezeze-chat/u/chat_message/chat',
    times: 1,
    code: 20001,
    desc: '今日次数已用完',
  })
  // The service refuses this question once, and its message takes the place of an answer. The file
  // must still leave the composer, or `ask` would not end.
  await ask('这份没送到')
  await lastAnswer().getByText('今日次数已用完').waitFor()
  await history.nth(1).click()
  await expect.poll(() => desk.getByText('这份没送到').count()).toBe(0)
  await history.first().click()
  await desk.getByRole('group', { name: '提问' }).getByText('这份没送到').waitFor()
  await expect.poll(() => button(/^移除/).count()).toBe(0)
})

test('what waits for its question outlives a reload, and goes along when a capability begins a new conversation', async () => {
  const removable = () => button(/^移除/).count()
  const history = desk.getByRole('region', { name: '任务历史' }).getByRole('button')
  await add('添加文件', '单词.txt')
  await button('移除 单词.txt').waitFor()
  await add('添加图片', '夜市.jpeg')
  await button('预览 夜市.jpeg').waitFor()
  await input().fill('画成这样')
  // Only the page starts afresh, while the host runs on. The conversation is then picked from the
  // history, as its files and draft belong to it.
  await desk.reload()
  await history.first().click()
  await button('预览 夜市.jpeg').waitFor()
  await button('移除 单词.txt').waitFor()
  await expect.poll(() => input().inputValue()).toBe('画成这样')

  await button('更多操作').click()
  await button('图像生成').click()
  // The capability puts its own words in front of the draft instead of replacing it.
  await expect.poll(() => input().inputValue()).toBe('帮我生成一张图片：画成这样')
  await expect.poll(removable).toBe(2)
  await button('移除 单词.txt').waitFor()
  // back where it began nothing is left, and here all of it waits, with its capability
  await history.nth(1).click()
  await expect.poll(removable).toBe(0)
  await expect.poll(() => input().inputValue()).toBe('')
  await history.first().click()
  await expect.poll(removable).toBe(2)
  await expect.poll(() => input().inputValue()).toBe('帮我生成一张图片：画成这样')
  await button('更多操作').click()
  await desk.getByRole('button', { name: '图像生成', pressed: true }).waitFor()
  await desk.keyboard.press('Escape')
})

test('feedback takes along what was stored, and marks what was not', async () => {
  await desk.getByRole('button', { name: '个人账户' }).click()
  await desk.getByRole('menuitem', { name: '意见反馈' }).click()
  const words = desk.getByRole('textbox', { name: '反馈内容' })
  // the dialog gives it the focus, which would take the next key from the button
  await words.and(desk.locator(':focus')).fill('很好用')
  // One request for a signature fails. Of the three files chosen, the document is refused by its
  // type and either the picture or the film fails to upload, so a single address goes out with the
  // feedback.
  await application.control.fail({ path: 'zidezeze/oss/sign', status: 500, times: 1 })
  const chooser = await pressForFiles('添加图片或视频')
  await chooser.setFiles(await Promise.all(['夜市.jpeg', '小球.webm', '补充协议.md'].map(sample)))
  await desk.getByText('只能上传图片和视频').waitFor()
  await desk
    .getByRole('dialog')
    .getByText(/上传失败|响应超时/)
    .waitFor()
  await button('提交').click()
  await desk.getByText('您的反馈将使我们不断进步~').waitFor()
  const [sent] = await application.control.requests('zidezeze-laptop/workorder/feedback/commit')
  expect(sent?.fields.urlList).toHaveLength(1)
})

test('a new conversation that its file has created goes again with it', async () => {
  const history = desk.getByRole('region', { name: '任务历史' })
  const created = history.getByRole('button', { name: '新对话' })
  const elsewhere = history.getByRole('button', { name: '搬家清单' })
  // Other tests may have left conversations of this name, so the count is compared with the one
  // before instead of with 0.
  const before = await created.count()
  await desk.getByRole('radio', { name: '对话' }).click()
  await add('添加文件', '单词.txt')
  await button('预览 单词.txt').waitFor()
  // Leaving and coming back shows that the conversation stays as long as its file does. Once the
  // file is removed, leaving it again has to take it out of the history.
  await elsewhere.click()
  await created.first().click()
  await button('移除 单词.txt').click()
  await elsewhere.click()
  await expect.poll(() => created.count()).toBe(before)
})
