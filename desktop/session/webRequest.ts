/*
 * Keeps at most one listener for each hook, with its address filter, and calls `onChange` whenever
 * one is set or removed. `wanted` turns the filters of the named hooks into Chromium's patterns,
 * which may be wider than the filters. `ask` and `tell` therefore match each address against the
 * filter again before they call a listener, the first waiting for an answer and the second not.
 */
import type { WebRequestFilter } from 'electron'
import { leaveOut, matchesAddress, toWildcards } from './addressPatterns'

/** What listeners may answer, over all hooks. */
interface HookAnswer {
  cancel?: boolean
  redirectURL?: string
  requestHeaders?: Record<string, string | string[]>
  responseHeaders?: Record<string, string | string[]>
  statusLine?: string
}
export interface RequestDetails {
  url: string
  [detail: string]: unknown
}
type HookListener = (details: RequestDetails, callback: (answer: HookAnswer) => void) => void
type Hook = { filter: WebRequestFilter; listener: HookListener }
/**
 * The public fields that begin with "on". The private `onChange` isn't among them, as `keyof`
 * leaves private members out.
 */
export type HookName = Exclude<
  { [Name in keyof WebRequest]: Name extends `on${string}` ? Name : never }[keyof WebRequest],
  never
>

const ALL: WebRequestFilter = { urls: ['<all_urls>'] }

/** One listener a hook: a second call replaces the first, null removes it. */
export class WebRequest {
  private readonly hooks = new Map<HookName, Hook>()

  constructor(private readonly onChange: () => void) {}

  onBeforeRequest = this.hook('onBeforeRequest')
  onBeforeSendHeaders = this.hook('onBeforeSendHeaders')
  onSendHeaders = this.hook('onSendHeaders')
  onHeadersReceived = this.hook('onHeadersReceived')
  onResponseStarted = this.hook('onResponseStarted')
  onBeforeRedirect = this.hook('onBeforeRedirect')
  onCompleted = this.hook('onCompleted')
  onErrorOccurred = this.hook('onErrorOccurred')

  private hook(name: HookName) {
    return (filter: WebRequestFilter | HookListener | null, listener?: HookListener | null): void => {
      // A function or null in first place is the listener itself; otherwise the first argument is
      // a filter and the second the listener. A filter without a listener removes the hook too.
      const called = typeof filter === 'function' || filter === null ? filter : listener
      if (called)
        this.hooks.set(name, { filter: typeof filter === 'object' && filter ? filter : ALL, listener: called })
      else this.hooks.delete(name)
      // Comes after the map has changed, so that `wanted` already gives the new patterns.
      this.onChange()
    }
  }

  /** What these hooks want to see, in Chromium's patterns. Without `exactly` they may take in what was excluded. */
  wanted(names: HookName[], exactly: boolean): string[] {
    const patterns = names.flatMap((name) => {
      // A hook without a listener adds no pattern.
      const { urls = [], excludeUrls = [] } = this.hooks.get(name)?.filter ?? {}
      return exactly ? excludeUrls.reduce(leaveOut, toWildcards(urls)) : toWildcards(urls)
    })
    return [...new Set(patterns)]
  }

  /** Waits for the listener's answer; without a listener nothing is changed. */
  ask(name: HookName, details: RequestDetails): Promise<HookAnswer> {
    const listener = this.listenerFor(name, details.url)
    if (!listener) return Promise.resolve({})
    // Stays pending until the listener calls back. Only its first answer counts, and an error it
    // throws at once rejects the promise.
    return new Promise((resolve) => listener(details, (answer) => resolve(answer ?? {})))
  }

  tell(name: HookName, details: RequestDetails): void {
    this.listenerFor(name, details.url)?.(details, () => {})
  }

  private listenerFor(name: HookName, url: string): HookListener | undefined {
    const hook = this.hooks.get(name)
    if (!hook || !matchesAddress(hook.filter.urls, url)) return undefined
    // An exclusion wins over a match in `urls`.
    return hook.filter.excludeUrls?.length && matchesAddress(hook.filter.excludeUrls, url) ? undefined : hook.listener
  }
}
