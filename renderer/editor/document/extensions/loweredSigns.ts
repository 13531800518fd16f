const SIGNS = '0123456789+-−=()aehijklmnoprstuvxβγρφχ'
const LOWERED = '₀₁₂₃₄₅₆₇₈₉₊₋₋₌₍₎ₐₑₕᵢⱼₖₗₘₙₒₚᵣₛₜᵤᵥₓᵦᵧᵨᵩᵪ'

/** Captions are set in lowered text, too, since it is smaller. */
const isSmallPrint = (signs: readonly string[]): boolean =>
  signs.length > 10 || signs.some((sign) => /\p{Script=Han}/u.test(sign))

const lower = (sign: string): string => LOWERED[SIGNS.indexOf(sign)] ?? sign

/**
 * The editor has no lowered text: the 2 of log₂8 would join the 8. Unicode has lowered figures, but not all letters, so that
 * a word is lowered whole or not at all.
 */
export function lowerSigns(root: ParentNode): void {
  for (const lowered of root.querySelectorAll('sub')) {
    const signs = Array.from(lowered.textContent)
    if (isSmallPrint(signs)) continue
    const isWhole = signs.every((sign) => SIGNS.includes(sign))
    const texts = document.createTreeWalker(lowered, NodeFilter.SHOW_TEXT)
    while (texts.nextNode()) {
      const text = texts.currentNode as Text
      text.data = text.data.replace(isWhole ? /./g : /[^a-zα-ω]/g, lower)
    }
  }
}
