import { endpoint } from './endpoint'

/** What can be done with a selected text. */
export interface SelectionSkillRecord {
  id: number
  /** 1: the service's own; anything else: made by the user. */
  uid: number
  name: string
  icon: string
  /** Holds "{selection}" where the text goes. */
  prompt?: string
}

export interface MarketSkillRecord extends SelectionSkillRecord {
  creator: string
  /** 0: not in the user's list. */
  isAdd: number
}

const path = (name: string) => `zidezeze-laptop/textSelected/${name}`

export const selectionSkills = {
  mine: endpoint<{ answer: SelectionSkillRecord[] }>('GET', path('mine')),
  /** `id` null makes a new one. */
  edit: endpoint<{ body: { name: string; prompt: string; icon: string; id: number | null } }>('POST', path('edit')),
  sort: endpoint<{ body: { sortList: number[] } }>('POST', path('sort')),
  remove: endpoint<{ body: { id: number } }>('POST', path('delete')),
  market: endpoint<{ answer: MarketSkillRecord[] }>('POST', path('market/list')),
  addFromMarket: endpoint<{ body: { id: number } }>('POST', path('market/add')),
  removeFromMarket: endpoint<{ body: { id: number } }>('POST', path('market/remove')),
}
