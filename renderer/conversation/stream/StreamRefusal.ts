import type { ApiEnvelope } from '../../../shared/service/envelope'

/** The service answers with an envelope in place of a stream. */
export class StreamRefusal extends Error {
  override readonly name = 'StreamRefusal'
  constructor(readonly envelope: ApiEnvelope) {
    super(envelope.desc)
  }
}
