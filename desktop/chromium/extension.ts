import { browser } from './browser'

const PAGE = 'chrome-extension://dhlefooogadkkaneopelagambhhpkbop/proxy.html'
const ATTEMPTS = 500

/** A page of our extension, for what neither Chromium's protocol nor any site may do. */
export class ExtensionPage {
  private constructor(
    private readonly targetId: string,
    readonly sessionId: string,
  ) {}

  static async open(): Promise<ExtensionPage> {
    const { targetId } = await browser.send('Target.createTarget', { url: PAGE, background: true })
    const { sessionId } = await browser.send('Target.attachToTarget', { targetId, flatten: true })
    const page = new ExtensionPage(targetId, sessionId)
    for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
      // refused while it has no document yet
      if (await page.run('globalThis.chrome?.tabs !== undefined').catch(() => false)) return page
      await new Promise((resolve) => setTimeout(resolve, 20))
    }
    await page.close()
    throw new Error('The extension could not be reached')
  }

  /** Answers the expression's value, or that of its promise. */
  async run(expression: string): Promise<unknown> {
    const parameters = { expression, awaitPromise: true, returnByValue: true, userGesture: true }
    const { result, exceptionDetails } = await browser.send('Runtime.evaluate', parameters, this.sessionId)
    if (exceptionDetails) throw new Error(`The extension refused: ${exceptionDetails.exception?.description}`)
    return result.value
  }

  async close(): Promise<void> {
    await browser.send('Target.closeTarget', { targetId: this.targetId })
  }
}

/** Ends when the expression's promise does. */
export async function runInExtension(expression: string): Promise<void> {
  const page = await ExtensionPage.open()
  try {
    await page.run(expression)
  } finally {
    await page.close()
  }
}
