/** Answers of the older protocol. */
export {
  aggregateAllToolFrame,
  type AllToolGroup,
  appendTraceSourceFrame,
  getTraceSourceType,
  type TraceSourceType,
} from './fences'
export { createLegacyAnswer, type LegacyAnswer, type LegacyEnd, readLegacyFrame } from './readLegacyFrame'
