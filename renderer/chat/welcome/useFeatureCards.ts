/*
 * Supplies the feature cards and renews them in the background. Two reads start together on mount,
 * one from the host's store and one from the service, and isSettled settles their race.
 */
import { useEffect, useState } from 'react'
import { ask } from '../../shell/host'
import { DEFAULT_FEATURE_CARDS, type FeatureCard, toFeatureCards } from './featureCardList'
import { getHomeConfig } from './welcomeApi'

const CACHE = 'featureCards'

/** The built-in cards at once, then those of the last time, then the service's. */
export function useFeatureCards(): FeatureCard[] {
  const [cards, setCards] = useState(() => toFeatureCards(DEFAULT_FEATURE_CARDS))
  useEffect(() => {
    let isSettled = false
    const showKept = async (): Promise<void> => {
      const kept = await ask('store:get', CACHE)
      // A kept list that arrives after the service's would be older, so it is dropped.
      if (!isSettled && Array.isArray(kept) && kept.length > 0) setCards(kept as FeatureCard[])
    }
    const showNewest = async (): Promise<void> => {
      const configs = (await getHomeConfig('homeSmartAgentRecommendations'))?.configs
      if (isSettled || !configs) return
      // Set before the cards are shown and stored, so that a slower read of the store can't undo
      // them.
      isSettled = true
      const newest = toFeatureCards(configs)
      setCards(newest)
      await ask('store:set', CACHE, newest)
    }
    // what stands there stays
    showKept().catch((error: unknown) => console.warn('The kept cards were not read', error))
    showNewest().catch((error: unknown) => console.warn('The cards were not renewed', error))
    // After unmounting, late answers are ignored as well.
    return () => void (isSettled = true)
  }, [])
  return cards
}
