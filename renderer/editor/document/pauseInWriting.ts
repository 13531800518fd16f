/** Whoever has written nothing for so long isn't in the middle of a sentence, in milliseconds. */
const PAUSE = 2_000
const TEXTS = 'input, textarea, [contenteditable=true]'

let lastSign = -PAUSE
let isComposing = false

function note(event: KeyboardEvent | InputEvent | CompositionEvent): void {
  lastSign = performance.now()
  isComposing = event instanceof CompositionEvent ? event.type !== 'compositionend' : event.isComposing
}

/** For as long as the page lives: a text may be asked about when its editor is gone. A second call changes nothing. */
export function followWriting(): void {
  // what is spoken, or picked from a table, comes without a key
  for (const type of ['keydown', 'input', 'compositionstart', 'compositionend'] as const)
    document.addEventListener(type, note, { capture: true })
}

/** Who has left the text for a button waits for what it does. */
const isWriting = (): boolean =>
  document.activeElement?.matches(TEXTS) === true && (isComposing || performance.now() < lastSign + PAUSE)

/** Resolves when nobody writes: the next key would answer a question that opens by itself. */
export async function pauseInWriting(): Promise<void> {
  while (isWriting()) await new Promise((resolve) => setTimeout(resolve, 100))
}
