/*
 * Finds the phase in two steps: the experiment's own phase counts if it is a plain decimal number
 * or a UUID, otherwise the companion's does, provided that its protocol, experiment, coverage and
 * weights agree with the experiment. A mismatch or a bucketVersion other than 0 gives undefined,
 * and the router then adds no experiment context.
 */
import type { Experiment, Feature } from './ExperimentClient'

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[1-5][0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i
/**
 * '0' and '12' fit, '03' doesn't.
 */
const DECIMAL = /^(0|[1-9]\d*)$/

interface AllocationPhase {
  protocolVersion?: unknown
  experimentId?: unknown
  allocationPhaseId?: unknown
  coverage?: unknown
  weights?: unknown
}

/** The phase of an experiment's allocation. Older experiments tell it through a companion feature that must match them. */
export function resolveAllocationPhaseId(companion: Feature | undefined, experiment: Experiment): string | undefined {
  const { key, phase, bucketVersion = 0, coverage = 1, variations } = experiment
  if (bucketVersion !== 0) return undefined
  if (typeof phase === 'string' && (DECIMAL.test(phase) || UUID.test(phase))) return phase

  const described = companion?.defaultValue as AllocationPhase | null | undefined
  const id = described?.allocationPhaseId
  if (described?.protocolVersion !== 1 || described.experimentId !== key || described.coverage !== coverage) return
  // An id beyond 2^53 - 1 is refused, since as a number it could no longer be told from its
  // neighbours.
  if (typeof id !== 'string' || !DECIMAL.test(id) || !Number.isSafeInteger(Number(id))) return
  if (!Array.isArray(described.weights) || described.weights.length !== variations.length) return
  // Equal shares when the experiment names none: two variations give 0.5 each. If it names fewer
  // weights than variations, the missing ones compare with NaN below, which never fits.
  const weights = experiment.weights ?? variations.map(() => 1 / variations.length)
  const isSame = (described.weights as { variationId?: unknown; weight?: unknown }[]).every(
    (entry, index) =>
      entry?.variationId === String(index) &&
      typeof entry.weight === 'number' &&
      Math.abs(entry.weight - (weights[index] ?? Number.NaN)) <= 1e-12,
  )
  return isSame ? id : undefined
}
