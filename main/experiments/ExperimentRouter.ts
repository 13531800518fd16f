/*
 * Chooses between the routes "v2" and "legacy" from one feature and ties later events to that
 * choice. decide() gets the subject from the statistics client, waits for the feature list,
 * evaluates it unless the conversation already has a decision, and stores the decision under a
 * random handle; owns() and context() look that handle up again. What is kept belongs to one
 * identity generation: when decide() sees another, startAfresh() aborts the running request and
 * empties the three maps. Lookups ask for the generation anew, so old handles end even before the
 * next decision.
 */
import { createHash, randomUUID } from 'node:crypto'
import type { ChatRouteDecision } from '../../shared/channels/statistics'
import type { Configuration } from '../../shared/config/configuration'
import { isAccepted, type StatisticsClient } from '../statistics/statisticsModule'
import { resolveAllocationPhaseId } from './allocationPhase'
import { createExperimentClient, type ExperimentClient } from './ExperimentClient'

const FEATURE = 'ondrel.app.general_chat_route_830'
const REFRESH_INTERVAL = 60_000
const TIME_LIMIT = 1000

interface ExperimentContext {
  experiment_id: string
  variation_id: string
  allocation_phase_id: string
  [field: string]: unknown
}
interface Decision {
  route: 'v2' | 'legacy'
  identityGeneration: number
  context?: ExperimentContext
}
interface Handle {
  surface: string
  decision: Decision
  isExposed: boolean
}

interface RouterOptions {
  platform: string
  version: string
  configuration: Configuration['experiments']
}

/**
 * Decides over which protocol a new plain chat is answered. A page gets each decision with a handle and gives that back
 * with the events of the answer, so that they count for the experiment. Where anything fails, the route is "v2".
 */
export class ExperimentRouter {
  private experiments: ExperimentClient | undefined
  private preparation: Promise<void> | undefined
  private refreshedAt = 0
  private isClosed = false
  private identityGeneration = -1
  /**
   * A handle holds its own reference to the decision and goes on working after the decision has
   * left this map. The 51st conversation pushes out the first, which is evaluated anew when asked
   * for again.
   */
  private readonly decisions = new BoundedMap<Decision>(50)
  private readonly handles = new BoundedMap<Handle>(100)
  private readonly exposures = new BoundedMap<Promise<boolean>>(100)

  constructor(
    private readonly statistics: StatisticsClient,
    private readonly options: RouterOptions,
  ) {}

  async decide(surface: string, chatKey: string): Promise<ChatRouteDecision> {
    const { subjectId, canCollect, generation } = this.statistics.getExperimentIdentity()
    if (this.isClosed || !subjectId || !canCollect || !this.options.configuration.address) return { route: 'v2' }
    // This must come before prepare(): it drops the client, whose attributes carry the former
    // subject's id, so that a new one is built.
    if (generation !== this.identityGeneration) this.startAfresh(generation)
    this.prepare(subjectId)
    await this.preparation
    // The identity may have changed, or the router been disposed, while the list was on its way; a
    // decision for the former subject must not be stored then.
    if (!this.experiments || !this.isCurrent(generation)) return { route: 'v2' }

    const key = `${generation}:${surface}:${chatKey}`
    // A conversation keeps its decision even if a later refresh brings other features.
    const decision = this.decisions.get(key) ?? this.evaluate(this.experiments, subjectId, generation)
    this.decisions.set(key, decision)
    const handle = randomUUID()
    this.handles.set(handle, { surface, decision, isExposed: false })
    return { route: decision.route, handle }
  }

  owns(surface: string, handle: unknown): boolean {
    return this.find(surface, handle) !== undefined
  }

  /** What an event of the answer carries; `expose` first reports that the user met the experiment. */
  async context(surface: string, handle: unknown, expose: boolean): Promise<ExperimentContext | undefined> {
    const known = this.find(surface, handle)
    const context = known?.decision.context
    if (known && context && expose && !known.isExposed) known.isExposed = await this.expose(surface, known.decision)
    return context
  }

  dispose(): void {
    this.isClosed = true
    this.startAfresh(this.identityGeneration)
  }

  private isCurrent(generation: number): boolean {
    return !this.isClosed && this.statistics.getExperimentIdentity().generation === generation
  }

