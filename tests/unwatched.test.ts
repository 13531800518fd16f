/** The application as people start it, with no tool attached to its pages: README.md tells what such a tool hides. */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { type Browser, chromium, type Page, type Route } from 'playwright'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { findChromium } from '../desktop/chromium/findChromium'
import '../shared/bridgeObjects'
import { type Application, launchApplication, waitFor } from './application'
import { ACCOUNT } from './signIn'

let application: Application
/** The person's own. */
let browser: Browser
/** Shows the application in it. */
let viewer: Page
/** Stands for whatever else the person copies from and pastes into. */
let otherProgram: Page
let site: Server
let siteAddress: string
/** What lives, as "PLACE KIND". */
const living = new Set<string>()

/** A worker tells its server of itself, a worklet through its page: it has no way of its own. */
const SITE: Record<string, string> = {
  '/worker': `
    fetch('/lives/' + name)
    if (name.endsWith('dedicated')) new Worker('/worker', { name: name.replace('dedicated', 'nested') })`,
  '/service': '',
  '/audio': `registerProcessor('sound', class extends AudioWorkletProcessor {
    constructor() {
      super()
      this.port.postMessage('')
    }
    process() {}
  })`,
  '/paint': `registerPaint('lines', class { paint() {} })`,
  '/page': `<script type="module">
    const place = location.hash.slice(1)
    const tell = (kind) => fetch('/lives/' + place + ' ' + kind)
    new Worker('/worker', { name: place + ' dedicated' })
    new Worker('/worker', { name: place + ' module', type: 'module' })
    new SharedWorker('/worker', { name: place + ' shared' })
    navigator.serviceWorker.register('/service').then(() => tell('service'))
    CSS.paintWorklet.addModule('/paint').then(() => tell('paint'))
    const sound = new OfflineAudioContext(1, 1, 44100)
    await sound.audioWorklet.addModule('/audio')
    new AudioWorkletNode(sound, 'sound').port.onmessage = () => tell('audio')
  </script>`,
  '/copies': `<p>Not to be copied</p><button id="claim">Claim</button><button id="copy">Copy</button><script>
    claim.onclick = () => {
      document.dispatchEvent(new ClipboardEvent('copy'))
      document.execCommand('copy')
      getSelection().selectAllChildren(document.querySelector('p'))
      addEventListener('copy', (event) => event.preventDefault(), { once: true })
      document.execCommand('copy')
    }
    copy.onclick = () => navigator.clipboard.writeText('order 1024')
  </script>`,
  '/prices': `<button onclick="save('prices.txt')" ondblclick="save('terms.txt')">Save</button><script>
    const save = (download) => Object.assign(document.createElement('a'), { href: 'data:,words', download }).click()
  </script>`,
  '/order': `<input type="date" value="2026-05-05" onchange="alert('Changed')"><input type="color"><button onclick="
    document.querySelector('[type=date]').showPicker()">Day</button>`,
}
const PICTURE =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
/**
 * What /page reports for one place. The nested worker is started by the dedicated one, which
 * passes its name on with one word replaced.
 */
const KINDS = ['dedicated', 'nested', 'module', 'shared', 'service', 'paint', 'audio']

beforeAll(async () => {
  site = createServer(({ url = '' }, response) => {
    const [, name] = url.split('/lives/')
    // A request for /lives/tab%20audio adds 'tab audio'. Other addresses have no second part and
    // add nothing; an answer goes out in either case.
    if (name) living.add(decodeURIComponent(name))
    // Texts that begin with a tag are pages. The rest must be called JavaScript, or the browser
    // refuses them as modules, workers and worklets.
    response.setHeader('content-type', SITE[url]?.startsWith('<') ? 'text/html' : 'text/javascript')
    response.end(SITE[url])
  })
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  siteAddress = `http://127.0.0.1:${(site.address() as AddressInfo).port}`
  application = await launchApplication({ attach: false, environment: { DESKTOP_VIEWER: 'on' } })
  await application.control.setSpeed(100)
  browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
  const permissions = ['clipboard-read', 'clipboard-write']
  const context = await browser.newContext({ permissions, viewport: { width: 1280, height: 800 } })
  viewer = await context.newPage()
  await viewer.goto(await waitFor(() => /shown at (\S+)/.exec(application.output())?.[1], application.output))
  // Sharing the context means sharing the granted permissions, and what this page copies the
  // viewer can paste.
  otherProgram = await context.newPage()
  await otherProgram.setContent('<body contenteditable>')
  await signIn()
})
afterAll(async () => {
  await browser?.close()
  await application?.close()
  site.close().closeAllConnections()
})

