/*
 * Collects the pages of one query into a growing list and tells whether it is loading, failed or
 * ready. The hook doesn't fetch by itself: the component calls `loadMore`, for the first page as
 * well.
 */
import { useEffect, useRef, useState } from 'react'
import type { BotMarketItem } from '../../shared/service/agents'
import { type AgentQuery, append, loadAgentPage } from './agentPages'

interface AgentList {
  items: BotMarketItem[]
  recommended: BotMarketItem[]
  hasMore: boolean
  state: 'loading' | 'failed' | 'ready'
}
/**
 * `hasMore` starts as true because `loadMore` does nothing without it.
 */
const nothing: AgentList = { items: [], recommended: [], hasMore: true, state: 'loading' }

/** One list of agents that grows as the user reads on. Give the component that shows it a key of the query. */
export function useAgentList(query: AgentQuery) {
  const [list, setList] = useState(nothing)
  const pages = useRef(0)
  // A ref, since two calls before the next render would both read the same old state and fetch the
  // page twice.
  const isLoading = useRef(false)
  const isLeft = useRef(false)

  const loadMore = async (): Promise<void> => {
    if (isLoading.current || !list.hasMore) return
    isLoading.current = true
    setList((known) => ({ ...known, state: 'loading' }))
    try {
      // `pages` counts only pages that arrived, so a call after a failure asks for the same page
      // again.
      const page = await loadAgentPage(query, pages.current + 1)
      if (isLeft.current) return
      const isFirst = pages.current++ === 0
      setList(({ items, recommended }) => ({
        items: append(items, page.items),
        recommended: isFirst ? (page.recommended ?? []) : recommended,
        hasMore: page.hasMore,
        state: 'ready',
      }))
    } catch (error) {
      console.warn('The agents were not loaded', error)
      if (!isLeft.current) setList((known) => ({ ...known, state: 'failed' }))
    } finally {
      isLoading.current = false
    }
  }
  useEffect(() => {
    // Set anew on each mount, because React's strict mode runs the cleanup once and mounts again
    // with the same refs.
    isLeft.current = false
    return () => void (isLeft.current = true)
  }, [])
  return { ...list, loadMore }
}
