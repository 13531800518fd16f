import { parseWithoutNulls } from '../../shared/nulls'
import type { Ending } from '../Ending'
import { errorText, RTC_ERROR_CODES, RtcError } from '../errors'
import type { LogUploader } from '../log/Logger'
import type { AppConfigAnswer, DispatchAnswer, LogUploadBatch } from '../types/protocol'
import { askToSign, signedPairs, type SignFunction } from './signing'

const TIME_LIMIT = 10_000

interface Options {
  sdkAppId: string
  userId: string
  userSig?: string
  onCustomSignParam?: SignFunction
  extendInfo?: { location?: string }
  /** Whether servers without a scheme are reached over TLS. */
  ssl: boolean
}

const FAILURES: Partial<Record<number, [code: number, text: string]>> = {
  401: [RTC_ERROR_CODES.AUTHORIZATION_FAILED, 'Authorization failed'],
  404: [RTC_ERROR_CODES.GET_SERVER_NODE_FAILED, '404'],
  408: [RTC_ERROR_CODES.REQUEST_TIMEOUT, 'request timeout'],
}

/** The three web requests of a client. Queries carry the private key and the application's pairs: no error names them. */
export class RtcServerApi implements LogUploader {
  /** The server that answered last, which takes the logs. */
  private base = ''
  private privateKey = ''

  constructor(private options: Options) {}

  get appKey() {
    return this.options.sdkAppId
  }

  getAppConfig(server: string, privateKey: string, stay: Ending) {
    this.privateKey = privateKey || this.privateKey
    const query = [['appId', this.options.sdkAppId], ...this.place(privateKey)]
    return this.get<AppConfigAnswer>(server, '/api/v1/app/config/get', query, stay)
  }

  getWsUrl(roomId: string, server: string, privateKey: string, stay: Ending) {
    const query = [['mucNum', roomId], ...this.place(privateKey)]
    return this.get<DispatchAnswer>(server, '/api/v1/dispatch/get-can-use', query, stay)
  }

  private place(privateKey: string) {
    const { location } = this.options.extendInfo ?? {}
    return [...(location ? [['location', location]] : []), ...(privateKey ? [['privateKey', privateKey]] : [])]
  }

  private async get<Data>(server: string, path: string, query: string[][], stay: Ending): Promise<Data> {
    this.base = /https?:\/\//.test(server) ? server : `${this.options.ssl ? 'https' : 'http'}://${server}`
    const address = this.base + path
    const request = await this.sign(query)
    const calling = new AbortController()
    const forget = stay.whenOver(() => calling.abort())
    let isLate = false
    const timer = setTimeout(() => {
      isLate = true
      calling.abort()
    }, TIME_LIMIT)
    const where = `${path}?${query[0]![0]}`
    try {
      const { headers } = request
      const response = await fetch(address + request.query, { headers, signal: calling.signal }).catch(() => {
        // the browser's own text may hold the whole address
        throw new Error('no answer')
      })
      if (!response.ok) throw failure(response.status, where)
      const { data } = parseWithoutNulls(await response.text()) as { data?: Data }
      if (!data) throw failure(response.status, where)
      return data
    } catch (error) {
      throw new Error(`${address}: ${errorText(isLate ? failure(408, where) : error)}`, { cause: error })
    } finally {
      clearTimeout(timer)
      forget()
    }
  }

  /** Headers and query text of a request; the signing function is asked anew for each. */
  private async sign(pairs: string[][]) {
    const { sdkAppId, userId, userSig = '', onCustomSignParam } = this.options
    const headers: Record<string, string> = { 'Content-Type': 'application/json', appKey: sdkAppId }
    const query = pairs.map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
    if (onCustomSignParam) {
      const params = await askToSign(onCustomSignParam)
      const signed = signedPairs(params, 'getHeader')
      Object.assign(headers, params.getHeader ? Object.fromEntries(signed) : { userId })
      // the application has signed these as they stand
      query.unshift(...signedPairs(params, 'getQuery').map(([name, value]) => `${name}=${value}`))
    } else Object.assign(headers, { Authorization: userSig, userId })
    return { headers, query: query.length > 0 ? `?${query.join('&')}` : '' }
  }

  /** Takes collected logs; without a server that was asked before, there is no place for them. */
  async upload(batch: LogUploadBatch): Promise<unknown> {
    if (!this.base) return undefined
    const { headers, query } = await this.sign(this.place(this.privateKey))
    const body = JSON.stringify(batch)
    const response = await fetch(`${this.base}/api/v1/logging/collect/list${query}`, {
      method: 'POST',
      headers,
      body,
      // outlives a page that closes, for which browsers allow 64 KB
      keepalive: body.length < 30_000,
    })
    if (!response.ok) throw new RtcError({ code: response.status, message: response.statusText })
    return response.json()
  }
}

function failure(status: number, where: string) {
  const [code, text] = FAILURES[status] ?? [RTC_ERROR_CODES.SERVER_UNKNOWN_ERROR, 'Server unknown error']
  return new RtcError({ code, message: `${text}: ${where}` })
}
