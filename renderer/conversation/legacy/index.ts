/** Answers of the older protocol. */
export { createLegacyAnswer, type LegacyAnswer, type LegacyEnd } from './legacyAnswer'
export { readLegacyFrame } from './readLegacyFrame'
export { goesOnAlone } from './reportFrame'
export { flattenSearchSources, joinDeskToolNames, type ThinkPeriod } from './thinkPeriods'