/** Runs a function in the page whose address holds this text, as if somebody had pressed there. */
const inPage = <Result, Value = undefined>(
  address: string,
  run: (value: Value) => Result | Promise<Result>,
  value?: Value,
) =>
  application.evaluate(
    ({ webContents }, { address, code }) => {
      // The function travels as source, so it sees nothing but its value, which goes through JSON.
      // A page that isn't there yet gives undefined, which polling callers take as not ready.
      const page = webContents.getAllWebContents().find((one) => one.getURL().includes(address))
      // The application gets the event of a press, and the true below marks the script as run by a
      // user, which browsers ask for before they open windows or touch the clipboard.
      page?.emit('before-mouse-event', {}, { type: 'mouseDown' })
      return page?.executeJavaScript(code, true) as Promise<Result> | undefined
    },
    { address, code: `(${String(run)})(${JSON.stringify(value)})` },
  )

/** Before the tests `expect.poll` can't be used. */
const awaitLoad = (address: string) =>
  vi.waitFor(async () => expect(await inPage(address, () => document.readyState)).toBe('complete'), 30_000)

async function signIn(): Promise<void> {
  await awaitLoad('desk')
  const session = await application.control.signIn(ACCOUNT)
  await inPage(
    'desk',
    (identity) => {
      // The mark dies with the page. Until it is gone readText gives an empty text, so the old
      // page can't pass for the one loaded after the sign-in.
      Object.assign(window, { isBefore: true })
      window.pageChannel!.send('session:signed-in', identity)
      window.pageChannel!.send('client:credentials-refreshed')
      window.pageChannel!.send('session:reload-pages')
    },
    session,
  )
  const readText = () => inPage('desk', () => ('isBefore' in window ? '' : document.body.textContent))
  await vi.waitFor(async () => expect(await readText()).toContain('黄山两日游'), 60_000)
}

/** Presses the last button with this name, once it is there. */
const press = (name: string) =>
  expect
    .poll(
      () =>
        inPage(
          'desk',
          (name) => {
            // A disabled button isn't found, so the poll goes on until it is enabled. The click
            // happens in the round that finds it, which is also the last.
            const buttons = [...document.querySelectorAll<HTMLElement>('button:enabled')]
            const named = buttons.filter(({ ariaLabel, textContent }) => (ariaLabel ?? textContent) === name)
            named.at(-1)?.click()
            return named.length > 0
          },
          name,
        ),
      { message: name },
    )
    .toBe(true)

const write = (selector: string, text: string) =>
  expect
    .poll(() =>
      inPage(
        'desk',
        ({ selector, text }) => {
          // insertText goes through the browser's editing, as typing does, and so suits both a
          // text field and an editable element. It returns false if nothing was inserted, and the
          // poll tries again.
          const field = document.querySelector<HTMLElement>(selector)
          field?.focus()
          return field !== null && document.execCommand('insertText', false, text)
        },
        { selector, text },
      ),
    )
    .toBe(true)

const expectWords = (words: string, selector = 'main') =>
  expect
    .poll(() => inPage('desk', (selector) => document.querySelector(selector)?.textContent ?? '', selector))
    .toContain(words)

async function copyElsewhere(html: string): Promise<void> {
  const text = otherProgram.locator('body')
  await text.evaluate((body, html) => void (body.innerHTML = html), html)
  await text.press('Control+a')
  await text.press('Control+c')
}

