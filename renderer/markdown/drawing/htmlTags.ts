const TAG = /<(\/?)([a-z][\w-]*)(?:"[^"]*"|'[^']*'|[^'">])*?(\/?)>/gi
const NEEDS_NO_END = /^(?:area|base|br|col|embed|hr|img|input|link|meta|source|track|wbr|p|li|t[dhr]|d[td]|option)$/i

/** How many elements some HTML leaves open; negative when it closes earlier ones. */
export function countOpen(html: string): number {
  let open = 0
  for (const [, end, name = '', empty] of html.matchAll(TAG))
    if (!empty && !NEEDS_NO_END.test(name)) open += end ? -1 : 1
  return open
}

/** So deep elements usually stand at most. Those below count as often as they have more around them. */
const USUAL_DEPTH = 20
const MOST_NESTED = 300_000
const SHORTEST = 2000
/** Laying out deeper ones may end the whole page. */
const DEEPEST = 200

/** Whether so many tags lack their end that showing the elements would hold up the page. */
export function isNestedTooDeep(html: string): boolean {
  if (html.length < SHORTEST) return false
  let [depth, sum] = [0, 0]
  for (const [, end, name = '', empty] of html.matchAll(TAG)) {
    if (!end) sum += Math.max(depth - USUAL_DEPTH, 0)
    if (depth > DEEPEST) return true
    if (!empty && !NEEDS_NO_END.test(name)) depth += end ? -1 : 1
  }
  return sum > MOST_NESTED
}
