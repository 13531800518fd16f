/**
 * Runs inside outside pages, in a world that their scripts can't reach. It travels there as text, so each function uses
 * nothing but its arguments and what a page has.
 */

interface Box {
  left: number
  right: number
  top: number
  bottom: number
}

interface View {
  width: number
  height: number
}

/**
 * Below the middle of the selection, where it covers nothing that was read already; above it where there is no room, and
 * always inside the visible area.
 */
export function placePill(selection: Box, visible: View): { left: number; top: number } {
  const [width, height, margin] = [60, 36, 8]
  const centred = (selection.left + selection.right - width) / 2
  const below = selection.bottom + margin
  const above = Math.max(margin, selection.top - height - margin)
  return {
    left: Math.max(margin, Math.min(centred, visible.width - width - margin)),
    top: below + height + margin > visible.height ? above : below,
  }
}

/**
 * The selected text as people see it. A site may hide more in it, which would go into the question unread.
 */
export function readSelection(): string {
  const selection = getSelection()
  if (!selection?.rangeCount) return ''
  const range = selection.getRangeAt(0)

  const known = new Map<Element, boolean>()
  const isOut = (element: Element | null): boolean => {
    if (!element) return false
    let isHidden = known.get(element)
    if (isHidden === undefined) {
      const { opacity, overflow, display } = getComputedStyle(element)
      // what only screen readers get
      const isTiny = element instanceof HTMLElement && (element.offsetWidth <= 1 || element.offsetHeight <= 1)
      isHidden =
        Number(opacity) < 0.1 ||
        (isTiny && display !== 'contents' && overflow !== 'visible') ||
        isOut(element.parentElement)
      known.set(element, isHidden)
    }
    return isHidden
  }

  const seen = selection.toString()
  // without blanks, which a page shows otherwise than it has them, and in small letters: it may show capitals
  const small = (text: string): string =>
    text.replaceAll(/\p{Lu}/gu, (letter) =>
      letter.toLowerCase().length === letter.length ? letter.toLowerCase() : letter,
    )
  const places = Array.from(seen.matchAll(/\S/g), ({ index }) => index)
  const signs = small(seen).replaceAll(/\s+/g, '')
  const hidden: [from: number, to: number][] = []
  let reached = 0
  const texts = document.createTreeWalker(range.commonAncestorContainer, NodeFilter.SHOW_TEXT)
  // the selection may lie in a single text
  for (let text: Node | null = texts.currentNode; text; text = texts.nextNode()) {
    const parent = text.parentElement
    if (text.nodeType !== Node.TEXT_NODE || !parent || !range.intersectsNode(text)) continue
    const value = text.nodeValue ?? ''
    const from = text === range.startContainer ? range.startOffset : 0
    const to = text === range.endContainer ? range.endOffset : value.length
    const words = small(value.slice(from, to)).replaceAll(/\s+/g, '')
    // the selection has nothing of these
    if (!words || !parent.checkVisibility({ visibilityProperty: true })) continue
    const { userSelect, fontSize } = getComputedStyle(parent)
    // what a field began with isn't what it shows
    if (userSelect === 'none' || parent.localName === 'textarea') continue
    const isHidden = /[\p{L}\p{N}]/u.test(words) && (parseFloat(fontSize) < 4 || isOut(parent))
    let begin = signs.indexOf(words, reached)
    // rather too little than what nobody has read
    if (begin < 0 && isHidden) begin = signs.indexOf(words)
    if (begin < 0) continue
    reached = begin + words.length
    if (isHidden) hidden.push([places[begin]!, places[reached - 1]! + 1])
  }
  let shown = ''
  let end = 0
  for (const [from, to] of hidden.toSorted(([one], [other]) => one - other)) {
    shown += seen.slice(end, Math.max(end, from))
    end = Math.max(end, to)
  }
  return (shown + seen.slice(end)).trim()
}

/**
 * Shows a small button beside selected text. The answered function waits for the next press on it and gives the text, or
 * as much of it as `limit` allows. A press that a script makes up doesn't count, nor one where the button doesn't belong.
 */
