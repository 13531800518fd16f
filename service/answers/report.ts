/*
 * Writes a long Markdown report whose length is set in bytes, not in chapters. writeReport adds
 * chapters from writeChapter until opening, chapters and closing together reach BYTES, and puts
 * one reasoning step before the text. Nothing in it is random, so repeated calls give the same
 * report.
 */
import type { AnswerStep } from './steps'

/** The length that pages are measured with: 94 KB of tables, code, formulas, lists and Chinese text. */
const BYTES = 94_000

const DISTRICTS =
  '东湖 南山 西城 北岸 中环 临江 望海 青石 梧桐 云栖 竹溪 枫林 白鹭 金沙 银杏 石桥 长宁 永安 和平 新港 古塔 大学城 高新 滨河 百花 凤凰 松涛 杏坛 荷塘 月湖'.split(
    ' ',
  )

/** A report on shared bicycles, a chapter a district. Every figure follows from the district's number. */
export function writeReport(): AnswerStep[] {
  let text = OPENING
  // The closing is measured along, so the finished text has at least BYTES bytes and exceeds them
  // by less than a chapter. Characters would mislead, as a Chinese one takes three bytes in UTF-8.
  for (let index = 0; Buffer.byteLength(text + CLOSING) < BYTES; index++) text += writeChapter(index)
  return [
    { kind: 'reasoning', text: '报告要覆盖每个城区。先统一口径，再逐区给出数据、原因和建议，最后汇总。' },
    { kind: 'text', text: text + CLOSING },
  ]
}

const OPENING = `# 城市公共自行车运营研究报告

本报告逐区分析公共自行车的使用情况，回答三个问题：**车够不够、停在哪里、怎样调度**。数据为演示用的虚构数据，各章口径一致，可以直接对比。

`

const CLOSING = `## 结论

1. 早晚高峰的缺车，多数不是车少，而是**车停错了地方**。
2. 把夜间调度提前一小时，比增加一成车辆更有效。
3. 地铁口的停放区应当优先扩建，其次才是居民区。
`

function writeChapter(index: number): string {
  // The names start over after 30 districts. Index 30 is 东湖 again, in round 1, and becomes "东湖（2
  // 期）", which keeps the names apart.
  const round = Math.floor(index / DISTRICTS.length)
  const name = `${DISTRICTS[index % DISTRICTS.length]}${round > 0 ? `（${round + 1} 期）` : ''}`
  // The remainder keeps the figure between 1,200 and 3,499: index 7 gives 2,590 % 2,300 = 290, so
  // 1,490 bikes.
  const bikes = 1_200 + ((index * 370) % 2_300)
  const stations = 40 + ((index * 13) % 55)
  // Each base grows by 0.0 to 0.8. Index 1 gives 3.4, 5.4, 5.6 and 3.8, on average 4.55, which is
  // just enough for the better verdict below.
  const quarters = [3.1, 4.6, 5.2, 3.8].map((base, quarter) => base + ((index * 3 + quarter * 5) % 9) / 10)
  const average = quarters.reduce((sum, value) => sum + value, 0) / quarters.length
  const rows = quarters.map((trips, quarter) => {
    const rides = Math.round(bikes * trips * 91)
    return `| 第 ${quarter + 1} 季度 | ${bikes.toLocaleString('en')} | ${trips.toFixed(1)} | ${rides.toLocaleString('en')} |`
  })
  // Lies between 6 and 22, and also sets how many bikes are moved at night: 6% of 1,200 is 72 for
  // index 0.
  const missing = 6 + ((index * 7) % 17)
  // Formulas need doubled backslashes and the code block escaped backticks, or the template
  // literal would swallow the first and end at the second.
  return `## ${index + 1}. ${name}

${name}共有 ${stations} 个站点、${bikes.toLocaleString('en')} 辆车，平均每个站点 ${Math.round(bikes / stations)} 辆。全年每车日均骑行 **${average.toFixed(2)} 次**，${average > 4.5 ? '高于全市平均水平，车辆周转较快' : '与全市平均水平接近，仍有提升空间'}。

| 时间 | 车辆数 | 每车日均次数 | 季度总次数 |
|---|---:|---:|---:|
${rows.join('\n')}

早高峰有 ${missing}% 的站点无车可借。设站点 $i$ 的需求为 $d_i$、存量为 $s_i$，缺口写作

$$
G = \\sum_{i=1}^{${stations}} \\max(0,\\ d_i - s_i), \\qquad \\eta = 1 - \\frac{G}{\\sum_i d_i}
$$

满足率 $\\eta$ 低于 $0.9$ 的站点优先补车：

\`\`\`python
# ${name}：挑出需要补车的站点
stations = load_stations("district-${index + 1}")
short = [s for s in stations if s.bikes < 0.9 * s.demand]
for station in sorted(short, key=lambda s: s.demand - s.bikes, reverse=True)[:${3 + (index % 5)}]:
    print(f"{station.name}: 补 {station.demand - station.bikes} 辆")
\`\`\`

- **停放**：地铁口 150 米内的站点在 ${7 + (index % 2)}:30 左右停满
  - 增设 ${2 + (index % 4)} 处临时停放区
  - 用地面标线代替围栏，减少绕行
- **调度**：夜间从居民区向车站搬运约 ${Math.round((bikes * missing) / 100)} 辆
- **维护**：每周检查刹车与座椅，报修后 ${24 + (index % 3) * 12} 小时内处理

`
}
