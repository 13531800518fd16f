/** The stand-in for the desktop shell, proven by the application that runs on it. */
import { execFile } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium, type Browser, type Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findChromium } from '../desktop/chromium/findChromium'
import '../shared/bridgeObjects'
import { dist, launchApplication, waitFor, type Application } from './application'

/**
 * Shared by most tests here. Those that need the viewer, a hard end or a failing start launch an
 * application of their own.
 */
let application: Application
let site: Server
let siteAddress: string
/**
 * Set by each test before it opens a page of the site. Where a page is loaded again, the same
 * function answers again.
 */
let answer: (request: IncomingMessage, response: ServerResponse) => void

const addressOf = (server: Server): string => `http://127.0.0.1:${(server.address() as AddressInfo).port}`

/** As strict as the pages that people really visit. */
function sendPage(response: ServerResponse, title: string): void {
  // Inline styles are allowed and everything else must come from the same address, which is why
  // the tests can add styles and send beacons to the site. The link opens a new window and is used
  // by the test of refused windows.
  response.setHeader('content-type', 'text/html')
  response.setHeader('content-security-policy', "default-src 'self' 'unsafe-inline'")
  response.end(`<title>${title}</title><a href="/popup" target="_blank">popup</a>`)
}

beforeAll(async () => {
  // The arrow function looks up the current answer at each request, so a test can replace it while
  // the server runs. Port 0 lets the system choose a free port, which is known only after the
  // server listens.
  site = createServer((request, response) => answer(request, response)).listen(0, '127.0.0.1')
  await once(site, 'listening')
  siteAddress = addressOf(site)
  application = await launchApplication()
})

afterAll(async () => {
  await application.close()
  site.close()
})

/** Opens a view with the tabs' bridge script in the main window; answers the number of its page. */
const openView = (address: string): Promise<number> =>
  application.evaluate(
    async ({ BrowserWindow, WebContentsView }, { address, preload }) => {
      // The callback runs in the host, so the address and the script's path are passed in. The
      // loading is awaited, and the returned number belongs to a page that is already there.
      const view = new WebContentsView({ webPreferences: { preload } })
      BrowserWindow.getAllWindows()[0]!.contentView.addChildView(view)
      view.setBounds({ x: 0, y: 100, width: 600, height: 400 })
      await view.webContents.loadURL(address)
      return view.webContents.id
    },
    { address, preload: join(dist, 'bridge/tab.cjs') },
  )

/**
 * The page may already be gone when it is to be closed, and then nothing happens.
 */
const closeView = (id: number) => application.evaluate(({ webContents }, id) => webContents.fromId(id)?.close(), id)

test('a tool that closes every dialog by itself leaves pages their synchronous requests', async () => {
  answer = (_request, response) => sendPage(response, 'strict')
  const id = await openView(siteAddress)
  // Playwright is such a tool as long as nobody listens to dialogs
  const page = await application.page(siteAddress)
  // Whether the request gets its answer in time is a matter of timing, so the page is loaded ten
  // times. A single lost answer leaves the value undefined, which doesn't match either name.
  for (let load = 0; load < 10; load++) {
    // the bridge script asks for this before the page begins
    expect(await page.evaluate(() => window.desktopAppearance?.initial.resolved)).toMatch(/light|dark/)
    await page.reload()
  }
  await closeView(id)
})

