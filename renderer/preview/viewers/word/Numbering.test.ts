/*
 * Checks the marks that `next` gives when paragraphs come one after the other, against a small
 * numbering part written as XML. Lists 1, 3 and 4 share a kind with two counted levels, but 3
 * begins at 12; list 2 has a bullet. Each case pairs the paragraphs with the marks expected in the
 * same order.
 */
import { expect, test } from 'vitest'
import { readXml } from '../office/xml'
import { Numbering } from './Numbering'
import { Styles } from './properties'

const level = (depth: number, format: string, text: string): string =>
  `<w:lvl w:ilvl="${depth}"><w:start w:val="1"/><w:numFmt w:val="${format}"/><w:lvlText w:val="${text}"/></w:lvl>`

const numbering = () =>
  new Numbering(
    readXml(`<w:numbering>
      <w:abstractNum w:abstractNumId="0">${level(0, 'chineseCounting', '第%1条')}${level(1, 'decimal', '%1.%2')}</w:abstractNum>
      <w:abstractNum w:abstractNumId="1">${level(0, 'bullet', '\uf0b7')}</w:abstractNum>
      <w:num w:numId="1"><w:abstractNumId w:val="0"/></w:num>
      <w:num w:numId="2"><w:abstractNumId w:val="1"/></w:num>
      <w:num w:numId="3"><w:abstractNumId w:val="0"/><w:lvlOverride w:ilvl="0"><w:startOverride w:val="12"/></w:lvlOverride></w:num>
      <w:num w:numId="4"><w:abstractNumId w:val="0"/></w:num>
    </w:numbering>`),
    new Styles(undefined),
  )

test.each<[string, [list: string, depth: number][], string[]]>([
  [
    'lower levels begin anew',
    [
      ['1', 0],
      ['1', 1],
      ['1', 1],
      ['1', 0],
      ['1', 1],
    ],
    ['第一条', '一.1', '一.2', '第二条', '二.1'],
  ],
  [
    'a list of the same kind goes on',
    [
      ['1', 0],
      ['4', 0],
    ],
    ['第一条', '第二条'],
  ],
  [
    'one that says where it begins counts alone',
    [
      ['1', 0],
      ['3', 0],
      ['1', 0],
    ],
    ['第一条', '第十二条', '第二条'],
  ],
  ['signs of old fonts can be drawn', [['2', 0]], ['•']],
])('%s', (_what, paragraphs, marks) => {
  // `next` moves the counts on, so each case needs lists of its own; with shared ones, the results
  // would depend on the order of the cases.
  const lists = numbering()
  expect(paragraphs.map(([list, depth]) => lists.next(list, depth)?.text)).toEqual(marks)
})
