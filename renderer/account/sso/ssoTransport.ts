import { parseWithoutNulls } from '../../../shared/nulls'

/**
 * The requests of the sign-on site. It has two sets of them, and fixes which fields travel where; this client takes
 * them as they are.
 */
export type SsoFields = Record<string, unknown>
export type SsoLanguage = 'zh' | 'en'

/** Every answer of the site. `code` 0 is success. */
export interface SsoEnvelope {
  code: number
  desc?: string
  data?: unknown
  /** False in the failures that the library itself reports. */
  flag?: boolean
}

interface SsoRequest {
  path: string
  method?: 'post'
  isJson?: boolean
  /** The fields as this set names them. */
  rename?: (fields: SsoFields) => SsoFields
}

const form = (path: string): SsoRequest => ({ path, method: 'post' })

const inBoth = {
  ifCaptcha: { path: '/login/if-captcha' },
  getUserInfo: { path: '/login/get-user' },
  logout: { path: '/login/do-logout' },
}
const chinese = {
  ...inBoth,
  geeCaptcha: { path: '/login/gee-captcha' },
  login: form('/login/check-account'),
  mobileLogin: form('/login/phone-quick-login'),
  getMobileCode: form('/mobile/send-verify-code'),
  checkPhone: form('/login/phone/check'),
  registerByMobile: form('/login/phone-quick-register'),
  getForgetMobileCode: form('/forget/mobile/send-verify-code'),
  getForgetEmailCode: form('/forget/email/send-verify-code'),
  getRegisterEmailCode: form('/register/email/send-verify-code'),
  forget: form('/login/password/reset'),
  loginpwd: form('/login/password/set'),
}
const english = {
  ...inBoth,
  geeCaptcha: { path: '/login/gee-en-captcha' },
  login: { path: '/login/check-account' },
  registerByEmail: { path: '/login/email-quick-register', method: 'post', isJson: true },
  getForgetMobileCode: { path: '/mobile/send-verify-code' },
  getForgetEmailCode: { path: '/email/send-verify-code', rename: (fields) => ({ ...fields, type: 2 }) },
  getRegisterEmailCode: { path: '/email/send-verify-code', rename: (fields) => ({ ...fields, type: 1 }) },
  forget: {
    path: '/login/pd/set',
    rename: ({ pCode, repassword, phoneNum, email, countryCode }) => ({
      code: pCode,
      pd: repassword,
      account: phoneNum || email,
      countryCode,
    }),
  },
} satisfies Record<string, SsoRequest>

export type SsoRequestName = keyof typeof chinese | keyof typeof english

/** Shared by all clients of the page. */
export const ssoState: { base: string; language: SsoLanguage } = { base: '', language: 'zh' }

export const ssoFailure = (desc: string): SsoEnvelope => ({ code: -1, desc, data: '', flag: false })

const queryOf = (fields: SsoFields): string => {
  const given = Object.entries(fields).filter(([, value]) => value !== undefined && value !== null)
  return new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString()
}

function send({ path, method, isJson }: SsoRequest, fields: SsoFields): Promise<Response> {
  // the time keeps answers out of the cache
  if (!method) return fetch(`${ssoState.base}${path}?${queryOf(fields)}&_=${Date.now()}`)
  const type = isJson ? 'application/json' : 'application/x-www-form-urlencoded'
  const body = isJson ? JSON.stringify(fields) : queryOf(fields)
  return fetch(ssoState.base + path, {
    method: 'POST',
    headers: { 'Content-Type': type },
    ...(Object.keys(fields).length > 0 && { body }),
  })
}

/** Resolves an answer with code 0. Rejects with any other answer, or with the text of one that isn't from the site. */
export async function ssoTransport(name: SsoRequestName, fields: SsoFields = {}): Promise<SsoEnvelope> {
  const requests: Partial<Record<SsoRequestName, SsoRequest>> = ssoState.language === 'en' ? english : chinese
  const request = requests[name]
  if (!request) throw ssoFailure(`"${name}" is not offered in this language`)

  const response = await send(request, request.rename?.(fields) ?? fields)
  const text = await response.text()
  if (response.status !== 200) throw text
  let envelope: SsoEnvelope
  try {
    envelope = parseWithoutNulls(text) as SsoEnvelope
  } catch (error) {
    throw { code: -1, data: error, msg: JSON.stringify(error) }
  }
  if (envelope.code !== 0) throw envelope
  return envelope
}
