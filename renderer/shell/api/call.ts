import type { AnswerOf, Endpoint } from '../../../shared/service/endpoint'
import { request } from './request'
import { type Arguments, requestTo } from './requestTo'

/** Calls an endpoint. The answer is missing where the whole application responds instead: see `request`. */
export async function call<E extends Endpoint>(endpoint: E, ...sent: Arguments<E>): Promise<AnswerOf<E> | undefined> {
  return (await request(requestTo(endpoint, ...sent))) as AnswerOf<E> | undefined
}
