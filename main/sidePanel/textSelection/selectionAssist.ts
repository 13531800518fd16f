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

/** Above the middle of the selection, below it where there is no room, and always inside the visible area. */
export function placePill(selection: Box, visibleWidth: number): { left: number; top: number } {
  const [width, height, margin] = [60, 36, 8]
  const centred = (selection.left + selection.right - width) / 2
  const above = selection.top - height - margin
  return {
    left: Math.max(margin, Math.min(centred, visibleWidth - width - margin)),
    top: above < margin ? selection.bottom + margin : above,
  }
}

/**
 * Shows a small button beside selected text. The answered function waits for the next press on it and gives the text, or
 * as much of it as `limit` allows; a press that a script makes up doesn't count.
 */
export function installSelectionAssist(place: typeof placePill, limit: number): () => Promise<string | undefined> {
  let pill: HTMLElement | undefined
  let handOver = (_text: string): void => {}

  const isOnPill = ({ target }: Event): boolean => target instanceof Node && pill?.contains(target) === true
  const hide = (): void => pill?.style.setProperty('display', 'none')

  const readSelection = (): string => getSelection()?.toString().trim() ?? ''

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

  /** Many sites forbid style elements and markup from texts; a sheet and elements made one by one pass everywhere. */
  function createPill(): HTMLElement {
    let isKeyPressed = false
    const styles = new CSSStyleSheet()
    styles.replaceSync(`
      #ondrel-ai-text-button {
        position: fixed; z-index: 999999; display: none; user-select: none;
      }
      #ondrel-ai-text-button .ondrel-ai-button-inner {
        all: initial; box-sizing: border-box; display: inline-flex; align-items: center; justify-content: center; gap: 4px;
        min-width: 49px; height: 32px; padding: 0 10px; border: 1px solid #d9d9d9; border-radius: 16px;
        background: #f2f2f2; color: #242424; box-shadow: 0 2px 8px #0000001f; cursor: pointer; user-select: none;
        font: 500 13px/1 -apple-system, BlinkMacSystemFont, 'Segoe UI', 'PingFang SC', 'Microsoft YaHei', sans-serif;
        transition: background 160ms, transform 160ms;
      }
      #ondrel-ai-text-button .ondrel-ai-button-inner:hover { background: #e6e6e6; transform: translateY(-1px); }
      #ondrel-ai-text-button .ondrel-ai-button-inner:focus-visible { outline: 2px solid #615fff; outline-offset: 2px; }
      #ondrel-ai-text-button .ondrel-ai-icon { width: 16px; height: 16px; fill: #615fff; }
    `)
    document.adoptedStyleSheets.push(styles)

    const holder = document.createElement('div')
    const button = document.createElement('button')
    const label = document.createElement('span')
    holder.id = 'ondrel-ai-text-button'
    button.type = 'button'
    button.className = 'ondrel-ai-button-inner'
    label.className = 'ondrel-ai-text'
    label.textContent = 'AI'
    button.append(createIcon(), label)
    holder.append(button)

    holder.addEventListener('click', (event) => {
      event.preventDefault()
      event.stopPropagation()
      if (!event.isTrusted && !isKeyPressed) return
      handOver(readSelection().slice(0, limit))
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
    return holder
  }

  function showForSelection(): void {
    const selection = getSelection()
    if (!selection?.rangeCount || readSelection().length < 2) return
    pill ??= createPill()
    // a page may have replaced its whole body meanwhile
    if (!pill.isConnected) document.body.append(pill)
    const { left, top } = place(selection.getRangeAt(0).getBoundingClientRect(), innerWidth)
    pill.style.left = `${left}px`
    pill.style.top = `${top}px`
    pill.style.display = 'block'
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
