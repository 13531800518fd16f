/*
 * Changes what a client in live mode may do in its room. It checks the request, starts to withdraw
 * the local streams when the new role is the audience, asks signalling for the matching permission
 * and records the role only once the server has agreed. A refused switch leaves client.role as it
 * was.
 */
import { RTC_ERROR_CODES, RtcError } from '../errors'
import { reportError } from '../log/Logger'
import type { Role } from '../types/client'
import { permissionOf } from './joining'
import { unpublish } from './publishing'
import type { RtcClient } from './RtcClient'
import { asked, bury, duringStay, invalidOperation, roomOf } from './shared'

const { INVALID_PARAMETER, SWITCH_ROLE_ERROR } = RTC_ERROR_CODES

/** In live mode: an "anchor" sends and watches, an "audience" only watches. */
export async function switchRole(client: RtcClient, role: Role): Promise<true> {
  const { logger } = client
  if (!role) throw invalidOperation('role is undefined or null')
  if (client.config.mode !== 'live') throw invalidOperation('role is only valid in live mode')
  if (role !== 'anchor' && role !== 'audience') {
    reportError(logger, INVALID_PARAMETER)
    const message = 'role could only be set to a value as anchor or audience'
    throw new RtcError({ code: INVALID_PARAMETER, message })
  }
  if (role === client.role) {
    logger.warn('can not switch the same role')
    return true
  }
  const room = roomOf(client)
  const event = role === 'anchor' ? 'SWITCH_ROLE_ANCHOR' : 'SWITCH_ROLE_AUDIENCE'
  bury(client, event)
  // Not awaited: the withdrawals are started before the permission is asked for, and their outcome
  // does not hold up the switch.
  if (role === 'audience') for (const stream of client.localStreams) void unpublish(client, stream)
  const refusal = await duringStay(
    client,
    asked((callback) => room.switchPermission(permissionOf(role), callback)),
  )
  // Compared with undefined because a refusal may carry an empty text and is a refusal all the
  // same.
  if (refusal !== undefined) {
    bury(client, `${event}_FAILED`)
    reportError(logger, SWITCH_ROLE_ERROR)
    throw new RtcError({ code: SWITCH_ROLE_ERROR, message: refusal })
  }
  logger.info(`switch role from ${client.role} to ${role}`)
  client.role = role
  bury(client, `${event}_SUCCESS`)
  return true
}
