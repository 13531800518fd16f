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

const HOST = /[a-z0-9.:[\]_/-]/
const PATH = /[^"<>`]/
const PRINTABLE = Array.from({ length: 94 }, (_, place) => String.fromCodePoint(33 + place))

/**
 * Chromium knows no exceptions. To leave out what begins with `excluded` ("http://127.0.0.1:8787/storage/*"), "http://*" is
 * replaced by all that differs from it in some letter: over a thousand patterns, which cost Chromium a tenth of a second
 * once and nothing later.
 */
export function leaveOut(wildcards: string[], excluded: string): string[] {
  const [, scheme = '', beginning = ''] = /^(\w+:\/\/)([^*]+)\*$/.exec(excluded) ?? []
  const all = `${scheme}*/*`
  if (!beginning || !wildcards.includes(all)) return wildcards
  const isInHost = (place: number): boolean => place <= beginning.indexOf('/')
  const differing = Array.from(beginning, (letter, place) =>
    PRINTABLE.filter((other) => other !== letter && (isInHost(place) ? HOST : PATH).test(other)).map(
      (other) => `${scheme}${escapeWildcards(beginning.slice(0, place) + other)}*`,
    ),
  )
  return [...wildcards.filter((wildcard) => wildcard !== all), ...differing.flat()]
}

const escapeWildcards = (text: string): string => text.replaceAll(/[*?\\]/g, '\\$&')
