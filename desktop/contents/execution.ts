import type { Protocol } from '../chromium/protocol'
import packValueScript from 'text:../inside/packValue.ts'
import { callerName } from '../inside/parameters'
import { pack, unpack } from '../inside/values'
import type { Page } from './page'
import type { WebContents } from './webContents'

const SCRIPT_FAILED =
  'Script failed to execute, this normally means an error was thrown. Check the renderer console for the error.'

/** Runs code in the page's own world and brings its value back as messages carry values. */
export async function runInPage(page: Page, code: string, userGesture: boolean, contextId?: number): Promise<unknown> {
  const parameters = { expression: code, awaitPromise: true, userGesture, contextId }
  const { result, exceptionDetails } = await page.send('Runtime.evaluate', parameters)
  if (exceptionDetails) throw toError(exceptionDetails)
  if (result.objectId === undefined) return result.unserializableValue ? unserializable(result) : result.value
  const packed = await page.send('Runtime.callFunctionOn', {
    objectId: result.objectId,
    functionDeclaration: `function () { const exchange = { value: this }; ${packValueScript}\n return exchange.text }`,
    returnByValue: true,
  })
  if (packed.exceptionDetails) throw new Error('An object could not be cloned.')
  return unpack(packed.result.value as string)
}

/** The page can't reach what lives in another world of its document. A world is made at its first use. */
export async function runInWorld(page: Page, world: number, code: string, userGesture: boolean): Promise<unknown> {
  const { executionContextId } = await page.send('Page.createIsolatedWorld', {
    frameId: page.targetId,
    worldName: `isolated world ${world}`,
  })
  return runInPage(page, code, userGesture, executionContextId)
}

/**
 * Calls a function in the world of the bridge script, where the page doesn't notice. The function travels as text and can
 * use nothing of its module.
 * @param userGesture false where the person has pressed nothing in this page: it would get the rights of a press
 */
export async function callInBridge<Value, Result>(
  { page, state }: WebContents,
  run: (value: Value) => Result | Promise<Result>,
  value: Value,
  userGesture = true,
): Promise<Result> {
  if (!state.bridgeWorld) throw new Error('The view shows no document yet')
  const { result, exceptionDetails } = await page.send('Runtime.evaluate', {
    expression: `${callerName(page.secret)}(${run.toString()}, ${JSON.stringify(pack(value))})`,
    contextId: state.bridgeWorld,
    awaitPromise: true,
    returnByValue: true,
    userGesture,
  })
  if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
  return unpack(result.value as string) as Result
}

const unserializable = ({ type, unserializableValue = '' }: Protocol.Runtime.RemoteObject): unknown =>
  type === 'bigint' ? BigInt(unserializableValue.slice(0, -1)) : Number(unserializableValue)

/** A rejected promise keeps its reason; what was thrown at once is only told to the page's console, as in the real shell. */
function toError({ exception, text }: Protocol.Runtime.ExceptionDetails): Error {
  const description = exception?.description ?? String(exception?.value)
  if (!/in promise/i.test(text)) return new Error(SCRIPT_FAILED, { cause: description })
  const [, message = description] = /^(?:\w*Error: )?([^\n]*)/.exec(description) ?? []
  return new Error(message)
}