test('a page hears the end of an animation that ended while it waited for the host', async () => {
  answer = (_request, response) => sendPage(response, 'animated')
  const id = await openView(`${siteAddress}/animated`)
  await application.evaluate(({ webContents }, id) => {
    // Keeps the host busy for 300 ms on each key. The page waits for the host meanwhile, and its
    // animation of 200 ms ends within that time.
    webContents.fromId(id)!.on('before-input-event', () => {
      for (const end = Date.now() + 300; Date.now() < end;);
    })
  }, id)
  const page = await application.page('/animated')
  // the key must not overtake what listens for it
  const heard = await page.evaluateHandle(() => {
    // Both events are listened for before the animation starts, and each promise resolves on the
    // first event of its type.
    const types = ['keydown', 'animationend']
    const events = types.map((type) => new Promise((resolve) => addEventListener(type, resolve, { once: true })))
    document.head.insertAdjacentHTML('beforeend', '<style>@keyframes fade { to { opacity: 0 } }</style>')
    document.body.style.animation = 'fade 200ms'
    // The promise is wrapped in an object because evaluateHandle would wait for a bare one. It
    // would then never return, since the key that resolves it is pressed only afterwards.
    return { all: Promise.all(events) }
  })
  await page.keyboard.press('Escape')
  // The events themselves are dropped, since only their arrival matters.
  await heard.evaluate(({ all }) => all.then(() => {}))
  await closeView(id)
})

test('a key that comes up while its page is being left doesn’t keep the next page away', async () => {
  answer = ({ url = '' }, response) => sendPage(response, url)
  const id = await openView(`${siteAddress}/left`)
  const page = await application.page('/left')
  await page.keyboard.down('F8')
  // The timer lets the evaluation return first. The page then asks for the next address and blocks
  // itself for 2 seconds, so the release of the key reaches a page that is on its way out.
  await page.evaluate(() => {
    setTimeout(() => {
      location.assign('/reached')
      // the answer and the key arrive meanwhile
      for (const end = Date.now() + 2000; Date.now() < end;);
    })
  })
  await page.keyboard.up('F8').catch(() => {}) // the page may be gone before
  const getTitle = () => application.evaluate(({ webContents }, id) => webContents.fromId(id)!.getTitle(), id)
  // The title is the path of the page, as set by the answer above, and the host is asked for it
  // because the old page can't be relied on. The longer limit is needed as the busy loop alone
  // takes 2 seconds.
  await expect.poll(getTitle, { timeout: 15_000 }).toBe('/reached')
  await closeView(id)
})

test('a closed view frees its page', async () => {
  answer = (_request, response) => sendPage(response, 'short-lived')
  const id = await openView(`${siteAddress}/short-lived`)
  // Asks the browser itself which pages it has. The host could have forgotten a view whose page
  // still runs, and only this list would show it.
  const isOpen = async (): Promise<boolean> => {
    const address = await application.evaluate(({ standIn }) => standIn.debuggingAddress())
    const targets = (await (await fetch(`${address}/json/list`)).json()) as { url: string }[]
    return targets.some(({ url }) => url.endsWith('/short-lived'))
  }
  expect(await isOpen()).toBe(true)
  await closeView(id)
  await expect.poll(isOpen).toBe(false)
})

test('the host uses the clipboard while a tool watches all pages, and after the clipboard’s own has crashed', async () => {
  // Writes and reads back within the host, so a result equal to the input proves both directions.
  const copy = (text: string) =>
    application.evaluate(async ({ clipboard }, text) => {
      await clipboard.writeText(text)
      return clipboard.readText()
    }, text)
  expect(await copy('one')).toBe('one')
  // Connects a second tool to the running browser, which thereby attaches to all of its pages, the
  // one used for the clipboard included.
  const browser = await chromium.connectOverCDP(await application.evaluate(({ standIn }) => standIn.debuggingAddress()))
  try {
    const pages = browser.contexts().flatMap((context) => context.pages())
    const page = pages.find((one) => one.url().endsWith('/clipboard.html'))!
    const session = await page.context().newCDPSession(page)
    // A crashed page sends no reply to the command, so it isn't awaited and its error is
    // swallowed. The page being reported as closed is the sign that it has worked.
    session.send('Page.crash').catch(() => {}) // nobody is left to answer
    await expect.poll(() => page.isClosed()).toBe(true)
    expect(await copy('two')).toBe('two')
  } finally {
    // For a browser that was connected to, this ends the connection and leaves the application
    // running.
    await browser.close()
  }
})