export function installSelectionAssist(
  place: typeof placePill,
  read: typeof readSelection,
  limit: number,
): () => Promise<string | undefined> {
  let pill: ReturnType<typeof createPill> | undefined
  let wanted = { left: 0, top: 0 }
  let handOver = (_text: string | undefined): void => {}

  const isOnPill = ({ target }: Event): boolean => target !== null && target === pill?.holder
  const hide = (): void => pill?.holder.remove()

  function createIcon(): SVGElement {
    const icon = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
    const star = document.createElementNS('http://www.w3.org/2000/svg', 'path')
    icon.setAttribute('class', 'ondrel-ai-icon')
    icon.setAttribute('viewBox', '0 0 16 16')
    icon.setAttribute('aria-hidden', 'true')
    star.setAttribute('d', 'M8 1c.7 4.2 2.8 6.3 7 7-4.2.7-6.3 2.8-7 7-.7-4.2-2.8-6.3-7-7 4.2-.7 6.3-2.8 7-7z')
    icon.append(star)
    return icon
  }

  /**
   * In a closed tree, which the site's styles and scripts don't reach. Many sites forbid style elements and markup from
   * texts; a sheet and elements made one by one pass everywhere.
   */
  function createPill() {
    let isKeyPressed = false
    const holder = document.createElement('div')
    const root = holder.attachShadow({ mode: 'closed', delegatesFocus: true })
    const styles = new CSSStyleSheet()
    styles.replaceSync(`
      :host {
        all: initial !important; position: fixed !important; z-index: 2147483647 !important;
        display: block !important; user-select: none !important;
      }
      button {
        box-sizing: border-box; display: inline-flex; align-items: center; justify-content: center; gap: 4px;
        min-width: 49px; height: 32px; padding: 0 10px; border: 1px solid #d9d9d9; border-radius: 16px;
        background: #f2f2f2; color: #242424; box-shadow: 0 2px 8px #0000001f; cursor: pointer; user-select: none;
        font: 500 13px/1 -apple-system, BlinkMacSystemFont, 'Segoe UI', 'PingFang SC', 'Microsoft YaHei', sans-serif;
        transition: background 160ms, transform 160ms;
      }
      button:hover { background: #e6e6e6; transform: translateY(-1px); }
      button:focus-visible { outline: 2px solid #615fff; outline-offset: 2px; }
      .ondrel-ai-icon { width: 16px; height: 16px; fill: #615fff; }
    `)
    root.adoptedStyleSheets = [styles]

    const button = document.createElement('button')
    const label = document.createElement('span')
    holder.id = 'ondrel-ai-text-button'
    button.type = 'button'
    button.className = 'ondrel-ai-button-inner'
    label.className = 'ondrel-ai-text'
    label.textContent = 'AI'
    button.append(createIcon(), label)
    root.append(button)

    /** What holds the whole page may still move and stretch it. */
    const isInPlace = (): boolean => {
      const { left, top, width, height } = holder.getBoundingClientRect()
      return Math.abs(left - wanted.left) < 2 && Math.abs(top - wanted.top) < 2 && width < 80 && height < 40
    }
    holder.addEventListener('click', (event) => {
      event.preventDefault()
      event.stopPropagation()
      if ((!event.isTrusted && !isKeyPressed) || !isInPlace()) return
      handOver(read().slice(0, limit))
      hide()
    })
    holder.addEventListener('mousedown', (event) => {
      event.preventDefault() // the selection stays
      event.stopPropagation()
    })
    holder.addEventListener('mouseup', (event) => event.stopPropagation())
    // Enter would click when it is pressed; its release would then count as a new selection
    holder.addEventListener('keydown', (event) => {
      if (event.key === 'Enter') event.preventDefault()
    })
    holder.addEventListener('keyup', (event) => {
      event.stopPropagation()
      if (event.key !== 'Enter' || !event.isTrusted) return
      isKeyPressed = true
      button.click()
      isKeyPressed = false
    })
    return { holder, rule: styles.cssRules[0] as CSSStyleRule }
  }

  function showForSelection(): void {
    const selection = getSelection()
    if (!selection?.rangeCount || read().length < 2) return
    pill ??= createPill()
    wanted = place(selection.getRangeAt(0).getBoundingClientRect(), { width: innerWidth, height: innerHeight })
    pill.rule.style.setProperty('left', `${wanted.left}px`, 'important')
    pill.rule.style.setProperty('top', `${wanted.top}px`, 'important')
    // a page may have replaced its whole body meanwhile
    if (!pill.holder.isConnected) document.documentElement.append(pill.holder)
  }

  function start(): void {
    // the selection is settled a moment after the event
    const check = (): void => void setTimeout(showForSelection, 100)
    document.addEventListener('mouseup', check)
    document.addEventListener('keyup', check)
    document.addEventListener('click', (event) => {
      setTimeout(() => {
        if (!isOnPill(event)) hide()
      }, 10)
    })
    document.addEventListener('scroll', hide, { capture: true, passive: true })
    document.addEventListener('selectstart', (event) => {
      if (isOnPill(event)) event.preventDefault()
    })
    window.addEventListener('resize', hide)
  }
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', start)
  else start()
  return () =>
    new Promise((resolve) => {
      handOver = resolve
      // the host keeps a listener for every answer that never comes
      addEventListener('pagehide', () => resolve(undefined), { once: true })
    })
}
