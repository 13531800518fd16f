/*
 * Builds the HTML of a translation toolbar and of the result box below it. The saved state is read
 * from JSON, picks the selected languages and fills the box. The ids and the result are escaped,
 * as they go straight into the markup.
 */
import type { Id } from '../../../shared/service/endpoint'
import { parseWithoutNulls } from '../../../shared/nulls'
import { escape as escapeHtml } from 'lodash-es'
import { TRANSLATE_LANGUAGES } from '../pluginTables'

interface TranslationState {
  result?: string
  from?: string
  to?: string
}

/**
 * A value that matches no entry marks nothing as selected, and the browser then shows the first
 * language.
 */
const options = (selected: string): string =>
  TRANSLATE_LANGUAGES.map(
    ({ value, label }) => `<option value="${value}"${value === selected ? ' selected' : ''}>${label}</option>`,
  ).join('')

/**
 * The toolbar that translates an answer. The chat page finds its parts by their classes.
 * @param state JSON of result, source and target language
 */
export function renderTranslateToolbar(chatId: Id, requestId: Id, state: string | undefined): string {
  // Without a state the object is empty: the selects fall back to cn and en, and the box stays
  // empty.
  const { result = '', from, to } = (state ? parseWithoutNulls(state) : {}) as TranslationState
  return `<div class="translate-toobar" data-chatid="${escapeHtml(String(chatId))}" data-reqid="${escapeHtml(String(requestId))}">
    <span>语言方向</span>
    <label>当前语言 <select class="current-lang">${options(from || 'cn')}</select></label>
    <a class="btn-switch-translate-lang" role="button" tabindex="0" aria-label="交换语言">⇄</a>
    <label>目标语言 <select class="target-lang">${options(to || 'en')}</select></label>
    <a class="btn-translate" role="button" tabindex="0">立即翻译</a>
  </div>
  <div class="translate-result${result ? ' has-result' : ''}">${escapeHtml(result)}</div>`
}