/** Presses the last of these elements where the viewer shows it. */
async function pressShown(
  selector: string,
  button: 'left' | 'right' = 'left',
  address = 'desk',
  clickCount = 1,
): Promise<void> {
  // Runs in the page and aims 9 pixels into the element from its top left corner. Without an
  // element it gives 9, 9, the value that isStill takes as nothing found.
  const find = (selector: string) => {
    const element = [...document.querySelectorAll(selector)].at(-1)
    element?.scrollIntoView({ block: 'nearest' })
    const { x = 0, y = 0 } = element?.getBoundingClientRect() ?? {}
    return { x: x + 9, y: y + 9 }
  }
  let position = { x: 9, y: 9 }
  // Asks for the same place twice in a row, 100 ms apart. An element at 40, 100 gives 49, 109: the
  // first round compares it with the initial 9, 9 and fails, the second finds it unmoved. The
  // element has to lie right of the page's left edge, as x must exceed 9.
  const isStill = async (): Promise<boolean> => {
    const { x, y } = position
    position = (await inPage(address, find, selector)) ?? position
    return x > 9 && x === position.x && y === position.y
  }
  // what comes with an answer moves its buttons
  await expect.poll(isStill, { message: selector, interval: 100 }).toBe(true)
  // The viewer marks what it shows of a page with that page's id, and the press is measured from
  // the corner of this element.
  const id = await application.evaluate(
    ({ webContents }, address) => webContents.getAllWebContents().find((page) => page.getURL().includes(address))!.id,
    address,
  )
  await viewer.locator(`[data-page="${id}"]`).click({ position, button, clickCount })
}

const closeLastTab = () =>
  inPage('index.html', async () => {
    const tabs = await window.browserAPI!.getTabs()
    await window.browserAPI!.closeTab(tabs.at(-1)!.id)
  })

const QUESTION = '[aria-label="提问题，找答案"]'
const expectQuestion = (text: string) =>
  expect
    .poll(() => inPage('desk', (field) => document.querySelector<HTMLTextAreaElement>(field)?.value, QUESTION))
    .toBe(text)

test('what is copied and pasted by hand keeps its form', async () => {
  const ARTICLE = '[aria-label=正文][contenteditable=true]'

  /** Pastes until the copy has arrived, as nobody can see that. */
  const expectElsewhere = (...parts: string[]) =>
    expect
      .poll(async () => {
        // Selecting first lets each try replace the one before, so old pieces can't be counted.
        await otherProgram.locator('body').press('Control+a')
        await otherProgram.locator('body').press('Control+v')
        return Promise.all(parts.map((part) => otherProgram.locator(part).count()))
      })
      .not.toContain(0)

  await press('对话')
  await write(QUESTION, '排版')
  await press('发送')
  await pressShown('[aria-label=复制回答]')
  await expectElsewhere('table', 'strong')

  await viewer.evaluate(async (address) => {
    const picture = await (await fetch(address)).blob()
    // Offered as text, table and picture at once, the question box takes the text; the tab between
    // the cells stays.
    const cells = { 'text/plain': '成人\t120', 'text/html': '<table><tr><td>成人<td>120</table>', 'image/png': picture }
    await navigator.clipboard.write([new ClipboardItem(cells)])
  }, PICTURE)
  await pressShown(QUESTION)
  await viewer.keyboard.press('Control+v')
  await expectQuestion('成人\t120')

  // Pressed near its corner, the box gets the caret at the start, so the pasted 价目： stands before
  // what was there.
  await copyElsewhere('价目：')
  await pressShown(QUESTION, 'right')
  await viewer.getByRole('menuitem', { name: '粘贴' }).click()
  await expectQuestion('价目：成人\t120')

  // Each element is listed as its name and text: an empty cell is just td, a picture img.
  // Paragraphs within cells are left out, so the p is the last line, where the typing goes.
  const expectArticle = (lastLine: string) =>
    expect
      .poll(() =>
        inPage(
          'desk',
          (article) =>
            Array.from(
              document.querySelectorAll(`${article} :is(h2, td, img, p:last-child:not(td *))`),
              ({ localName, textContent }) => localName + textContent,
            ),
          ARTICLE,
        ),
      )
      .toEqual(['h2价目', 'td成人', 'td', 'td120', 'img', `p${lastLine}`])
  await press('编辑')
  await copyElsewhere(`<h2>价目</h2><table><tr><td>成人<td><td>120</table><img src="${PICTURE}">`)
  await pressShown(ARTICLE)
  await viewer.keyboard.press('Control+a')
  await viewer.keyboard.press('Control+v')
  await viewer.keyboard.type('一')
  await expectArticle('一')
  // Puts something else on the clipboard, so the article can come back only if the cut really
  // replaced it.
  await copyElsewhere('别的')
  for (const key of ['a', 'x', 'v']) await viewer.keyboard.press(`Control+${key}`)
  await viewer.keyboard.type('二')
  await expectArticle('一二')
  for (const key of ['a', 'x']) await viewer.keyboard.press(`Control+${key}`)
  await expectElsewhere('h2', 'img')
  await viewer.keyboard.press('Control+v')
  await viewer.keyboard.type('三')
  await expectArticle('一二三')
  await press('关闭')
})

