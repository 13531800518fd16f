import { browser } from './browser'

const PAGE = 'chrome-extension://dhlefooogadkkaneopelagambhhpkbop/proxy.html'
const ATTEMPTS = 500

/** Runs an expression in a page of our extension, for what Chromium's protocol can't do; ends when its promise does. */
export async function runInExtension(expression: string): Promise<void> {
  const { targetId } = await browser.send('Target.createTarget', { url: PAGE, background: true })
  try {
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    const parameters = {
      expression: `globalThis.chrome?.tabs ? (${expression}).then(() => true) : false`,
      awaitPromise: true,
      returnByValue: true,
    }
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      const { result, exceptionDetails } = await browser.send('Runtime.evaluate', parameters, sessionId)
      if (exceptionDetails) throw new Error(`The extension refused: ${exceptionDetails.exception?.description}`)
      if (result.value === true) return
      // the extension's page isn't loaded yet
      await new Promise((resolve) => setTimeout(resolve, 20))
    }
    throw new Error('The extension could not be reached')
  } finally {
    await browser.send('Target.closeTarget', { targetId })
  }
}
