/*
 * Wraps the handler of an event stream so that a Refusal becomes a bare HTTP status: 401 when
 * nobody is signed in, otherwise 404.
 */
import { BUSINESS_CODE } from '../../shared/service/envelope'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import type { Route } from '../http/routes'

/** An event stream has no envelope to refuse in. */
export const streams =
  (answer: (call: Call) => void | Promise<void>): Route['answer'] =>
  async (call) => {
    try {
      // Awaited, so that a rejected promise is caught here, too.
      await answer(call)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      call.response.writeHead(error.code === BUSINESS_CODE.notSignedIn ? 401 : 404).end()
    }
  }
