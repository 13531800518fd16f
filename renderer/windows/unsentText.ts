/** What was typed after a question had taken its text out of the box. */
export const typedSince = (now: string, taken: string): string =>
  now.startsWith(taken) ? now.slice(taken.length) : now

/** A question that can't go returns in front of what was typed meanwhile. */
export const withReturned = (question: string, now: string): string => [question, now].filter(Boolean).join('\n')
