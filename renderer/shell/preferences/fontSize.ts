/**
 * Applies the user's font-size level to the page. Sizes made of the tokens follow by themselves; every size written in
 * plain pixels, also those of controls that come with their own styles, is rewritten in one override sheet.
 */
const OVERRIDES_ID = 'desktop-font-size-overrides'
const SMALLEST_PX = 8

/** By level, from 1 to 6: pixels added to the page's texts, and the size of conversation texts. */
const offsets = [-1, 0, 1, 2, 3, 4]
const bodySizes = [14, 15, 16, 18, 20, 23]
const USUAL_BODY_SIZE = 15

const fontOffset = (level: number): number => offsets[level - 1] ?? 0

/** The same for the page outside conversations, whose layout must hold. */
export const pageFontOffset = (level: number): number => Math.min(fontOffset(level), 2)

function sizeOverride(fontSize: string): string {
  const size = /^(\d+(?:\.\d+)?)px$/.exec(fontSize)?.[1]
  if (!size || Number(size) < SMALLEST_PX) return ''
  return `font-size: max(${SMALLEST_PX}px, calc(${size}px + var(--desktop-font-offset) * 1px)) !important;`
}

function ruleOverride(rule: CSSRule): string {
  if (rule instanceof CSSKeyframesRule) return ''
  const own = 'style' in rule ? sizeOverride((rule as CSSStyleRule).style.fontSize) : ''
  const inner = 'cssRules' in rule ? overridesOf((rule as CSSGroupingRule).cssRules) : ''
  if (!own && !inner) return ''
  if (rule instanceof CSSStyleRule) return `${rule.selectorText} { ${own} ${inner} }`
  // declarations between nested rules have no head of their own
  return inner ? `${rule.cssText.slice(0, rule.cssText.indexOf('{'))}{ ${inner} }` : own
}

const overridesOf = (rules: CSSRuleList): string => Array.from(rules, ruleOverride).filter(Boolean).join('\n')

function sheetOverride(sheet: CSSStyleSheet): string {
  let rules: CSSRuleList
  try {
    rules = sheet.cssRules
  } catch {
    return '' // of another origin
  }
  const overrides = overridesOf(rules)
  const media = sheet.media.mediaText
  return overrides && media ? `@media ${media} { ${overrides} }` : overrides
}

const isStyle = (node: Node): boolean => node instanceof HTMLStyleElement || node instanceof HTMLLinkElement

export function mountFontSize(): { apply: (level: number) => void; dispose: () => void } {
  const root = document.documentElement
  const overrides = document.createElement('style')
  overrides.id = OVERRIDES_ID
  let pending: ReturnType<typeof setTimeout> | undefined

  function rebuild(): void {
    const sheets = Array.from(document.styleSheets).filter((sheet) => sheet.ownerNode !== overrides && !sheet.disabled)
    overrides.textContent = sheets.map(sheetOverride).filter(Boolean).join('\n')
    if (!overrides.isConnected) document.head.append(overrides)
  }
  function schedule(): void {
    clearTimeout(pending)
    pending = setTimeout(rebuild)
  }
  function changesStyles({ target, addedNodes, removedNodes }: MutationRecord): boolean {
    const element = target instanceof CharacterData ? target.parentNode : target
    if (element === overrides) return false
    if (element instanceof HTMLStyleElement) return true
    return [...addedNodes, ...removedNodes].some((node) => isStyle(node) && node !== overrides)
  }
  const observer = new MutationObserver((changes) => {
    if (changes.some(changesStyles)) schedule()
  })
  const handleLoad = ({ target }: Event): void => {
    if (target instanceof HTMLLinkElement) schedule()
  }

  function stop(): void {
    clearTimeout(pending)
    observer.disconnect()
    document.removeEventListener('load', handleLoad, true)
    overrides.remove()
  }

  function apply(level: number): void {
    const offset = fontOffset(level)
    const bodySize = bodySizes[level - 1] ?? USUAL_BODY_SIZE
    root.style.setProperty('--desktop-font-offset-global', String(offset))
    root.style.setProperty('--conversation-body-size', `${bodySize}px`)
    root.style.setProperty('--conversation-heading-scale', String(bodySize / USUAL_BODY_SIZE))
    stop()
    if (offset === 0) return
    rebuild()
    observer.observe(document.head, { childList: true, subtree: true, characterData: true })
    observer.observe(document.body, { childList: true })
    document.addEventListener('load', handleLoad, true) // loads don't bubble
  }

  return { apply, dispose: stop }
}
