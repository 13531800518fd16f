/*
 * Draws a small square SVG badge for a name: a white line drawing on a coloured ground.
 * `drawBadge` walks the table `SIGNS` from the top and takes the colour and line of the first
 * entry whose words occur in the name. If none does, the line is `SPARK` and the colour comes from
 * a hash of the name, so the same name gets the same badge without anything being stored.
 */
import { createHash } from 'node:crypto'

const [BLUE, VIOLET, ORANGE, GREEN, ROSE] = ['#4f82e6', '#8b6fd6', '#dd8344', '#3f9b8f', '#c9688a']

/**
 * Path data on the same grid of 20 as the lines in the table. The strokes have round caps, so the
 * tiny `h.1` at the end shows as a dot.
 */
const PICTURE = 'M4 5h12v10H4ZM4.500 14l3.500-4 2.500 2.500 2-2 3 3.500M13 7.800h.1'
const SCREEN = 'M4 4.500h12V13H4ZM10 13v3m-3 0h6'
const PERSON =
  'M10 4a2.700 2.700 0 1 1 0 5.400A2.700 2.700 0 0 1 10 4ZM4.500 16c.5-2.600 2.500-4 5.500-4s5 1.400 5.500 4'
const TALK = 'M4 4.500h12V13h-5l-3 3v-3H4Z'
const BOOK =
  'M10 5.500C8.500 4.500 6 4.200 3.500 4.500V15c2.500-.3 5 0 6.500 1 1.500-1 4-1.300 6.500-1V4.500c-2.500-.3-5 0-6.500 1Zm0 0V16'

/** The first whose words occur in a name tells what it stands for: a line drawing on a grid of 20. */
const SIGNS: readonly [words: RegExp, colour: string, line: string][] = [
  [
    /翻译|translator|单词|外语/,
    BLUE,
    'M3.500 5.500h7M7 4v1.500c0 3-1.300 5-3.500 6M5 8.500c1 1.800 2.500 3 4.500 3.500M9.500 16l3.200-7.500L16 16m-5.300-2.500h4.100',
  ],
  [/搜索|深度|^研究/, BLUE, 'M9 4a5 5 0 1 1 0 10A5 5 0 0 1 9 4Zm4 9 3.500 3.500'],
  [/核对|校对|评|proofreader/, BLUE, 'm4.500 10.500 3.600 3.600 7.400-7.600'],
  [/邮|信|mailbox/, ROSE, 'M4 5h12v10H4ZM4.500 6l5.500 4.500L15.500 6'],
  [/排练/, ORANGE, 'M7 4.500v11l8-5.500Z'],
  [/PPT|幻灯|slide|演讲|演示/, ORANGE, SCREEN],
  [/模板|看板|issue/, ORANGE, 'M4 4h5v5H4Zm7 0h5v5h-5Zm-7 7h5v5H4Zm7 0h5v5h-5Z'],
  [/岗位/, GREEN, 'M4.500 5.500h4v9h-4Zm7 0h4v9h-4ZM6.500 8h.1m6.900 0h.1'],
  [/市场/, VIOLET, 'M10 4v6h6a6 6 0 1 1-6-6Z'],
  [/行业|对比/, VIOLET, 'm4 14 4-5 3 3 5-7m-3.500 0H16v3.500'],
  [/企业|城市/, VIOLET, 'M5 16V4h7v12m0-8h3v8M8 7.500h1M8 11h1M4 16h12'],
  [/表格|table|数据|竞品/, VIOLET, 'M5 16V9.500M10 16V4M15 16v-4.500'],
  [
    /流程|规划|旅行|出行/,
    GREEN,
    'M10 3.500a6.500 6.500 0 1 1 0 13 6.500 6.500 0 0 1 0-13ZM12.800 7.200l-1.700 3.900-3.900 1.700 1.700-3.900Z',
  ],
  [/面试|问答|推荐|合作/, GREEN, TALK],
  [/简历|人物|寻物/, GREEN, PERSON],
  [/海报|poster|图|速写|风景|绘画|朋友圈/, ROSE, PICTURE],
  [/视频|短片/, ROSE, 'M4 5.500h8.500v9H4Zm8.500 3.500L16 7v6l-3.500-2'],
  [/绘本|研读|读书|读后|手册|故事/, BLUE, BOOK],
  [/网|web/, BLUE, 'M4 4.500h12v11H4Zm0 3.500h12M6.500 6.300h.1'],
  [/日历|calendar|会议|meeting|请假|通知|清单/, ORANGE, 'M4 5.500h12V16H4Zm0 3.500h12M7 3.500v3m6-3v3'],
  [/云盘|cloud/, BLUE, 'M6.500 15a3.200 3.200 0 0 1-.3-6.400 4.200 4.200 0 0 1 8-.2 3.300 3.300 0 0 1-.2 6.600Z'],
  [/菜|食/, GREEN, 'M4 9.500h12a6 6 0 0 1-12 0ZM8 6.500c-1-1 1-1.500 0-3m4 3c-1-1 1-1.500 0-3'],
  [
    /祝福|生日|感谢/,
    ROSE,
    'M10 16C6 13 4 10.800 4 8.300 4 5 8.300 4 10 7.200 11.700 4 16 5 16 8.300c0 2.500-2 4.700-6 7.700Z',
  ],
  [/家务|home/, GREEN, 'M4 9.500 10 4.500l6 5M5.500 8.500V16h9V8.500'],
  [/合同|报告|纪要|提纲/, BLUE, 'M5.500 3.500h6l3 3v10h-9ZM8 9h4m-4 3.500h4'],
  [/写|文|周报|总结|日记|诗|编辑|document|介绍|脚本|口号|运营/, BLUE, 'm4 16 1-4 8-8 3 3-8 8Z'],
]
/** For what no word tells. */
const SPARK =
  'M10 3.500c.5 4 2.500 6 6.500 6.500-4 .500-6 2.500-6.500 6.500-.5-4-2.500-6-6.500-6.500 4-.500 6-2.500 6.500-6.500Z'
/**
 * The colours a name without a sign can get; changing their number or order recolours such badges.
 */
const GROUNDS = [BLUE, VIOLET, ORANGE, GREEN, ROSE]

/** A sign of what a name stands for, white on a colour. */
export function drawBadge(name: string): string {
  // The first byte of the digest, 0 to 255, picks the fallback colour: 7 gives 7 % 5 = 2, which is
  // `ORANGE`.
  const [byte = 0] = createHash('sha256').update(name).digest()
  // Order in the table decides between several matches: 简历网站 holds both 简历 and 网, and gets the
  // green `PERSON` because that entry stands higher. A new entry with broad words belongs below
  // the narrower ones. The fallback repeats the shape of an entry, and its first place is skipped.
  const [, colour, line] = SIGNS.find(([words]) => words.test(name)) ?? [name, GROUNDS[byte % GROUNDS.length], SPARK]
  // Moving the grid of 20 by 6 centres it in the box of 32, as 6 + 20 + 6 = 32.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32" width="96" height="96"><rect width="32" height="32" rx="9" fill="${colour}"/><path d="${line}" transform="translate(6 6)" fill="none" stroke="#fff" stroke-width="1.700" stroke-linecap="round" stroke-linejoin="round"/></svg>`
}
