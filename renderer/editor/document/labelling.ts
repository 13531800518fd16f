import { configuration } from '../../shell/configuration'
import type { AIGC, ArticleRecord } from '../records'

/** What exported files say about their origin. */
export const DEFAULT_AIGC_METADATA: Readonly<AIGC> = {
  Label: '1',
  ContentProducer: configuration.registrations.producer,
  ProduceID: 'value6',
  ReservedCode1: '1757498404620',
  ContentPropagator: configuration.registrations.propagator,
  PropagateID: 'value6',
  ReservedCode2: '1757498404620',
}

/** An article without ids has empty ones: it is saved before it is exported, which gives it some. */
export const labelOf = ({ produceId = '', propagateId = '' }: ArticleRecord): AIGC => ({
  ...DEFAULT_AIGC_METADATA,
  ProduceID: produceId,
  PropagateID: propagateId,
})
