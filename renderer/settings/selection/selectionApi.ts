/*
 * Binds the selectionSkills endpoints to plain functions, so that the hooks and dialogs pass ids
 * and bodies without knowing the endpoints. The two readers take no arguments and can be handed to
 * useReloaded as they are.
 */
import type { BodyOf } from '../../../shared/service/endpoint'
import { selectionSkills } from '../../../shared/service/selectionSkills'
import { call } from '../../shell/api/call'

/** `id` null makes a new one. */
export const addUserSelect = (body: BodyOf<typeof selectionSkills.edit>) =>
  call(selectionSkills.edit, { body, mustAnswer: true })

export const getUserSelect = () => call(selectionSkills.mine)

/** @param sortList every id, in the new order */
export const sortUserSelect = (sortList: number[]) => call(selectionSkills.sort, { body: { sortList } })

/**
 * Takes the id alone; isRemovable in skillRules tells which ids are fixed.
 */
export const deleteUserSelect = (id: number) => call(selectionSkills.remove, { body: { id }, mustAnswer: true })

export const getMarketList = () => call(selectionSkills.market)

export const marketAdd = (id: number) => call(selectionSkills.addFromMarket, { body: { id }, mustAnswer: true })

export const marketDelete = (id: number) => call(selectionSkills.removeFromMarket, { body: { id }, mustAnswer: true })
