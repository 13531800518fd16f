/*
 * Checks hasWrappedLines and joinLines together: the first judges a whole file, the second joins a
 * paragraph by that verdict. Texts of both tables stand behind the same wrapped paragraph, so the
 * verdict is true for each and joinLines alone decides. The later tests judge files of their own.
 */
import { expect, test } from 'vitest'
import { hasWrappedLines, joinLines } from './wrappedLines'

/** A paragraph that shows how an editor has ended the lines of its file. */
const WRAPPED = 'It reads all of your folders, with the pictures and tables in them, and\nwrites a list.\n\n'

const goesOn = [
  ['before a name', 'Ask for it in the office, or look at the documentation in\n[the manual](a.md).'],
  ['in a point', 'a point that is so long that its editor has ended the line at\n  column 72'],
  ['in a short line, as a link follows', 'See\nhttps://docs.example or\nask.'],
  [
    'where a long word had no room',
    '合同期满后双方可以协商续租，申请表和填写的说明请见\nhttps://rentals.example/forms/2024 或者服务中心的公告栏，也可以打电话询问。',
  ],
  [
    'around a long link, in a text with some Chinese words',
    'It was begun by 王小明 and is kept up by few people, so please be patient. What\nis known to be wrong stands in\n[the list of all faults](https://example.test/projects/tidy/issues?sort=newest&state=open)\nand is mended soon.',
  ],
  ['between badges', '[![Build](a.svg)](a)\n[![Size](b.svg)](b)'],
]
/**
 * The breaks survive for different reasons: the address and the poem have neither a full line nor
 * a clause that runs on, "Source:" and "License:" both begin with a name, and two blanks or a
 * backslash end a line on purpose.
 */
const isMeant = [
  ['an address', 'Ann Example\nMarket Square 1\n12345 Exampletown'],
  ['a poem', 'Roses are red,\nviolets are blue,\nsugar is sweet,\nand so are you.'],
  ['names with long values', 'Source: https://example.test/a-tool-with-a-rather-long-name\nLicense: MIT'],
  ['sources', '[1] The first of all reports on roads https://example.test/roads\n[2] Another one'],
  [
    'sentences with their translations',
    'The committee has put off the meeting until the end of next week.\n委员会决定推迟会议。\nPlease tell everybody.\n请通知所有人。',
  ],
  [
    'words with their meanings',
    'make up for lost time 弥补失去的时间\nThe committee has decided to put off the meeting until next week. 推迟\nkeep in touch 保持联系',
  ],
  [
    'words with their meanings and examples',
    'look forward to 期待\nwe are looking forward to hearing from you after the summer holidays\ntake over 接管',
  ],
  ['people', 'Li Wei (李伟), parser and the whole documentation of the project\nAnna Schmidt, icons\nTom Brown, tests'],
  ['two blanks', 'A line that its writer wants to end, as two blanks behind it say  \nand so it does'],
  ['a backslash', 'A line that its writer wants to end, as the backslash behind it says\\\nand so it does'],
]
test.each(goesOn)('a line goes on %s', (_where, text) => {
  expect(joinLines(text, hasWrappedLines(WRAPPED + text))).toBe(text.replaceAll(/\n */g, ' '))
})
test.each(isMeant)('the lines of %s stay', (_what, text) => {
  expect(joinLines(text, hasWrappedLines(WRAPPED + text))).toBe(text)
})

test('lines of Chinese letters go on without a blank, where they are full', () => {
  // The first two lines have 33 wide characters, so a width of 66 each, and the paragraph ends
  // with a full stop: that counts as wrapped.
  const contract =
    '甲方将位于本市的房屋出租给乙方使用，租赁期限为一年。乙方应当在每月\n第一日之前支付租金，并且承担水、电、燃气等费用。合同期满后双方可以\n协商续租。'
  // No ending may hide the full stop: marks and notes may follow it, and a list or heading begins
  // a paragraph of its own.
  for (const end of ['', '**', '[^1]', '\n- 身份证', '\n## 费用'])
    expect(joinLines(contract, hasWrappedLines(contract + end)), end).toBe(contract.replaceAll('\n', ''))
  // The first two lines have 28 characters each, but without a full stop at the end equal widths
  // prove nothing.
  const notes =
    '上午抵达黄山北大门，乘坐索道上山，中午在北海宾馆附近用餐\n下午游览始信峰，傍晚登上光明顶看日落，记得带上厚外套和水\n晚上住在山上\n第二天看日出'
  expect(joinLines(notes, hasWrappedLines(notes))).toBe(notes)
  const equalByChance =
    '上午从酒店出发去老城，先看博物馆，再去吃当地的小吃和点心\n下午在河边走走，傍晚坐船看两岸的灯，晚上九点以前回到酒店\n睡前收拾行李'
  for (const end of ['', '\n要带的东西：\n- 相机'])
    expect(
      joinLines(equalByChance, hasWrappedLines(`带上相机\n充好手机\n订好早餐\n\n${equalByChance}${end}`)),
      end,
    ).toBe(equalByChance)
})

test('a file whose lines nobody has wrapped keeps them, and code says nothing about that', () => {
  // The first line of code has 63 characters and a small letter follows, which would count as
  // wrapped if code weren't cut out first.
  const code = '```\nconst folders = await readFolders(root, { withPictures: true })\nreturn folders\n```\n\n'
  const notes = 'Opening of the conference in the main hall by the mayor of the town\nCoffee'
  expect(joinLines(notes, hasWrappedLines(code + notes))).toBe(notes)
})

test('a long row of signs takes no time', () => {
  // The last letter is Chinese, so none of the stops counts as the end.
  expect(hasWrappedLines(`${'。'.repeat(60_000)}完`)).toBe(false)
})