test('a page that closes meanwhile doesn’t take the picture of its window with it', async () => {
  answer = (_request, response) => sendPage(response, 'closing')
  const id = await openView(`${siteAddress}/closing`)
  const length = await application.evaluate(async ({ BaseWindow, standIn, webContents }, id) => {
    // The order matters: the picture is started but not awaited, the page closes while it is being
    // made, and only then is the result read.
    const picture = standIn.takePicture(BaseWindow.getAllWindows()[0] as never)
    webContents.fromId(id)!.close()
    return (await picture).length
  }, id)
  expect(length).toBeGreaterThan(0)
})

test('a page hears `pagehide` when it is asked to close, and not when it is simply closed', async () => {
  const heard: string[] = []
  answer = ({ url = '' }, response) => {
    // Only the beacons are noted, not the loading of the pages. The page at /true reports itself
    // as /heard/true.
    if (url.startsWith('/heard')) heard.push(url)
    sendPage(response, 'closing')
  }
  // The plain close comes first and the asking one second. By the time the second has been heard,
  // a wrong beacon of the first would have arrived as well, so a length of one is meaningful.
  for (const waitForBeforeUnload of [false, true]) {
    const id = await openView(`${siteAddress}/${waitForBeforeUnload}`)
    const page = await application.page(`${siteAddress}/${waitForBeforeUnload}`)
    await page.evaluate(() => addEventListener('pagehide', () => navigator.sendBeacon(`/heard${location.pathname}`)))
    // The wait begins before the page is closed, or the event could be missed.
    const closed = page.waitForEvent('close')
    await application.evaluate(({ webContents }, { id, ...how }) => webContents.fromId(id)?.close(how), {
      id,
      waitForBeforeUnload,
    })
    await closed
  }
  await expect.poll(() => heard).toContain('/heard/true')
  expect(heard).toHaveLength(1)
})

test('a new window that the host refuses asks the network for nothing', async () => {
  const requests: string[] = []
  answer = ({ url = '' }, response) => {
    requests.push(url)
    sendPage(response, 'opener')
  }
  const id = await openView(siteAddress)
  await application.evaluate(({ webContents }, id) => {
    const asked: string[] = []
    // Kept on the host's global object, because a later evaluation is a separate function and
    // can't reach this one's variables.
    Object.assign(globalThis, { asked })
    webContents.fromId(id)!.setWindowOpenHandler(({ url }) => {
      asked.push(url)
      return { action: 'deny' }
    })
  }, id)
  const page = await application.page(siteAddress)
  await page.click('a')
  const findAsked = () => application.evaluate(() => (globalThis as unknown as { asked: string[] }).asked)
  // First proof that the host was asked at all. Without it, a click that did nothing would pass
  // the test too.
  await expect.poll(findAsked).toEqual([`${siteAddress}/popup`])
  // the opener goes on, and whatever the popup would have sent is here by the time of its next answer
  await page.reload()
  expect(requests).not.toContain('/popup')
  await closeView(id)
})

