/*
 * Lets a caller put the running service into a wanted state: faults, accounts, agents, speed,
 * nulls and a full reset. Each route reads its values from the call and hands them to the module
 * that keeps that state, so hardly anything is held here. What these routes set stays in force for
 * later requests, which is why reset has to undo it module by module.
 */
import { type AccountState, accountNamed, isAccountName, openSession } from '../account/accounts'
import { forgetAgents, setAgent } from '../agents/agents'
import { setCatalogue } from '../agents/catalogue'
import { setSpeed } from '../answers/speed'
import { listOf } from '../conversations/routes'
import { editorConversation, manyConversations, olderConversation } from '../conversations/samples'
import { setConversations } from '../conversations/store'
import { setNewerVersion } from '../downloads/routes'
import { forgetObjects } from '../files/objects'
import { addSpaceFiles } from '../files/space'
import type { Call } from '../http/Call'
import { Refusal } from '../http/refusal'
import type { Route } from '../http/routes'
import { forgetAll } from '../keeping/kept'
import { setNotes } from '../notes/routes'
import { setMemories } from '../settings/memories'
import { addFault, clearFaults } from './faults'
import { setNulls } from './nulls'
import { clearRecords, recordsOf } from './records'

/** What a test or a demonstration may ask of the service itself; README.md tells each by example. */
export const controlRoutes: Route[] = [
  { method: 'GET', path: 'control/requests', answer: (call) => recordsOf(call.text('path')) },
  {
    method: 'POST',
    path: 'control/faults',
    // The path is written after the other fields, so the one that was checked is the one that
    // counts.
    answer: (call) => {
      if (!call.text('path')) throw new Refusal('A fault needs a path')
      addFault({ ...call.record(), path: call.text('path') })
    },
  },
  { method: 'DELETE', path: 'control/faults', answer: clearFaults },
  {
    method: 'POST',
    path: 'control/accounts',
    // The name is checked before anything changes. After that each wish is applied by itself, and
    // what isn't mentioned stays as it was.
    answer: (call) => {
      const account = accountNamed(accountNameOf(call))
      // Each field is a list of values, of which the first is used. The test is whether the list
      // exists, so an uploadsLeft of 0 is applied and not taken for missing.
      const { agreed, state, appeal, agentInterfaces, uploadsLeft } = call.fields
      if (agreed) account.agreed = Boolean(agreed[0])
      if (state) account.state = state[0] as AccountState
      if (appeal) account.appeal = Number(appeal[0])
      if (agentInterfaces) account.agentInterfaces = Number(agentInterfaces[0])
      if (uploadsLeft) account.uploadsLeft = Number(uploadsLeft[0])
      // The text "0" is truthy, so a wish for 0 conversations still replaces the present ones. All
      // values of turns are passed on, as it may be one number or a list.
      if (call.text('conversations'))
        setConversations(account, manyConversations(Number(call.text('conversations')), call.all('turns').map(Number)))
      if (call.text('memories')) setMemories(account, Number(call.text('memories')))
      if (call.text('notes')) setNotes(account, Number(call.text('notes')))
      if (call.text('spaceFiles')) addSpaceFiles(call, account, Number(call.text('spaceFiles')))
      if (call.text('agents')) setCatalogue(Number(call.text('agents')))
      // Has to come after setConversations, which would replace the conversation added here. The
      // same holds for the editor's one below.
      if (call.text('olderTurns'))
        listOf(call, account).push(olderConversation(Number(call.text('olderTurns')), call.origin))
      if (call.text('editorMessages'))
        listOf(call, account).push(editorConversation(Number(call.text('editorMessages')), call.origin))
    },
  },
  {
    method: 'POST',
    path: 'control/agents',
    // Refused without a botId, since that is the key under which setAgent gets the record.
    answer: (call) => {
      if (!call.text('botId')) throw new Refusal('An agent needs a botId')
      setAgent(call.text('botId'), call.record())
    },
  },
  { method: 'POST', path: 'control/update', answer: (call) => setNewerVersion(call.record()) },
  { method: 'POST', path: 'control/sessions', answer: (call) => openSession(accountNameOf(call)) },
  { method: 'POST', path: 'control/speed', answer: (call) => setSpeed(Number(call.text('speed'))) },
  { method: 'POST', path: 'control/nulls', answer: (call) => setNulls(call.text('on') === 'true') },
  {
    method: 'POST',
    path: 'control/reset',
    // State added to a module that outlives a request needs its own line here, or it leaks from
    // one test into the next. The awaited steps are finished before the caller gets its answer.
    answer: async () => {
      clearFaults()
      clearRecords()
      await forgetObjects()
      forgetAll()
      forgetAgents()
      setCatalogue()
      setNewerVersion()
      setSpeed(1)
      await setNulls(false)
    },
  },
]

/**
 * Shared by the account and session routes, so both refuse the same names.
 */
function accountNameOf(call: Call): string {
  const name = call.text('account')
  if (!isAccountName(name)) throw new Refusal('An account is a mobile number or an e-mail')
  return name
}
