/** What the desk remembers beside the global atoms, and how its steps change it. */
import type { Id } from '../../shared/service/endpoint'
import type { IncomingQuestion } from '../chat'
import type { ConversationChange } from '../conversationList'
import type { CatalogOptions, IncomingCapability } from '../work'
import type { Surface } from './titlebarLayout'

interface Unopened {
  id: Id
  retry: () => void
}

export interface DeskState {
  /** Before the desk has started, its conversation shows a skeleton. */
  ready: boolean
  /** A new value gives an empty chat and work-mode page. */
  surfaceKey: number
  /** A new value gives an empty personal space. */
  spaceKey: number
  /** To be asked by the chat page at once. */
  incomingQuestion: IncomingQuestion | null
  /** To be taken by the work-mode page. */
  incomingCapability: IncomingCapability | null
  /** The conversation that could not be opened. */
  unopened: Unopened | null
  /** The open conversation belongs to a retired feature. */
  readOnlyRecord: boolean
  /** Whom the open conversation was with, if it came from the history. */
  recordName: string
  catalogOpen: boolean
  catalogOptions: CatalogOptions
  allHistoryOpen: boolean
  sidebarCollapsed: boolean
}

export const initialDesk: DeskState = {
  ready: false,
  surfaceKey: 0,
  spaceKey: 0,
  incomingQuestion: null,
  incomingCapability: null,
  unopened: null,
  readOnlyRecord: false,
  recordName: '',
  catalogOpen: false,
  catalogOptions: { initialTab: 'skill', entry: 'sidebar' },
  allHistoryOpen: false,
  sidebarCollapsed: false,
}

export function surfaceOf(state: Pick<DeskState, 'catalogOpen' | 'allHistoryOpen'>, isShowSpace: boolean): Surface {
  if (state.catalogOpen) return 'catalog'
  if (state.allHistoryOpen) return 'history'
  return isShowSpace ? 'space' : 'conversation'
}

/** Leaves the conversation as it is and shows something else, or the conversation again. */
export const showSurface = (surface: Surface): Partial<DeskState> => ({
  catalogOpen: surface === 'catalog',
  allHistoryOpen: surface === 'history',
  unopened: null,
})

/** The open conversation has changed. */
export const showConversation = ({ readOnly = false, isBehind }: ConversationChange): Partial<DeskState> => ({
  ...(!isBehind && showSurface('conversation')),
  incomingQuestion: null,
  incomingCapability: null,
  readOnlyRecord: readOnly,
  recordName: '',
  unopened: null,
})

/** Chat and work-mode page begin anew. */
export const emptyPages = ({ surfaceKey }: DeskState): Partial<DeskState> => ({ surfaceKey: surfaceKey + 1 })