test('what is typed doesn’t wait for a pasted picture, and no question goes without it', async () => {
  await press('对话')
  await viewer.evaluate(async (address) => {
    const picture = await (await fetch(address)).blob()
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })])
  }, PICTURE)
  // The upload resolves the promise and then waits, as nothing lets it go on until continue()
  // below. What is typed meanwhile shows that the box isn't held up.
  const upload = new Promise<Route>((resolve) => void viewer.route('**/files?*', resolve, { times: 1 }))
  const expectPictures = (count: number) =>
    expect.poll(() => inPage('desk', () => document.querySelectorAll('[aria-label^=移除]').length)).toBe(count)

  await pressShown(QUESTION)
  for (const key of ['a', 'v']) await viewer.keyboard.press(`Control+${key}`)
  const picture = await upload
  await viewer.keyboard.type('这是什么花')
  await expectQuestion('这是什么花')
  // Pressed while the picture is still held: had this sent the question, the answer could not
  // speak of one file.
  await viewer.keyboard.press('Enter')
  await picture.continue()
  await expect
    .poll(async () => {
      // refused until the service has the picture
      await viewer.keyboard.press('Enter')
      return inPage('desk', () => document.querySelector('main')!.textContent)
    })
    .toContain('收到 1 个文件')

  await pressShown(`${QUESTION}:enabled`, 'right')
  await viewer.getByRole('menuitem', { name: '粘贴' }).click()
  await expectPictures(1)
  await viewer.keyboard.type('还有')
  // Cutting 还有 takes the picture's place on the clipboard, so the two pastes bring the word twice
  // and no second picture.
  for (const key of ['a', 'x', 'v', 'v']) await viewer.keyboard.press(`Control+${key}`)
  await expectQuestion('还有还有')
  await expectPictures(1)
})

test('a site changes the clipboard of the person only by a real copy', async () => {
  await inPage('desk', (address) => void window.tabAPI!.createTab(address), `${siteAddress}/copies`)
  await awaitLoad('/copies')
  await copyElsewhere('mine')
  await viewer.evaluate(() => {
    // Collects what the clipboard holds after each change. #claim tries an invented event, a copy
    // of nothing and a copy that is cancelled; as the list ends up with the text of #copy alone,
    // none of these came through.
    const copied: string[] = []
    const follow = async (): Promise<void> => void copied.push(await navigator.clipboard.readText())
    navigator.clipboard.addEventListener('clipboardchange', () => void follow())
    Object.assign(globalThis, { copied })
  })
  await pressShown('#claim', 'left', '/copies')
  await pressShown('#copy', 'left', '/copies')
  const copied = () => viewer.evaluate(() => (globalThis as unknown as { copied: string[] }).copied)
  await expect.poll(copied).toEqual(['order 1024'])
  await closeLastTab()
})

test('a double click in a site saves what each press wants, but nothing twice', async () => {
  await application.evaluate(({ app }, folder) => app.setPath('downloads', folder), application.dataFolder)
  await inPage('desk', (address) => void window.tabAPI!.createTab(address), `${siteAddress}/prices`)
  await awaitLoad('/prices')
  // A double click fires click twice and dblclick once, so prices.txt is asked for twice and
  // terms.txt once; the history must name each of them once.
  await pressShown('button', 'left', '/prices', 2)
  const saved = () =>
    inPage('desk', async () => (await window.downloadAPI!.getHistory()).map(({ filename }) => filename).sort())
  await expect.poll(saved).toEqual(['prices.txt', 'terms.txt'])
  await closeLastTab()
})

