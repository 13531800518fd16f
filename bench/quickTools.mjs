/**
 * How long a global key takes to a launcher that takes typing, and to the frozen screen of a capture, against the picture
 * of the screen alone.
 */
import { withHost } from './host.mjs'
import { middle } from './middle.mjs'

const ROUNDS = 12

/**
 * Runs in the host and hands the session to the desk's page, which tells the application itself.
 * No event is awaited; the three seconds leave time for what follows a sign-in.
 */
async function signIn({ webContents }, session) {
  const desk = webContents.getAllWebContents().find((page) => page.getURL().includes('#/desk'))
  await desk.executeJavaScript(`pageChannel.send('session:signed-in', ${JSON.stringify(session)})`)
  await new Promise((resolve) => setTimeout(resolve, 3000))
}

/** Runs in the host. */
async function round({ BrowserWindow, desktopCapturer, screen, standIn }) {
  const pause = (time) => new Promise((resolve) => setTimeout(resolve, time))
  const time = async (run) => {
    const began = performance.now()
    await run()
    return performance.now() - began
  }
  const windowOf = (route) => BrowserWindow.getAllWindows().find((one) => one.webContents.getURL().includes(route))
  // Waits for the window to be visible, then for the condition in its page, looking about every
  // millisecond so that polling adds little to the time. The window is looked up once and must
  // already exist when the key press returns.
  const until = async (route, condition) => {
    const window = windowOf(route)
    while (!window.isVisible()) await pause(1)
    await window.webContents.executeJavaScript(`new Promise((resolve) => {
      const look = () => (${condition}) ? resolve() : setTimeout(look, 1)
      look()
    })`)
  }
  // The key is pressed inside the timed function, so the time runs from the press until the cursor
  // is in the text field, not merely until the window shows.
  const launcher = await time(() => {
    standIn.pressShortcut('Alt+V')
    return until('quickclient', `document.activeElement.matches('textarea')`)
  })
  // The key is pressed again before going on, since a launcher still open with its cursor in the
  // field would end the next round's wait at once.
  standIn.pressShortcut('Alt+V')
  await pause(200)
  // Asks for a picture as large as the display, because the default thumbnail is small and would
  // be no fair measure for a frozen full screen.
  const thumbnailSize = screen.getPrimaryDisplay().size
  const picture = await time(() => desktopCapturer.getSources({ types: ['screen'], thumbnailSize }))
  const frozen = await time(() => {
    standIn.pressShortcut('Alt+X')
    return until('screenshot', `document.querySelector('canvas')`)
  })
  // Ends the capture, so that the next round has to make its frozen screen anew.
  await windowOf('screenshot').webContents.executeJavaScript('screenshots.cancel()')
  await pause(200)
  return { launcher, picture, frozen }
}

export const measureQuickTools = () =>
  withHost(async (inHost, origin) => {
    // The local service makes the session for a test account; its data is what the desk is told at
    // sign-in.
    const answer = await fetch(`${origin}/control/sessions`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ account: '13800138000' }),
    })
    await inHost(signIn, (await answer.json()).data)
    await inHost(round) // fills caches
    const rounds = []
    // One round after another, as they share the same windows and keys.
    for (let count = 0; count < ROUNDS; count++) rounds.push(await inHost(round))
    // Each name gets its own middle, so the three figures may come from different rounds. With a
    // picture of 80 ms the frozen screen may take up to 120 ms.
    const [launcher, picture, frozen] = ['launcher', 'picture', 'frozen'].map((name) =>
      middle(rounds.map((times) => times[name])),
    )
    return [
      ['Key to a launcher that takes typing', `${launcher.toFixed(0)} ms`, launcher < 100],
      ['Picture of the screen', `${picture.toFixed(0)} ms`, ''],
      ['Key to the frozen screen', `${frozen.toFixed(0)} ms`, frozen <= 1.5 * picture],
    ]
  })
