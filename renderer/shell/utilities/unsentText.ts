/** What was typed after a question had taken its text out of the box. */
export const typedSince = (now: string, taken: string): string =>
  now.startsWith(taken) ? now.slice(taken.length) : now

/** What comes back, or from another window, joins what is being written. Either may be empty. */
export const joinTexts = (first: string, second: string): string => [first, second].filter(Boolean).join('\n')