test('calendars and colours of a site open in the browser of the person', async () => {
  await inPage('desk', (address) => void window.tabAPI!.createTab(address), `${siteAddress}/order`)
  await awaitLoad('/order')
  await viewer.bringToFront()
  // Each row gives what to press, the key that then opens the picker if one is needed, the field
  // and the value to choose. The dates go from the 5th to the 6th to the 7th, so no round can pass
  // on the value of the one before.
  for (const [pressed, key, field, value] of [
    ['button', '', '[type=date]', '2026-05-06'],
    ['[type=date]', 'Space', '[type=date]', '2026-05-07'],
    ['[type=color]', '', '[type=color]', '#00ff00'],
  ] as const) {
    await pressShown(pressed, 'left', '/order')
    if (key) await viewer.keyboard.press(key)
    await viewer.locator(`${field}:open`).fill(value)
    // the page stands still before its box
    if (field === '[type=date]') await viewer.locator('dialog button').click()
    // Read once the page's own picker has closed again; a date also has to get past the alert that
    // its change brings.
    const read = (field: string) => document.querySelector<HTMLInputElement>(`${field}:not(:open)`)?.value
    await expect.poll(() => inPage('/order', read, field)).toBe(value)
  }
  await closeLastTab()
})

test('questions, files, speech and documents work', async () => {
  await press('对话')
  await write('[aria-label="提问题，找答案"]', '写成文档')
  await press('发送')
  await expectWords('手册写好了')

  await press('语音输入')
  await expect.poll(() => inPage('desk', () => document.querySelector('textarea')?.value)).toContain('今天天气')
  await press('结束录音')

  await press('编辑')
  await write('[aria-label=正文][contenteditable=true]', '没有人看着的一句。')
  await press('关闭')

  await press('Ondrel空间')
  for (const [name, words] of [
    ['各地销售.xlsx', '2025 年各地销售'],
    ['租房合同.pdf', '东湖区梧桐路 18 号'],
    ['夜市调研.docx', '三个周末在街口数出来的'],
  ] as const) {
    await press(name)
    await expectWords(words, '[aria-label^=文件预览]')
  }

  // The sentence must outlast a restart; the conversation is found again by its question, which
  // now names a button.
  application = await application.restart()
  await press('写成文档')
  await press('编辑')
  await expectWords('没有人看着的一句。', '[aria-label=正文]')
})

test('the desk shows again when the page behind a link is closed', async () => {
  await awaitLoad('desk')
  await inPage(
    'desk',
    (address) => void open(address, '_blank', 'noopener'),
    `${application.service}/documents/privacy`,
  )
  await awaitLoad('documents/privacy')
  await closeLastTab()
  // Closing the tab must also tell the desk that it is seen again, not just draw it.
  await expect.poll(() => inPage('desk', () => document.visibilityState)).toBe('visible')
})

test('workers and worklets live in tabs, in the windows that these open, and in frames of any origin', async () => {
  await awaitLoad('desk')
  await inPage('desk', (address) => void window.tabAPI!.createTab(address), `${siteAddress}/page#tab`)
  await awaitLoad('page#tab')
  await inPage('page#tab', () => void open('/page#popup'))
  // Sent as source, so it builds its frame from its argument alone. The element itself can't cross
  // back to the caller, hence the void.
  const addFrame = (address: string): void =>
    void document.body.appendChild(Object.assign(document.createElement('iframe'), { src: address }))
  await inPage('page#tab', addFrame, `${siteAddress}/page#frame`)
  // Same server, other host name: to the browser that is another origin.
  await inPage('page#tab', addFrame, `${siteAddress.replace('127.0.0.1', 'localhost')}/page#foreign`)
  // within a page of a file it has a process of its own
  await inPage('desk', addFrame, `${siteAddress}/page#process`)
  const places = ['tab', 'popup', 'frame', 'foreign', 'process']
  // Five places with seven kinds make 35 names, such as 'popup nested'. Sorting is needed as they
  // report in no fixed order.
  await expect
    .poll(() => [...living].toSorted())
    .toEqual(places.flatMap((place) => KINDS.map((kind) => `${place} ${kind}`)).toSorted())
})
