/** Which requests carry the identity of the signed-in user. */
import { isOnHost } from '../../shared/config/hosts'

const loopback = ['localhost', '127.0.0.1', '[::1]']

interface ServiceHosts {
  hosts: readonly string[]
  /** Only for the development set: elsewhere the identity never travels in the clear. */
  allowPlain: boolean
}

export function isServiceRequest(address: string, { hosts, allowPlain }: ServiceHosts): boolean {
  if (!isOnHost(address, hosts)) return false
  return allowPlain || /^(https|wss):/i.test(address) || loopback.includes(new URL(address).hostname)
}

/** An address of the file storage that brings its own right; it refuses requests that carry another. */
export function isPresignedAddress(address: string): boolean {
  return [...new URL(address).searchParams.keys()].some((key) =>
    /signature|credential|x-oss-|x-amz-|ossaccesskeyid/i.test(key),
  )
}

type Headers<Value> = Record<string, Value>

const sameName = (name: string) => (other: string) => other.toLowerCase() === name.toLowerCase()

export const getHeader = (headers: Headers<string>, name: string): string | undefined =>
  headers[Object.keys(headers).find(sameName(name)) ?? name]

/** A copy without the named headers, in whatever letter case they stand. */
export function withoutHeaders<Value>(headers: Headers<Value>, names: readonly string[]): Headers<Value> {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => !names.some(sameName(name))))
}

export interface CrossOriginGrant {
  origin: string
  headers: string
}

/** The service doesn't know pages that run from a file; the host answers for it that they may read. */
export function grantAccess(headers: Headers<string[]>, { origin, headers: allowed }: CrossOriginGrant) {
  const kept = Object.entries(headers).filter(([name]) => !/^(access-control-allow-|vary$)/i.test(name))
  const vary = Object.entries(headers).flatMap(([name, values]) => (/^vary$/i.test(name) ? values : []))
  return {
    ...Object.fromEntries(kept),
    'Access-Control-Allow-Origin': [origin],
    'Access-Control-Allow-Credentials': ['true'],
    'Access-Control-Allow-Methods': ['GET, POST, PUT, DELETE, OPTIONS'],
    'Access-Control-Allow-Headers': [allowed],
    Vary: [[...vary, 'Origin'].join(', ')],
  }
}
