import { askToSign, signedPairs, type SignFunction } from '../server/signing'

export interface AddressOptions {
  roomId: string
  userId: string
  appId: string
  userSig?: string
  privateKey?: string
  extendInfo?: { location?: string }
  onCustomSignParam?: SignFunction
}

/** The address of one connection attempt: it carries the signature, so it never goes into a log. */
export async function socketAddress(base: string, options: AddressOptions) {
  const { roomId, userId, appId, userSig = '', privateKey, extendInfo, onCustomSignParam } = options
  const pairs = [
    ['roomNum', roomId],
    ['userId', userId],
    ['appKey', appId],
    ...(privateKey ? [['privateKey', privateKey]] : []),
    ...(extendInfo?.location ? [['location', extendInfo.location]] : []),
    ...(onCustomSignParam ? [] : [['Authorization', userSig]]),
  ].map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
  if (onCustomSignParam) {
    const params = await askToSign(onCustomSignParam)
    // the application has signed these as they stand
    for (const [name, value] of [...signedPairs(params, 'getHeader'), ...signedPairs(params, 'getQuery')])
      pairs.push(`${name}=${value}`)
  }
  return `${base}/pemra?${pairs.join('&')}`
}
