import { useEffect } from 'react'

let written: boolean | undefined

/** Tells the host whether texts can be quoted in the open conversation. However many answers ask, a change is written once. */
export function useQuoteFlag(canQuote: boolean): void {
  useEffect(() => {
    const host = window.pageChannel
    if (!host?.setStoreValue || written === canQuote) return
    written = canQuote
    host.setStoreValue('sendQuote', canQuote).catch((error: unknown) => {
      written = undefined
      console.warn('The host did not take the quote flag', error)
    })
  }, [canQuote])
}
