/*
 * Drives speech input, reading aloud and the choice of a voice in a borrowed application, through
 * the pages a person would use. The tests share one application and one desk page and run in
 * order: the first answer read aloud comes from the question that the test before it sent. The
 * names of the buttons serve as the state to wait for: 结束录音 stands there while a recording runs
 * and 语音输入 when none does. The last test restarts the application and puts the new handles into
 * both shared variables.
 */
import type { Page, WebSocketRoute } from 'playwright'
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

/**
 * The default page is looked up at each call, so a desk assigned after a restart is used. The name
 * must match exactly, as 朗读 is also part of 停止朗读.
 */
const button = (name: string, page = desk) => page.getByRole('button', { name, exact: true })
const input = () => desk.getByRole('textbox', { name: '提问题，找答案' })

async function openVoices(): Promise<Page> {
  await button('设置').click()
  const settings = await application.page(/settings/)
  await button('选择声音', settings).click()
  return settings
}

test('a spoken question stands behind what was typed, also when the connection is lost', async () => {
  await input().fill('你好，')
  await button('语音输入').click()
  await button('结束录音').waitFor()
  // meanwhile the user may go elsewhere
  await button('设置').focus()
  // The words join the typed text while the focus is on another button: 你好， and 今天天气怎么样 make one
  // value. The next check makes sure that writing them has not pulled the focus back into the box.
  await expect.poll(() => input().inputValue()).toBe('你好，今天天气怎么样')
  expect(await button('设置').evaluate((element) => element === document.activeElement)).toBe(true)
  await button('结束录音').click()
  await button('语音输入').waitFor()

  await application.control.fail({ path: 'speech/recognition', drop: true, times: 1 })
  await button('语音输入').click()
  await desk.getByText('语音识别中断了，请检查网络后重试').waitFor()
  await expect.poll(() => input().inputValue()).toBe('你好，今天天气怎么样')
})

test('what is corrected while the microphone opens and words come stands where it was typed', async () => {
  await input().fill('你好，')
  await desk.evaluate(() => {
    const { mediaDevices } = navigator
    const capture = mediaDevices.getUserMedia.bind(mediaDevices)
    // The replacement puts the real function back before it waits, so one opening is half a second
    // late and the next is not. The bound copy is needed because getUserMedia refuses to run
    // detached from its mediaDevices.
    mediaDevices.getUserMedia = async (constraints) => {
      mediaDevices.getUserMedia = capture
      await new Promise((resolve) => setTimeout(resolve, 500)) // as headsets take
      return capture(constraints)
    }
  })
  await button('语音输入').click()
  await input().press('Home')
  // Twelve keys with 100 ms between them take over a second, longer than the delayed microphone,
  // so typing starts before the recording does. Home has put the caret in front of 你好，; the
  // letters gather there, and the words still go to the end.
  await input().pressSequentially('abcdefghijkl', { delay: 100 })
  await expect.poll(() => input().inputValue()).toBe('abcdefghijkl你好，今天天气怎么样')
  await button('结束录音').click()
  await button('语音输入').waitFor()
  expect(await input().evaluate((element) => element === document.activeElement)).toBe(true)
})

test('a word that is typed or composed while words come stays whole', async () => {
  await input().fill('')
  await button('语音输入').click()
  await input().pressSequentially('abcdefghijkl', { delay: 100 })
  // The first words may come before or after the typing, so 今天abcdefghijkl天气怎么样 and
  // abcdefghijkl今天天气怎么样 both pass. Words in the middle of the letters don't.
  await expect.poll(() => input().inputValue()).toMatch(/^(今天)?abcdefghijkl(今天)?天气怎么样$/)
  await button('结束录音').click()
  await button('语音输入').waitFor()

  await input().fill('你好，')
  const keyboard = await desk.context().newCDPSession(desk)
  // Listens before the button is pressed, or the socket could open unnoticed. The first frame has
  // to arrive between the two steps of the composition, so that words come while min is still
  // unfinished.
  const heard = desk.waitForEvent('websocket').then((socket) => socket.waitForEvent('framereceived'))
  await button('语音输入').click()
  await button('结束录音').waitFor()
  await keyboard.send('Input.imeSetComposition', { text: 'min', selectionStart: 3, selectionEnd: 3 })
  await heard
  await keyboard.send('Input.imeSetComposition', { text: 'ming', selectionStart: 4, selectionEnd: 4 })
  await keyboard.send('Input.insertText', { text: '明天？' })
  await expect.poll(() => input().inputValue()).toBe('你好，明天？今天天气怎么样')
  await button('结束录音').click()
  await button('语音输入').waitFor()
})

test('a recording says so when nobody answers, and keeps its words when the end brings none', async () => {
  const services = [
    () => {},
    (socket: WebSocketRoute) => {
      socket.send('{"text":"今天"}')
      socket.onMessage((message) => typeof message === 'string' && socket.send('{"final":true}'))
    },
  ]
  // Connections are served in turn: the first gets no answer, the second gets 今天 and an end
  // without text, and later ones, also those of the tests below, reach the server they asked for.
  // The end is sent for a text message, not for binary ones.
  await desk.routeWebSocket(/recognition/, (socket) => {
    const serve = services.shift()
    if (serve) serve(socket)
    else socket.connectToServer()
  })
  await input().fill('')
  await button('语音输入').click()
  await button('结束录音').click()
  await desk.getByText('语音识别中断了，请检查网络后重试').waitFor()
  await button('语音输入').click()
  await expect.poll(() => input().inputValue()).toBe('今天')
  await button('结束录音').click()
  await button('语音输入').waitFor()
  expect(await input().inputValue()).toBe('今天')
})

