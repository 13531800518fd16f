import type { BodyOf } from '../../shared/service/endpoint'
import { space } from '../../shared/service/space'
import { call } from '../shell/api/call'

export const getSpaceHistoryFiles = async (body: BodyOf<typeof space.files>) =>
  (await call(space.files, { body, mustAnswer: true }))!

export const getFavorites = async (body: BodyOf<typeof space.favorites>) =>
  (await call(space.favorites, { body, mustAnswer: true }))!