test('the title bar opens nothing: neither what is dropped on it nor what its page asks for', async () => {
  const requests: string[] = []
  answer = ({ url = '' }, response) => {
    requests.push(url)
    sendPage(response, 'later')
  }
  // The name has a space, brackets, a semicolon, a percent sign and characters beyond ASCII, all
  // of which could be damaged on the way from a path to an address.
  const file = join(mkdtempSync(join(tmpdir(), 'dropped-')), '报告 [1]; 50%.html')
  // The picture in the file acts as a signal: if the file were opened anywhere, the site would be
  // asked for /dropped.
  writeFileSync(file, `<img src="${siteAddress}/dropped">`)
  const titleBar = await application.page(/index\.html(#\/)?$/)
  await application.evaluate(
    async ({ BrowserWindow, standIn }, file) =>
      standIn.dropFiles(BrowserWindow.getAllWindows()[0]!.webContents.id, 300, 15, [file]),
    file,
  )
  // Void, as a window object can't be sent back as a result.
  await titleBar.evaluate((address) => void window.open(address), `${siteAddress}/asked`)
  // whatever a new window would have sent is here by then
  await closeView(await openView(`${siteAddress}/later`))
  await closeView(await openView(`${siteAddress}/last`))
  expect(requests).not.toContain('/dropped')
  // judged by the pages: the request of a refused window may still slip out while the stand-in closes it
  const shown = await application.evaluate(({ webContents }) =>
    webContents.getAllWebContents().map((page) => page.getURL()),
  )
  expect(shown).not.toContain(`${siteAddress}/asked`)
})

test('a link that names a file asks its site once and saves under that name', async () => {
  const requests: string[] = []
  answer = ({ url = '' }, response) => {
    requests.push(url)
    // Only /file has content to save. Any other address gets the page with the link, whose
    // download attribute gives the name that the saved file must bear instead of file.
    if (url === '/file') response.setHeader('content-type', 'application/zip').end('bytes')
    else response.setHeader('content-type', 'text/html').end('<a href="/file" download="named.zip">save</a>')
  }
  const id = await openView(`${siteAddress}/links`)
  await application.evaluate(({ session }) => {
    const saved: unknown[] = []
    Object.assign(globalThis, { saved })
    // Notes the name, the final state and the page of each download once it has ended. The number
    // of the page shows that the download is credited to the view where the link was clicked.
    session.defaultSession.on('will-download', (_event, item, page) => {
      item.once('done', (_done, state) => saved.push([item.getFilename(), state, page.id]))
    })
  })
  await (await application.page('/links')).click('a')
  const findSaved = () => application.evaluate(() => (globalThis as unknown as { saved: unknown[] }).saved)
  await expect.poll(findSaved).toEqual([['named.zip', 'completed', id]])
  // The bytes must come from the first request. A second one would mean that the link was fetched
  // again just to save it.
  expect(requests.filter((url) => url === '/file')).toHaveLength(1)
  await closeView(id)
})

test('header hooks let a stream through piece by piece', async () => {
  let stream: ServerResponse | undefined
  answer = ({ url }, response) => {
    if (url !== '/stream') return sendPage(response, 'reader')
    // The response is kept open after its first piece, so the test decides when the second one
    // follows.
    stream = response
    response.write('first')
  }
  const id = await openView(siteAddress)
  const page = await application.page(siteAddress)
  // Not awaited yet, because it ends only with the second piece. The page puts the first piece
  // into its title, which can be read from outside meanwhile.
  const read = page.evaluate(async () => {
    const reader = (await fetch('/stream')).body!.getReader()
    const next = async () => new TextDecoder().decode((await reader.read()).value)
    document.title = await next()
    return next()
  })
  // the host's own hooks see every request; the second piece is sent only after the first has arrived
  await expect.poll(() => page.title()).toBe('first')
  // If the hooks collected the whole answer before passing it on, the title would never have
  // become first and the test would have stopped before this.
  stream!.end('second')
  expect(await read).toBe('second')
  await closeView(id)
})

test('a second viewer shows the same, also without the first, and files go to the page that has asked for them', async () => {
  // The viewer is switched on by the environment, so the shared application can't be used.
  const running = await launchApplication({ environment: { DESKTOP_VIEWER: 'on' } })
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
  try {
    // The address of the viewer is known only from the program's output, so the output is searched
    // until the line appears.
    const address = await waitFor(
      () => /shown at (\S+)/.exec(running.output())?.[1],
      () => running.output(),
    )
    const openViewer = async (): Promise<Page> => {
      const viewer = await browser.newPage()
      await viewer.goto(address)
      // A viewer counts as open when the last solid window shows a picture with a real width. The
      // element alone could still be empty.
      const picture = viewer.locator('.window.solid img').last()
      await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
      return viewer
    }
    const desk = await running.page('#/desk')
    // The first input covers the whole page, so a click anywhere on the desk opens its file
    // chooser. The second lies behind it and is reached by script only.
    await desk.evaluate(() => {
      document.body.innerHTML = '<input type="file" style="position:fixed;inset:0"><input type="file">'
    })
    const first = await openViewer()
    const second = await openViewer()
    const getScreen = () => running.evaluate(({ screen }) => screen.getPrimaryDisplay().size)
    await first.setViewportSize({ width: 900, height: 600 })
    // The display of the application takes the size of the viewer that was resized last, here 900
    // by 600.
    await expect.poll(getScreen).toEqual(first.viewportSize())
    await first.close()
    const choosing = second.waitForEvent('filechooser')
    await second.mouse.click(60, 400)
    const chooser = await choosing
    const inputs = desk.locator('input')
    // The second input asks for files while the chooser of the first is still open. The letter
    // must nevertheless go to the first, which gives letter.txt for it and an empty name for the
    // other.
    await inputs.last().evaluate((other: HTMLInputElement) => other.click())
    await chooser.setFiles({ name: 'letter.txt', mimeType: 'text/plain', buffer: Buffer.from('a letter') })
    const getFiles = () =>
      inputs.evaluateAll((all) => all.map((input) => (input as HTMLInputElement).files![0]?.name ?? ''))
    await expect.poll(getFiles).toEqual(['letter.txt', ''])
    // With the first viewer gone, the display has the size of the remaining one.
    expect(await getScreen()).toEqual(second.viewportSize())
  } finally {
    await browser.close()
    await running.close()
  }
})

test('a page that had crashed before anybody looked lets the viewer choose its files', async () => {
  const running = await launchApplication({ environment: { DESKTOP_VIEWER: 'on' } })
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
  try {
    const address = await waitFor(
      () => /shown at (\S+)/.exec(running.output())?.[1],
      () => running.output(),
    )
    answer = (_request, response) =>
      response
        .setHeader('content-type', 'text/html')
        .end('<title>files</title><input type="file" style="position:fixed;inset:0">')
    const id = await running.evaluate(async ({ BrowserWindow, screen }, address) => {
      // The window covers the display and stays on top, so that the viewer's click can't hit
      // anything else.
      const window = new BrowserWindow({ frame: false, ...screen.getPrimaryDisplay().bounds, alwaysOnTop: true })
      const page = window.webContents
      await page.loadURL(address)
      // Listened for before the crash is caused. The viewer is opened only after the page is known
      // to be gone.
      const crashed = new Promise((resolve) => page.once('render-process-gone', resolve))
      page.forcefullyCrashRenderer()
      await crashed
      return page.id
    }, siteAddress)
    const viewer = await browser.newPage()
    await viewer.goto(address)
    const picture = viewer.locator(`img[data-page="${id}"]`)
    // Attached is enough here, since a crashed page may have no picture to make the element
    // visible.
    await picture.waitFor({ state: 'attached' })
    // Loading the address again gives the window a working page under the same number, so the
    // picture found before still belongs to it.
    await running.evaluate(({ webContents }, { id, address }) => webContents.fromId(id)!.loadURL(address), {
      id,
      address: siteAddress,
    })
    const choosing = viewer.waitForEvent('filechooser')
    await picture.click()
    await choosing
  } finally {
    await browser.close()
    await running.close()
  }
})

test('the viewer shows the window and takes mouse, keyboard, input methods, pasting, global keys and pictures', async () => {
  const running = await launchApplication({ environment: { DESKTOP_VIEWER: 'on' } })
  let browser: Browser | undefined
  try {
    const address = await waitFor(
      () => /shown at (\S+)/.exec(running.output())?.[1],
      () => running.output(),
    )
    browser = await chromium.launch({ executablePath: findChromium(), args: ['--no-sandbox'] })
    // The browser of the viewer needs these rights, as the test reads and writes its clipboard by
    // script.
    const context = await browser.newContext({ permissions: ['clipboard-read', 'clipboard-write'] })
    const viewer = await context.newPage()
    await viewer.goto(address)
    const desk = await running.page('#/desk')
    // the floating ball comes later, in a window that can be seen through
    const picture = viewer.locator('.window.solid img').last()
    // Draws the picture at full size onto a canvas of one pixel, so only its top left corner is
    // read, as red, green, blue and opacity.
    const shownColour = () =>
      picture.evaluate((image: HTMLImageElement) => {
        const context = new OffscreenCanvas(1, 1).getContext('2d')!
        context.drawImage(image, 0, 0)
        return [...context.getImageData(0, 0, 1, 1).data]
      })
    // a page that changes while the host takes no pictures, and then stands still
    const pause = running.evaluate(() => void Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 1000))
    await desk.evaluate(async () => {
      document.body.innerHTML = ''
      for (const colour of ['red', 'blue', 'red', 'blue', 'red', 'blue', 'lime']) {
        document.body.style.background = colour
        await new Promise((resolve) => setTimeout(resolve, 100))
      }
    })
    await pause
    await expect.poll(shownColour).toEqual([0, 255, 0, 255])

    await desk.evaluate(() => {
      document.body.innerHTML = '<textarea style="position:fixed;inset:0">'
      // as the buttons do that copy
      addEventListener('cut', (event) => event.stopImmediatePropagation(), true)
    })
    const typed = () => desk.locator('textarea').inputValue()
    await picture.click()
    await viewer.keyboard.type('Hi ')
    await expect.poll(typed).toBe('Hi ')
    await composeText(viewer, 'ni hao', '你好')
    await expect.poll(typed).toBe('Hi 你好')
    // The text is put on the viewer's clipboard, not the application's, so pasting also proves
    // that it is carried over.
    await viewer.evaluate(() => navigator.clipboard.writeText('！'))
    await viewer.keyboard.press('Control+V')
    await expect.poll(typed).toBe('Hi 你好！')

    const menu = viewer.getByRole('menu')
    await picture.click({ button: 'right' })
    await menu.waitFor()
    await viewer.keyboard.press('Escape')
    await menu.waitFor({ state: 'hidden' })
    // Cutting needs a selection. The menu opened before had none and was only checked for closing
    // by key.
    await desk.locator('textarea').selectText()
    await picture.click({ button: 'right' })
    await menu.getByText('剪切').waitFor()
    // End goes to the last entry and two steps up reach the one for cutting, so this depends on
    // the order of the menu.
    for (const key of ['End', 'ArrowUp', 'ArrowUp', 'Enter']) await viewer.keyboard.press(key)
    await expect.poll(typed).toBe('')
    // The cut text must arrive on the clipboard of the viewer's own browser, the opposite way of
    // the pasting above.
    await expect.poll(() => viewer.evaluate(() => navigator.clipboard.readText())).toBe('Hi 你好！')

    await running.evaluate(({ globalShortcut, BrowserWindow, screen }) => {
      // The window covers the entire display, which later makes the whole picture of the screen
      // white.
      globalShortcut.register('Alt+K', () => {
        const cover = new BrowserWindow({ frame: false, title: 'cover', show: false })
        cover.setBounds(screen.getPrimaryDisplay().bounds)
        cover.setKiosk(true) // on Linux no level puts a window over the system's bar
        cover.show()
      })
    })
    // no window has the focus
    await viewer.mouse.click(3, 3)
    await viewer.keyboard.press('Alt+K')
    const topmost = () =>
      viewer.evaluate(() => {
        // Looks 10 pixels above the lower edge, where a bar of the system would lie over an
        // ordinary window.
        const element = document.elementFromPoint(innerWidth / 2, innerHeight - 10)
        return element?.closest<HTMLElement>('.window')?.querySelector('.title')?.textContent
      })
    await expect.poll(topmost).toBe('cover')

    // Takes a picture of the screen at full size, copies it as PNG and reports its size with the
    // colour of the first pixel. Each round of the poll copies again, so the last copy is the one
    // with the right content.
    const copyScreen = () =>
      running.evaluate(async ({ desktopCapturer, clipboard, ClipboardItem, screen }) => {
        const thumbnailSize = screen.getPrimaryDisplay().size
        const [source] = await desktopCapturer.getSources({ types: ['screen'], thumbnailSize })
        const picture = new Blob([new Uint8Array(source!.thumbnail.toPNG())], { type: 'image/png' })
        await clipboard.write([new ClipboardItem({ 'image/png': picture })])
        // The bitmap stores blue first, so the three values are put into the usual order for the
        // comparison.
        const [blue, green, red] = source!.thumbnail.toBitmap()
        return { ...source!.thumbnail.getSize(), colour: [red, green, blue] }
      })
    await expect.poll(copyScreen).toEqual({ ...viewer.viewportSize(), colour: [255, 255, 255] })
    const copied = () =>
      viewer.evaluate(async () => {
        const [item] = await navigator.clipboard.read()
        // The clipboard may still hold the cut text. Undefined then lets the poll try again until
        // the picture has arrived.
        if (!item?.types.includes('image/png')) return undefined
        const { width, height } = await createImageBitmap(await item.getType('image/png'))
        return { width, height }
      })
    await expect.poll(copied).toEqual(viewer.viewportSize())
  } finally {
    // The browser is started inside the try block, so it is undefined when the application's
    // output never named an address.
    await browser?.close()
    await running.close()
  }
})

/** What an input method does: it shows what is typed, then puts the chosen text in its place. */
async function composeText(page: Page, typed: string, text: string): Promise<void> {
  const session = await page.context().newCDPSession(page)
  // Puts the caret behind the typed text: for ni hao both ends are 6, so nothing is selected.
  const selection = { selectionStart: typed.length, selectionEnd: typed.length }
  await session.send('Input.imeSetComposition', { text: typed, ...selection })
  // Inserting text while a composition is open replaces it, so ni hao disappears and only the
  // chosen text remains.
  await session.send('Input.insertText', { text })
}

test('after a hard end the application starts again at once, with what its pages had stored', async () => {
  const first = await launchApplication()
  const desk = await first.page('#/desk')
  await desk.evaluate(() => localStorage.setItem('kept', 'yes'))
  // Chromium writes it down a moment later
  await first.evaluate(({ session }) => session.defaultSession.flushStorageData())
  // This signal can't be handled, so the application gets no chance to tidy up and its data folder
  // stays as it was at that moment.
  first.process().kill('SIGKILL')
  // Starts on the same data folder and service without a pause. Whatever the first run left behind
  // must not hold up the second or cost it the stored value.
  const second = await launchApplication({ dataFolder: first.dataFolder, service: first.service })
  expect(await (await second.page('#/desk')).evaluate(() => localStorage.getItem('kept'))).toBe('yes')
  // The second run works in the folder of the first, so it is ended before the first is closed.
  await second.close()
  await first.close()
})

// The switches are functions because this table is built when the file is read, while the address
// of the site is known only after beforeAll has run.
test.each([
  ['a taken port', () => [`--remote-debugging-port=${new URL(siteAddress).port}`], {}, /^Port \d+ .* is taken/],
  ['a missing Chromium', () => [], { CHROMIUM: '/missing/chromium' }, /^The environment variable CHROMIUM names/],
])('%s ends the start with one plain sentence', async (_name, switches, environment, sentence) => {
  const folder = mkdtempSync(join(tmpdir(), 'application-'))
  // Node is started directly with the hook and the main script, as these starts are meant to end
  // before there is an application to work with.
  const host = [join(dist, 'desktop/hook.cjs'), join(dist, 'main/index.cjs')]
  const args = ['--require', ...host, `--user-data-dir=${folder}`, ...switches()]
  // Resolves in either case. After a successful start there is no error and the code is undefined,
  // which fails the comparison with 1 below.
  const { code, errors } = await new Promise<{ code: unknown; errors: string }>((resolve) =>
    execFile(process.execPath, args, { env: { ...process.env, ...environment } }, (error, _output, errors) =>
      resolve({ code: error?.code, errors }),
    ),
  )
  // One line rules out a stack trace. An empty output would count as one line too, and is caught
  // by the sentence expected next.
  expect({ code, lines: errors.trim().split('\n').length }).toEqual({ code: 1, lines: 1 })
  expect(errors).toMatch(sentence)
})
