/** Host and path are enough to find a fault; what follows them in an address often signs somebody in. */
export const withoutSecrets = (text: string): string =>
  text.replaceAll(/\b([a-z][a-z\d+.-]*:\/\/)(?:[^\s/?#'"`<>@]*@)?([^\s?#'"`<>]*)([?#][^\s'"`<>]*)?/gi, shorten)

/** An own page is known by its route, the others' fragments may hold anything. */
function shorten(_address: string, scheme: string, place: string, rest = ''): string {
  const [route = ''] = (/^file:/i.test(scheme) && /#[\w/-]*/.exec(rest)) || []
  return scheme + place + route
}
