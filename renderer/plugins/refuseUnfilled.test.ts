/*
 * Checks when a question typed to a plugin is turned away because its dialog was not filled in.
 */
import { expect, test, vi } from 'vitest'
import { emptyChat } from '../conversation/ChatSession'
import { EMAIL_PLUGINID as EMAIL, TRANSLATE_PLUGINID as TRANSLATE } from '../markdown/pluginTables'
import { refuseUnfilled } from './refuseUnfilled'

// Only the tables of ids are loaded in place of the whole markdown module; refuseUnfilled and the
// rows below then compare the same ids.
vi.mock('../markdown', () => import('../markdown/pluginTables'))

// The third row passes because `enabled` is looked at before any missing data, the fourth because
// the rule has no entry for translation.
test.each([
  ['typed before its dialog was filled in', { selected: [EMAIL], enabled: '' }, true],
  ['from the dialog', { selected: [EMAIL], enabled: '', email: { textExpected: 'e', textReference: '' } }, false],
  ['typed in a conversation that has it', { selected: [EMAIL], enabled: EMAIL }, false],
  ['to a plugin that needs nothing', { selected: [TRANSLATE], enabled: '' }, false],
])('a question to a plugin, %s', (_what, plugins, isRefused) =>
  expect(Boolean(refuseUnfilled({ text: '好', plugins }, emptyChat))).toBe(isRefused),
)
