import type { ExperimentRouter } from '../experiments/ExperimentRouter'
import type { StatisticsClient } from './statisticsModule'

/** What the parts of the statistics bridge share. */
export interface StatisticsState {
  client: StatisticsClient | undefined
  router: ExperimentRouter | undefined
  /** Raised at each change of identity or consent; reports that carry an older one are refused. */
  generation: number
  canCollect: boolean
}

export const createStatisticsState = (): StatisticsState => ({
  client: undefined,
  router: undefined,
  generation: 0,
  canCollect: false,
})

/** Tells later whether client and generation are still the same. */
export function rememberSession(state: StatisticsState): () => boolean {
  const { client, generation } = state
  return () => state.client === client && state.generation === generation
}
