import { runInThisContext } from 'node:vm'

/** Lets the tests' launcher run functions inside the host, as it does with the real shell. */
interface Evaluation {
  type: 'evaluate'
  id: number
  source: string
  value: unknown
}

export function answerTests(electron: object, ready: Promise<void>, onDisconnect: () => void): void {
  if (!process.send) return
  const reply = (message: object): void => void process.send?.(message)
  process.on('message', async (message: Evaluation) => {
    if (message.type !== 'evaluate') return
    try {
      await ready
      // the function was written in a test and travelled as text
      const run = runInThisContext(`(${message.source})`) as (electron: object, value: unknown) => unknown
      reply({ id: message.id, value: await run(electron, message.value) })
    } catch (error) {
      reply({ id: message.id, error: error instanceof Error ? (error.stack ?? error.message) : String(error) })
    }
  })
  process.on('disconnect', onDisconnect)
}
