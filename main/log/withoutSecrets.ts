/** So many characters tell what happened; sites write some of these texts, and as long as they like. */
const LONGEST = 10_000

/**
 * Host and path are enough to find a fault; what follows them in an address often signs somebody in. A text that is too
 * long ends with "…", and an address in which that stands before its path isn't told.
 */
export function withoutSecrets(text: string): string {
  const short = text.length > LONGEST ? `${text.slice(0, LONGEST)}…` : text
  // a scheme of any length would be looked for at every letter of a long word
  return short.replaceAll(
    /\b([a-z][a-z\d+.-]{0,30}:\/\/)(?:[^\s/?#'"`<>@…]*[@…])?([^\s?#'"`<>]*)([?#][^\s'"`<>]*)?/gi,
    shorten,
  )
}

/** An own page is known by its route, the others' fragments may hold anything. */
function shorten(_address: string, scheme: string, place: string, rest = ''): string {
  const [route = ''] = (/^file:/i.test(scheme) && /#[\w/-]*/.exec(rest)) || []
  return scheme + place + route
}
