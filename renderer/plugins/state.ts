import { atom } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import { conversationAtom } from '../conversationList'

interface Languages {
  current?: string
  target?: string
}

/** Plugins of the open conversation, joined by commas. */
export const enabledPluginIds = conversationAtom('')
/** Plugins for the next question. */
export const selectedPluginIds = conversationAtom<Id[]>([])
export const usesPluginAtom = atom((get) => get(selectedPluginIds).length > 0 || get(enabledPluginIds) !== '')
export const pluginSuggestCheckedAtom = atom('')
export const friendGuideSuggestAtom = atom('')
export const pluginCardEnterAtom = conversationAtom(false)
export const showPluginWelcomeAtom = conversationAtom(false)
/** A page of the open picture book is being drawn. */
export const pictureBookLoadingAtom = conversationAtom(false)

export const chatFileModalVisibleAtom = atom(false)
export const aiBidFileModalVisibleAtom = atom(false)

export const emailPluginModalVisibleAtom = atom(false)
export const emailPluginParamsAtom = atom({ text: '', textExpected: '', textReference: '' })

export const interviewPluginModalVisibleAtom = atom(false)
export const interviewPluginParamsAtom = atom({ text: '', fileUrl: '', fileName: '', roleType: 0 })

export const stagingPluginModalVisibleAtom = atom(false)
export const stagingPluginParamsAtom = atom({
  text: '',
  desc: '',
  hotpot: {} as Record<string, unknown>,
  category: '',
  expectWordNum: 2000,
  style: '',
  fileId: '' as Id,
  fileName: '',
  title: '',
  content: '',
})
export const translatePluginAtom = atom<Languages & { type: string; content: string; imgUrl: string }>({
  type: '',
  content: '',
  imgUrl: '',
})
export const translatePluginAttrAtom = atom<Languages>({})
