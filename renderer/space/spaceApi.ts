/*
 * Fetches pages of the space's files and favourites, and gives both the same shape through asPage:
 * an answer without records or total becomes an empty list and 0.
 */
import type { BodyOf } from '../../shared/service/endpoint'
import { space } from '../../shared/service/space'
import { call } from '../shell/api/call'

/** The service may leave out the list of an empty page. */
const asPage = <Entry>({ records = [], total = 0 }: { records?: Entry[]; total?: number } = {}) => ({ records, total })

export const getSpaceHistoryFiles = async (body: BodyOf<typeof space.files>) =>
  asPage(await call(space.files, { body, mustAnswer: true }))

export const getFavorites = async (body: BodyOf<typeof space.favorites>) =>
  asPage(await call(space.favorites, { body, mustAnswer: true }))
