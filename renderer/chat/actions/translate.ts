/** The toolbar under translated texts. Its parts come with the answer's text and are found by their classes. */
import { transPluginResp } from '../../conversation'
import { popups } from '../../shell/popups'

/** Milliseconds after a translation in which no other one begins. */
const PAUSE = 2000

/**
 * Put back after each attempt, in place of the text that shows progress.
 */
const LABEL = '立即翻译'

/**
 * Gives undefined unless both lists are found, so a toolbar with only one of them is neither
 * swapped nor translated.
 */
function languagesOf(toolbar: Element) {
  const [from, to] = ['.current-lang', '.target-lang'].map((name) => toolbar.querySelector<HTMLSelectElement>(name))
  return from && to && { from, to }
}

async function handleTranslateClick(button: HTMLElement, toolbar: HTMLElement): Promise<void> {
  const languages = languagesOf(toolbar)
  // HTML writes attribute names in lower case, hence `chatid` and `reqid` rather than camel case.
  const { chatid: chatId, reqid: reqId } = toolbar.dataset
  if (!languages || !chatId || !reqId || button.ariaDisabled === 'true') return
  const [from, to] = [languages.from.value, languages.to.value]
  if (from === to) {
    void popups.message.error('目标语种与源语种一致，请重新选择')
    return
  }
  const result = toolbar.parentElement?.querySelector('.translate-result')
  // `textContent` shows markup in a translation as characters instead of running it. An empty text
  // also takes the class away.
  const show = (text: string): void => {
    if (result) result.textContent = text
    result?.classList.toggle('has-result', text !== '')
  }
  // Set before the first `await`, so that the second click of a double press returns at the check
  // above.
  button.ariaDisabled = 'true'
  button.textContent = '翻译中...'
  try {
    const answer = await transPluginResp({ chatId, reqId, from, to })
    // An answer without a result leaves an earlier translation standing, while a failure clears
    // it.
    if (answer?.result) show(answer.result)
  } catch (error) {
    console.warn('A text was not translated', error)
    void popups.message.error('文本翻译失败，请重试')
    show('')
  }
  button.textContent = LABEL
  // The label returns at once, but presses are ignored for two more seconds, after a failure as
  // well.
  setTimeout(() => (button.ariaDisabled = null), PAUSE)
}

/**
 * One listener on the document also serves toolbars that are drawn later. `closest` finds the
 * button when the press hits something inside it.
 */
function handlePress(event: Event): void {
  const { target } = event
  const button = target instanceof Element && target.closest<HTMLElement>('.btn-translate, .btn-switch-translate-lang')
  const toolbar = button && button.closest<HTMLElement>('.translate-toobar')
  if (!button || !toolbar) return
  // Only presses on these two buttons are stopped here; others pass on untouched.
  event.preventDefault()
  event.stopPropagation()
  if (button.classList.contains('btn-translate')) return void handleTranslateClick(button, toolbar)
  const languages = languagesOf(toolbar)
  // The right side is read in full before anything is assigned, so cn and en change places without
  // a helper variable.
  if (languages) [languages.from.value, languages.to.value] = [languages.to.value, languages.from.value]
}

/** Makes the toolbars work until the returned function is called. Keys reach them as clicks. */
export function followTranslations(): () => void {
  document.addEventListener('click', handlePress)
  return () => document.removeEventListener('click', handlePress)
}
