/** Signs by which items are counted. Icon fonts show "²" as a star. */
const COUNTS = /(?!²)[\p{N}A-Z一二三四五六七八九十]/u

/**
 * Text programs write the items of lists as paragraphs, each with its mark in front: for points a letter of an icon font.
 * They become items. Numbers stay, since they may go on from a text that wasn't copied.
 */
export function gatherPoints(root: ParentNode): void {
  /** The innermost one last. */
  let open: { level: number; list: HTMLUListElement }[] = []
  for (const mark of root.querySelectorAll('p[style*="mso-list"] [style*="mso-list:Ignore"]')) {
    const signs = mark.textContent.trim()
    if (Array.from(signs).length !== 1 || COUNTS.test(signs)) continue
    const point = mark.closest('p')!
    const level = Number(/\blevel(\d)/.exec(point.getAttribute('style')!)?.[1] ?? 1)
    mark.remove()
    if (open[0]?.list !== point.previousElementSibling) open = []
    while (open.length > 1 && open.at(-1)!.level > level) open.pop()
    // copied from a point's inner ones on
    if (open.length === 1) open[0]!.level = Math.min(open[0]!.level, level)
    if (!open.length || open.at(-1)!.level < level) {
      const list = document.createElement('ul')
      if (open.length > 0) open.at(-1)!.list.lastElementChild!.append(list)
      else point.before(list)
      open.push({ level, list })
    }
    const item = document.createElement('li')
    item.append(point)
    open.at(-1)!.list.append(item)
  }
}