test('a microphone that is pulled out ends the recording, and says so', async () => {
  await desk.evaluate(() => {
    const { mediaDevices } = navigator
    const capture = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = async (constraints) => {
      mediaDevices.getUserMedia = capture
      const stream = await capture(constraints)
      const [track] = stream.getTracks()
      // Stopping a track from a script fires no ended event, so a pulled plug is imitated by
      // dispatching one.
      setTimeout(() => track!.dispatchEvent(new Event('ended')), 500)
      return stream
    }
  })
  await button('语音输入').click()
  await desk.getByText('麦克风暂时不能使用，请检查后重试').waitFor()
  await button('语音输入').waitFor()
})

test('sending ends the recording, and nothing is written afterwards', async () => {
  await button('语音输入').click()
  await button('结束录音').waitFor()
  await input().press('Enter')
  await button('语音输入').waitFor()
  await button('发送').waitFor()
  await expect.poll(() => input().inputValue()).toBe('')
})

test('one press reads an answer, the next ends it, and so does another window that speaks', async () => {
  await button('朗读').last().click()
  await button('停止朗读').click()
  await button('朗读').last().click()
  await button('停止朗读').waitFor()

  const settings = await openVoices()
  await button('试听远航', settings).click()
  await button('停止试听远航', settings).waitFor()
  await button('停止朗读').waitFor({ state: 'detached' })

  // recordings take turns with other windows, too
  await sendQuestion(input(), '念一首诗')
  await button('播放').click()
  await button('试听远航', settings).waitFor()
  await button('停止播放').waitFor()
  await button('试听远航', settings).click()
  await button('停止播放').waitFor({ state: 'detached' })
})

test('leaving the conversation silences it, and so does a recording', async () => {
  const voices: boolean[] = []
  desk.on('websocket', (socket) => {
    if (!socket.url().includes('synthesis')) return
    const index = voices.push(true) - 1
    socket.on('close', () => (voices[index] = false))
  })
  const history = desk.getByRole('region', { name: '任务历史' })
  const leaves = [
    () => history.getByRole('button', { name: '黄山两日游' }).click(),
    () => button('语音输入').click(),
    () => desk.getByRole('radio', { name: '工作' }).click(),
  ]
  for (const [index, leave] of leaves.entries()) {
    await button('朗读').last().click()
    await button('停止朗读').waitFor()
    // Earlier sockets must be closed and the newest open: in the third round the list is [false,
    // false, true]. A reading that opened two sockets would also fail here.
    expect(voices).toEqual(leaves.slice(0, index + 1).map((_, place) => place === index))
    await leave()
    await expect.poll(() => voices.at(-1)).toBe(false)
  }
  // The last way out led to 工作, while a later test needs the question box of 对话.
  await desk.getByRole('radio', { name: '对话' }).click()
})

test('the launcher reads with the voice chosen elsewhere, and not when it is hidden', async () => {
  const settings = await openVoices()
  await settings.getByRole('radio', { name: '四川话' }).check()
  const launcher = await application.page('quickclient')
  const voices: { address: string; isOpen: boolean }[] = []
  launcher.on('websocket', (socket) => {
    const voice = { address: socket.url(), isOpen: true }
    voices.push(voice)
    socket.on('close', () => (voice.isOpen = false))
  })
  await expect.poll(() => application.evaluate(({ standIn }) => standIn.pressShortcut('Alt+V'))).toBe(true)
  await launcher.getByRole('textbox').fill('讲一个故事?speed=5')
  await launcher.keyboard.press('Enter')

  // Each way to silence gets a reading and thus a socket of its own, found under the same index.
  const silences = [() => button('重新回答', launcher).click(), () => launcher.keyboard.press('Escape')]
  for (const [index, silence] of silences.entries()) {
    await button('朗读', launcher).click()
    await expect.poll(() => voices[index]?.address).toContain('zh-sichuan-xiaochuan')
    await silence()
    await expect.poll(() => voices[index]!.isOpen).toBe(false)
  }
})

test('the choice holds at once in other windows, and after a restart', async () => {
  const settings = await openVoices()
  await settings.getByRole('radio', { name: '远航' }).check()
  await settings.getByRole('switch', { name: '边生成边朗读' }).click()
  await input().fill('讲一个故事?speed=0.5')
  await input().press('Enter')
  await button('停止朗读').waitFor()
  expect(await button('停止生成').isVisible()).toBe(true)

  // another question silences the answer before
  await button('发送').waitFor()
  // With the switch off the new answer isn't read, so 停止朗读 goes away for good once the old one
  // falls silent.
  await settings.getByRole('switch', { name: '边生成边朗读' }).click()
  await input().fill('再讲一个故事')
  await input().press('Enter')
  await button('停止朗读').waitFor({ state: 'detached' })

  application = await application.restart()
  desk = await application.page(/#\/?desk/)
  const again = await openVoices()
  await expect.poll(() => again.getByRole('radio', { name: '远航' }).isChecked()).toBe(true)
})
