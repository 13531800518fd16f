/*
 * Runs testLongTexts on inline content: unbroken letters, stacked accents, code pieces, source
 * marks, bold words and links that are unfinished or get their target only at the end.
 */
import { fill, testLongTexts } from './longTextTests'

testLongTexts({
  'letters of several scripts without a blank': fill('жaمرحباb中'),
  'full stops in a row': `${fill('。')}ж`,
  'dollar signs between letters': fill('$中ж'),
  'characters of many marks': `ж${fill('\u0301')}`,
  'lines of one paragraph': fill('ж\n'),
  'pieces of code in a sentence': fill('`ж` '),
  'marks of sources': `${fill('[^1^]')}ж`,
  'bold words': fill('**ж**文'),
  'beginnings of links': fill('ж[a]['),
  'beginnings of pictures': fill('ж!['),
  'links whose targets come later': `${fill('[ж] ')}\n\n[ж]: https://a.test`,
})
