/*
 * An option with a text locks the composer at agent version 2; one without a text, or a bare
 * string, doesn't.
 */
import { expect, test } from 'vitest'
import { isWorkflowLocked } from './workflowLock'

test.each([
  ['can be picked', [{ id: '1', text: '坐高铁' }], true],
  ['have no text', [{ id: '1' }, '坐高铁'], false],
])('the composer waits only for options that %s', (_which, option, expected) => {
  const newest = { origin: 'resp', message: '', isWorkflowResp: true, workflowEventData: { option } } as const
  expect(isWorkflowLocked(2, newest)).toBe(expected)
})
