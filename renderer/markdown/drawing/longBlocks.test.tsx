/*
 * Hands testLongTexts huge blocks, such as code, tables, nested quotes and lists or tags left
 * open, each drawn whole and in growing pieces until its last "ж" shows without one task blocking
 * the page.
 */
import { fenced, fill, testLongTexts } from './longTextTests'

testLongTexts({
  'code on one line': fenced('js', 'ж=1;'),
  'code on short lines': fenced('', 'ж\n'),
  'rows of a table': `|a|b|\n|-|-|\n${fill('|ж|1|\n')}`,
  'columns of a table': `${'|ж'.repeat(30_000)}\n${'|-'.repeat(30_000)}\n`,
  'tags without an end': fill('<div>ж'),
  'boxes in boxes': '<span style="display:inline-block">ж'.repeat(5000),
  'comments without an end': fill('<!-- ж '),
  'folded paragraphs': `<details>\n\n${fill('ж\n\n')}</details>`,
  'quotes in quotes': fill(`${'> '.repeat(99)}ж\n\n`),
  'one quote': fill('> ж\n'),
  'lists in lists': `${'1. '.repeat(50_000)}ж`,
  'one item of a list': `- a\n\n${fill('  ж\n\n')}`,
})
