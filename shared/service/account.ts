import type { LoginSession } from '../channels/session'
import type { UpdateInfo } from '../channels/update'
import { endpoint } from './endpoint'
import type { CaptchaResult } from './outsideScripts'

export type { LoginSession, UpdateInfo }

/** Parameters of the captcha widget. `success` false puts the widget into its offline mode. */
export interface CaptchaParams {
  gt: string
  challenge: string
  success: boolean | number
  new_captcha: boolean
}

/** Proof of a solved captcha as requests carry it: the security code is Base64 text, empty when there was none. */
export type EncodedCaptchaResult = Required<CaptchaResult>

export const signIn = {
  captcha: endpoint<{ answer: CaptchaParams }>('GET', 'zidezeze-laptop/plug/validate'),
  password: endpoint<{
    body: EncodedCaptchaResult & { accountName: string; accountPwd: string }
    answer: LoginSession
  }>('POST', 'zidezeze-laptop/login/check-account', 'multipart'),
  sendSmsCode: endpoint<{ body: EncodedCaptchaResult & { mobile: string; countryCode: string } }>(
    'POST',
    'zidezeze-laptop/login/mobile/send-verify-code',
    'multipart',
  ),
  smsCode: endpoint<{ body: { mobile: string; verifyCode: string; countryCode: string }; answer: LoginSession }>(
    'POST',
    'zidezeze-laptop/login/phone-quick-login',
    'multipart',
  ),
  /** `fd`: the device's key going out, the key to poll with coming back. `img` is an image source. */
  qrCode: endpoint<{ query: { fd: string }; answer: { img: string; fd: string } }>(
    'POST',
    'zidezeze-laptop/login/scan/qrcode',
  ),
  /** Fails until the phone app has confirmed the code. */
  qrConfirmation: endpoint<{ query: { fd: string }; answer: LoginSession }>('POST', 'zidezeze-laptop/login/scan/uids'),
}

export interface SignInState {
  /** 0: not signed in; 2 and 4: signed in. */
  status: number
  /** 13 marks the special entry page. */
  spe?: number | string
  /** Base64 text on the wire. */
  mobile?: string
}

export interface UserProfile {
  /** The phone number or e-mail that the user signs in with. */
  account: string
  avatar: string
  nickname: string
}

export interface AccountRecord {
  uid: number | string
  [field: string]: unknown
}

export interface UserInfoResponse {
  /** 1: accepted. A present 0 or false means that the agreement must be shown first. */
  userAgreement?: number | boolean
  userInfo?: AccountRecord
  avatar?: string
  userProfile?: UserProfile
}

export const PERMISSIONS = [
  'deep_r7_visible_web',
  'ai_read_bot',
  'deep_report',
  'accountType',
  'ondrel_think_pattern_auto_gray',
  'ondrel_memory_gray',
] as const
export type PermissionMap = Partial<Record<(typeof PERMISSIONS)[number], unknown>>

export interface MemorySwitchStatus {
  /** Memory as a whole. */
  enable: boolean
  /** Remember the history of conversations. */
  chatHistoryEnable: boolean
  /** Suggestions made from memory. */
  promptEnable: boolean
}

/** The catalogue of task memories; each level names itself by `value`. */
export interface TaskMemoryConfig {
  tasks: { value: string; scenes: { value: string; intents: { value: string; name: string }[] }[] }[]
}

export const account = {
  signInState: endpoint<{ answer: SignInState }>('GET', 'zidezeze/checkUserV2'),
  userInfo: endpoint<{ answer: UserInfoResponse }>('GET', 'zidezeze/userInfo'),
  acceptAgreement: endpoint('POST', 'zidezeze/userAgreement'),
  permissions: endpoint<{ body: { permissions: readonly string[] }; answer: PermissionMap }>(
    'POST',
    'zidezeze/permissions',
  ),
  watermark: endpoint<{ answer: { watermark: string } }>('GET', 'zidezeze/user/watermark'),
  memorySwitches: endpoint<{ answer: MemorySwitchStatus }>(
    'GET',
    'zidezeze-laptop/longTermMemory/savedMemory/user/switch',
  ),
  memorySuggestions: endpoint<{ answer: unknown[] }>('GET', 'zidezeze/longTermMemory/personalizedPrompts/user/recent'),
  taskMemoryConfig: endpoint<{ answer: TaskMemoryConfig }>('GET', 'zidezeze/longTermMemory/taskMemory/config'),
}

/** Deleting an account and bringing it back. */
export const accountEnd = {
  /** `status`: 0 the account owns no agent interfaces, 1 unknown, 2 it owns some. */
  check: endpoint<{ answer: { status: number } }>('POST', 'zidezeze/delete/check'),
  sendSmsCode: endpoint<{ body: EncodedCaptchaResult }>('POST', 'zidezeze/delete/sendVerifyCode', 'form'),
  submit: endpoint<{ query: { verifyCode: string } }>('POST', 'zidezeze/delete/submitDelete'),
  recover: endpoint('POST', 'zidezeze/delete/recover'),
}

/** A suspended account's road back. The state comes as a business code: see `APPEAL_CODE`. */
export const appeal = {
  status: endpoint<{ answer: string }>('POST', 'zidezeze/userStatus'),
  submit: endpoint<{ query: { userFeedback: string } }>('POST', 'zidezeze/updateFeedback'),
}

export const APPEAL_CODE = { underAppeal: 98001, notAppealed: 98002, appealFailed: 98003, notSuspended: 98004 } as const

/** Fields that hold empty text count as unset; unknown ones travel back unchanged. */
export interface ProfileRecord extends Partial<UserProfile> {
  /** "YYYY-MM-DD" */
  birthday?: string
  /** Region codes, joined by commas. */
  location?: string
  [field: string]: unknown
}

export interface Area {
  label: string
  enLabel: string
  value: string
  children?: Area[]
}

export const profile = {
  read: endpoint<{ answer: ProfileRecord }>('GET', 'zidezeze/user/profile'),
  /** Picture addresses to choose from. */
  avatars: endpoint<{ answer: string[] }>('GET', 'zidezeze/user/profile/allAvatarList'),
  areas: endpoint<{ query: { langType: 'zh_CN' | 'en_US' }; answer: Area[] }>('GET', 'zidezeze/api/address/list'),
  /** `avatar` is a new picture file, `avatarUrl` the address of a picked one. */
  update: endpoint<{ body: { [field: string]: string | File }; answer: UserProfile }>(
    'PUT',
    'zidezeze/user/profile/update',
    'multipart',
  ),
}

export interface UserFeedback {
  preset_title: string
  preset_detail: string
  /** Addresses of the attached pictures. */
  urlList: string[]
}

export const product = {
  updateNotice: endpoint<{ answer: UpdateInfo }>('GET', 'zidezeze-laptop/versionNotice'),
  feedback: endpoint<{ body: UserFeedback }>('POST', 'zidezeze-laptop/workorder/feedback/commit'),
  feedbackWithoutAccount: endpoint<{ body: UserFeedback }>('POST', 'zidezeze-laptop/workorder/feedback/nologin-commit'),
}
