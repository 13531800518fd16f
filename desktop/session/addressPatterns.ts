/** The shell's patterns, such as "https://*.site.test/*"; an empty list means every address. */
export function matchesAddress(patterns: string[], address: string): boolean {
  return patterns.length === 0 || patterns.some((pattern) => expressionOf(pattern).test(address))
}

const expressions = new Map<string, RegExp>()

function expressionOf(pattern: string): RegExp {
  const known = expressions.get(pattern)
  if (known) return known
  const expression = pattern === '<all_urls>' ? /^/ : compile(pattern)
  expressions.set(pattern, expression)
  return expression
}

function compile(pattern: string): RegExp {
  const [, scheme = '*', host = '', path = '/*'] = /^([^:]+):\/\/([^/]*)(\/.*)?$/.exec(pattern) ?? []
  const escape = (text: string): string => text.replace(/[\\^$.+?()[\]{}|]/g, '\\$&').replaceAll('*', '.*')
  // "*.site.test" is the site and all below it
  const hosts = host.startsWith('*.') ? `([^/]+\\.)?${escape(host.slice(2))}` : host === '*' ? '[^/]*' : escape(host)
  const port = /:(\d+|\*)$/.test(host) ? '' : '(:\\d+)?'
  const schemes = scheme === '*' ? '(https?|wss?)' : escape(scheme)
  return new RegExp(`^${schemes}://${hosts}${port}${escape(path)}$`, 'i')
}

/** The same patterns in Chromium's simpler form, which may match more. */
export const toWildcards = (patterns: string[]): string[] =>
  patterns.map((pattern) => (pattern === '<all_urls>' ? '*' : pattern.replace('://*.', '://*')))
