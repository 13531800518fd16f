import type { Call } from '../http/Call'

/** An address of this service that came as Base64 text; nothing when it leads elsewhere. */
export function ownAddress(call: Call, encoded: string): string | undefined {
  const address = Buffer.from(encoded, 'base64').toString()
  return URL.canParse(address) && new URL(address).origin === call.origin ? address : undefined
}
