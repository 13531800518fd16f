/** Answers of the older protocol. */
export {
  aggregateAllToolFrame,
  type AllToolGroup,
  appendTraceSourceFrame,
  getTraceSourceType,
  type TraceSourceType,
} from './fences'
export { createLegacyAnswer, type LegacyAnswer, type LegacyEnd } from './legacyAnswer'
export { readLegacyFrame } from './readLegacyFrame'
export { flattenSearchSources, joinDeskToolNames, type ThinkPeriod } from './thinkPeriods'
