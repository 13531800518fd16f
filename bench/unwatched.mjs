/**
 * A page of which Playwright doesn't know. It has the pages that it knows keep a copy of all that they load, and decode it in
 * one go: with a large file that is the longest task of all.
 */
export async function openUnwatched(browser, url) {
  const session = await browser.newBrowserCDPSession()
  const { targetId } = await session.send('Target.createTarget', { url })
  const { sessionId } = await session.send('Target.attachToTarget', { targetId, flatten: false })
  const waiting = new Map()
  session.on('Target.receivedMessageFromTarget', ({ message }) => {
    const { id, ...answer } = JSON.parse(message)
    waiting.get(id)?.(answer)
    waiting.delete(id)
  })
  let last = 0
  /** Awaits promises. */
  const evaluate = async (expression) => {
    const id = ++last
    const params = { expression, awaitPromise: true, returnByValue: true }
    const answered = new Promise((resolve) => waiting.set(id, resolve))
    await session.send('Target.sendMessageToTarget', {
      sessionId,
      message: JSON.stringify({ id, method: 'Runtime.evaluate', params }),
    })
    const { error, result } = await answered
    if (error ?? result.exceptionDetails) throw new Error(JSON.stringify(error ?? result.exceptionDetails))
    return result.result.value
  }
  return { evaluate, close: () => session.send('Target.closeTarget', { targetId }) }
}
