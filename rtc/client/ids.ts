import { v4 } from 'uuid'

/** For publications and subscriptions; `crypto.randomUUID` is only there on secure pages. */
export const newId = (): string => v4()
