/*
 * Answers what pages ask of the main store and passes changes of the followed keys on to every own
 * page. A write takes one of two ways: answer flags are counted per page, other keys go straight
 * to the store. Pages are told by the store's own watch and not by the request, so a change made
 * by the host reaches them as well, and an equal value tells nobody.
 */
import { FOLLOWED_KEYS } from '../../shared/channels/store'
import { logger } from '../log/logger'
import { answer, ownPage, programRoute, safeSendToWebContents, type SenderRule } from '../messages'
import { ownPages } from '../pages'
import { CONSENT_KEY, waitStatisticsSettled } from '../statistics'
import { isAnswerFlag, setAnswerFlag } from './answerFlags'
import { mainStore } from './mainStore'

const settingsPage: SenderRule = programRoute('settings', 'settings-panel')

/** Lets the own pages use the main store. Only the settings page may change the statistics consent. */
export function installStoreRequests(): void {
  // Presence decides, not the value: a stored false or null is returned as it is, and the fallback
  // serves missing keys only.
  answer('store:get', ownPage, (_request, key, fallback) => (mainStore.has(key) ? mainStore.get(key) : fallback))
  answer('store:has', ownPage, (_request, key) => mainStore.has(key))
  answer('store:set', ownPage, async (request, key, value) => {
    if (key === CONSENT_KEY && !(settingsPage(request) && (value === 'granted' || value === 'withdrawn'))) {
      throw new Error('statistics_consent_denied')
    }
    // For an ordinary key null turns into undefined, which removes the key.
    attempt('set', key, () =>
      isAnswerFlag(key) ? setAnswerFlag(request.sender, key, value) : mainStore.set(key, value ?? undefined),
    )
    if (key === CONSENT_KEY) await waitStatisticsSettled() // the page then shows what holds
  })
  for (const key of FOLLOWED_KEYS) {
    mainStore.watch(key, (value) => {
      for (const page of ownPages()) safeSendToWebContents(page, 'store:changed', key, value)
    })
  }
  answer('store:delete', ownPage, (_request, key) => {
    // Refused to the settings page too: it withdraws consent by setting a value.
    if (key === CONSENT_KEY) throw new Error('statistics_consent_denied')
    return attempt('delete', key, () => mainStore.delete(key))
  })
}

/**
 * The error is thrown on after logging, so the request fails instead of looking done.
 */
function attempt<T>(verb: 'set' | 'delete', key: string, operation: () => T): T {
  try {
    return operation()
  } catch (error) {
    logger.error(`Failed to ${verb} store value for key "${key}":`, error)
    throw error
  }
}