  private find(surface: string, handle: unknown): Handle | undefined {
    const known = typeof handle === 'string' ? this.handles.get(handle) : undefined
    return known?.surface === surface && this.isCurrent(known.decision.identityGeneration) ? known : undefined
  }

  private startAfresh(generation: number): void {
    this.experiments?.destroy()
    this.experiments = undefined
    this.preparation = undefined
    for (const map of [this.decisions, this.handles, this.exposures]) map.clear()
    this.identityGeneration = generation
  }

  private prepare(subjectId: string): void {
    if (this.experiments && Date.now() - this.refreshedAt < REFRESH_INTERVAL) return
    // Set before the answer is there, so calls within the same 60 seconds share one request and a
    // failed one isn't repeated at once. After startAfresh() there is no client, and the time
    // doesn't matter.
    this.refreshedAt = Date.now()
    this.experiments ??= this.createClient(subjectId)
    // A failure or the time limit ends the wait without an error. Evaluation goes on with the
    // features that the client already has, at first none, which gives "v2".
    this.preparation = this.experiments.refresh(TIME_LIMIT).catch(() => {})
  }

  private createClient(subjectId: string): ExperimentClient {
    const { platform, version, configuration } = this.options
    return createExperimentClient(configuration, {
      id: subjectId,
      subject_id: subjectId,
      platform,
      app_version: version,
      whitelist_subject: createHash('sha256').update(`${configuration.hashSalt}${subjectId}`).digest('hex'),
    })
  }

  private evaluate(experiments: ExperimentClient, subjectId: string, identityGeneration: number): Decision {
    const { value, source, experiment, experimentResult } = experiments.evaluate(FEATURE)
    // Whatever isn't exactly 'old' means "v2", such as a missing feature or a value of another
    // type.
    const decision: Decision = { route: value === 'old' ? 'legacy' : 'v2', identityGeneration }
    // The route follows the value alone, but a context needs more: a passthrough subject with
    // 'old' gets "legacy" and still carries no context.
    const isPart =
      (value === 'old' || value === 'new') &&
      source === 'experiment' &&
      experimentResult?.inExperiment &&
      !experimentResult.passthrough
    const phase =
      isPart && experiment
        ? resolveAllocationPhaseId(experiments.features()[`${FEATURE}.__allocation_phase`], experiment)
        : undefined
    // Without a phase there is no context. That is why bucket_version can be a plain 0 below:
    // resolveAllocationPhaseId() gives no phase for any other version.
    if (phase === undefined || !experiment || !experimentResult) return decision
    return {
      ...decision,
      context: {
        context_version: 'experiment-context-v1',
        feature_key: FEATURE,
        experiment_id: experiment.key,
        variation_id: String(experimentResult.variationId),
        allocation_phase_id: phase,
        configuration_version: null,
        bucket_version: 0,
        subject_type: 'account',
        experiment_subject_id: subjectId,
        assignment_reason: 'randomized',
        assignment_source: 'live',
        exposure_point: 'feature_used',
      },
    }
  }

  /** Once for each experiment and variation; a failed report is made again at the next send. */
  private async expose(surface: string, { context, identityGeneration }: Decision): Promise<boolean> {
    if (!context) return false
    const { experiment_id, allocation_phase_id, variation_id } = context
    const key = JSON.stringify([identityGeneration, experiment_id, allocation_phase_id, variation_id])
    const report =
      this.exposures.get(key) ?? this.statistics.trackExperimentExposure(surface, context).then(isAccepted, () => false)
    // The promise is stored before it settles, so events that come meanwhile join the running
    // report.
    this.exposures.set(key, report)
    const isExposed = await report
    if (!isExposed) this.exposures.delete(key)
    return isExposed
  }
}

/** Forgets its oldest entry when it grows past its size. */
class BoundedMap<Value> extends Map<string, Value> {
  /**
   * super() gets no entries, as Map's constructor would pass them to set() while `limit` isn't
   * assigned yet.
   */
  constructor(private readonly limit: number) {
    super()
  }

  override set(key: string, value: Value): this {
    super.set(key, value)
    // Map keeps the order of first insertion, and setting a known key again doesn't move it, so a
    // repeated decide() doesn't make a conversation younger.
    const [oldest] = this.keys()
    if (this.size > this.limit && oldest !== undefined) this.delete(oldest)
    return this
  }
}
