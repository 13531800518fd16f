/** Of a message that the service hasn't named. */
export const localId = (kind: 'th' | 'th_status'): string =>
  `${kind}_${Date.now()}_${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`
