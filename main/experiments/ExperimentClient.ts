/**
 * A small client for the feature service. It fetches the feature list and decides here, so that nothing about the user
 * leaves the machine:
 *
 *     GET <address>/features?client=<client key>
 *     { "features": { "<name>": { "defaultValue": …, "rules": [{ "audience": { "platform": ["windows"] }, "value": … },
 *                                                              { "experiment": { … } }] } } }
 *
 * The first rule whose audience fits decides; one with an experiment only for subjects within its coverage.
 */
import { createHash } from 'node:crypto'
import type { Configuration } from '../../shared/config/configuration'
import { parseWithoutNulls, withGaps } from '../../shared/nulls'

export interface Experiment {
  key: string
  phase?: string
  bucketVersion?: number
  /** Share of the subjects that take part, from 0 to 1. */
  coverage?: number
  /** Shares of the variations; equal when absent. */
  weights?: number[]
  variations: unknown[]
  /** Subjects get their variation without being part of the experiment. */
  passthrough?: boolean
}
interface Rule {
  /** For each attribute the values that it may have. */
  audience?: Record<string, string[]>
  value?: unknown
  experiment?: Experiment
}
export interface Feature {
  defaultValue?: unknown
  rules?: Rule[]
}
export interface Evaluation {
  value: unknown
  source: 'unknown' | 'default' | 'rule' | 'experiment'
  experiment?: Experiment
  experimentResult?: { inExperiment: boolean; passthrough: boolean; variationId: number }
}

export interface ExperimentClient {
  /** Resolves after the time limit at the latest; the features then stay as they were. */
  refresh(timeLimit: number): Promise<void>
  evaluate(feature: string): Evaluation
  features(): Record<string, Feature>
  destroy(): void
}

export function createExperimentClient(
  { address, clientKey }: Pick<Configuration['experiments'], 'address' | 'clientKey'>,
  attributes: { id: string; [name: string]: string },
  fetch: typeof globalThis.fetch = globalThis.fetch,
): ExperimentClient {
  if (!isServiceAddress(address) || !/^[A-Za-z0-9_-]{1,128}$/.test(clientKey)) {
    throw new Error('experiment_configuration_invalid')
  }
  const source = `${address.replace(/\/$/, '')}/features?client=${clientKey}`
  let request = new AbortController()
  let features: Record<string, Feature> = {}

  return {
    async refresh(timeLimit) {
      const running = new AbortController()
      request = running
      const limit = setTimeout(() => running.abort(), timeLimit)
      try {
        const answer = await fetch(source, { signal: running.signal, redirect: 'error' })
        if (!answer.ok) throw new Error(`experiment_service_status_${answer.status}`)
        const list = parseWithoutNulls(await answer.text()) as { features?: Record<string, Feature> }
        features = list.features ?? {}
      } finally {
        clearTimeout(limit)
      }
    },
    evaluate: (name) => evaluateFeature(features[name], attributes),
    features: () => features,
    destroy: () => request.abort(),
  }
}

function isServiceAddress(address: string): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, username, password, search, hash } = new URL(address)
  return protocol === 'https:' && !username && !password && !search && !hash
}

function evaluateFeature(feature: Feature | undefined, attributes: { id: string; [name: string]: string }): Evaluation {
  if (!feature) return { value: undefined, source: 'unknown' }
  for (const { audience = {}, value, experiment } of feature.rules ?? []) {
    const fits = Object.entries(audience).every(([name, values]) => values.includes(attributes[name] ?? ''))
    if (!fits) continue
    if (!experiment) return { value, source: 'rule' }
    const variationId = chooseVariation(experiment, attributes.id)
    if (variationId === undefined) continue
    const { passthrough = false, variations } = experiment
    const experimentResult = { inExperiment: true, passthrough, variationId }
    return { value: withGaps(variations)[variationId], source: 'experiment', experiment, experimentResult }
  }
  return { value: feature.defaultValue, source: 'default' }
}

/** The same subject always gets the same variation, and leaves it only when coverage or weights change. */
function chooseVariation({ key, coverage = 1, weights, variations }: Experiment, subject: string): number | undefined {
  const shares = weights ? withGaps(weights) : withGaps(variations).map((_one, _index, all) => 1 / all.length)
  const place = createHash('sha256').update(`${key}:${subject}`).digest().readUIntBE(0, 6) / 2 ** 48
  let start = 0
  for (const [index, share = 0] of shares.entries()) {
    if (place >= start && place < start + share * coverage) return index
    start += share
  }
  return undefined
}
