import { atom } from 'jotai'
import type { AccountRecord, PermissionMap, UserProfile } from '../../../shared/service/account'
import { persistedAtom } from './persistedAtom'

/** The signed-in account; the desk shows its pages only once it is set. */
export const userInfo = atom<AccountRecord | null>(null)
/** Address of the user's picture. */
export const avatar = atom<string | null>(null)
export const userInfoProfileAtom = atom<UserProfile>({ account: '', avatar: '', nickname: '' })
/** The account came by the special entry page: its questions are inspected before they are sent. */
export const isEbgPageAtom = atom(false)
export const permissionAtom = atom<PermissionMap>({})
export const locale = persistedAtom<'zh' | 'en'>('locale', 'zh')
/** The dialog that welcomes back the user of a reopened account. */
export const backModalVisibleAtom = atom(false)
