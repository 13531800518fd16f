/** A long answer of everything that answers are made of. Each section differs, so that nothing can be drawn from memory. */

const topics = [
  '缓存',
  '索引',
  '事务',
  '消息队列',
  '负载均衡',
  '日志',
  '调度器',
  '复制',
  '限流',
  '监控',
  '网关',
  '存储引擎',
]

/**
 * `n` runs through numbers, formulas, links and names, so no two sections are alike: n = 1 speaks
 * of 337 requests (1 * 137 + 200), 21 ms and footnote 2. Footnotes stay within 1 to 9. The blank
 * line at the end puts the next "## " at the start of a line, where the assistant's page splits
 * the answer.
 */
const section = (topic: string, n: number): string => `## ${n}. ${topic}的设计与取舍

在讨论**${topic}**之前，先明确目标：系统每秒要处理 ${n * 137 + 200} 次请求，其中 *95%* 必须在 ${n + 20} 毫秒内完成[^${(n % 9) + 1}^]。这里的难点不在于单次操作有多快，而在于高峰期的**尾部延迟：**它会被每一层放大。我们用 \`p99_latency_${n}\` 来表示这个指标，并假设 $\\lambda_{${n}} < \\mu$ 始终成立。

Compared with the naive approach, a bounded ${topic} keeps memory flat: when \\(k_{${n}} \\ge ${n + 2}\\) the oldest entry is dropped, and \`a < b && c > d\` stays a plain comparison. See [the notes on section ${n}](https://docs.example/section/${n}) for details.

$$
W_{${n}} = \\frac{\\rho^{${n}}}{\\mu\\,(1-\\rho)} + \\sum_{i=1}^{${n + 3}} \\frac{x_i^2}{\\sqrt{1 + ${n}x_i}}
$$

1. 先测量，再优化
   - 记录第 ${n} 组基准数据，保留原始样本
   - 区分**冷启动**与稳定阶段
     - 冷启动：前 ${n * 3 + 10} 秒
     - 稳定阶段：之后的全部时间
2. 每次只改变一个变量，例如 $n=${n}$ 时的批大小
3. 把结论写成可以重复执行的脚本

| 方案 ${n} | 平均耗时 | 内存 | 适用场景 |
| --- | ---: | :---: | --- |
| 直接写入 | ${n * 3 + 12} ms | ${n + 40} MB | 数据量小、要求简单 |
| 批量写入 | ${n + 7} ms | ${n * 2 + 60} MB | 高吞吐的${topic}服务 |
| 异步写入 | ${n + 2} ms | ${n * 4 + 90} MB | 允许短暂不一致 |
| 分片写入 | ${n + 4} ms | ${n * 5 + 120} MB | 单机放不下全部数据 |

\`\`\`${['typescript', 'python', 'sql', 'go'][n % 4]}
${code(topic, n)}
\`\`\`

> **提示**：第 ${n} 步的结果会影响后面的估算，请不要跳过。
> 如果样本少于 ${n * 100} 条，置信区间会非常宽。

`

/**
 * The remainder of `n` by 4 picks the language here and the name after the fence in `section`, so
 * both orders must agree: 0 TypeScript, 1 Python, 2 SQL, 3 Go. n = 6 gives 2, a query under "sql".
 */
function code(topic: string, n: number): string {
  if (n % 4 === 0)
    return `// ${topic}: keeps the newest entries
export class Window${n}<T> {
  private readonly items = new Map<string, T>()
  constructor(private readonly limit = ${n * 10}) {}

  put(key: string, value: T): void {
    this.items.delete(key)
    this.items.set(key, value)
    if (this.items.size > this.limit) {
      const [oldest] = this.items.keys()
      if (oldest !== undefined) this.items.delete(oldest)
    }
  }
}`
  // `90 + (n % 9)` stays between 90 and 98, so that it reads as two decimals: n = 5 gives 0.95.
  if (n % 4 === 1)
    return `# ${topic}: summary of one run
import statistics

def summary_${n}(samples: list[float]) -> dict[str, float]:
    """Returns mean and percentiles in milliseconds."""
    ordered = sorted(samples)
    rank = int(len(ordered) * 0.${90 + (n % 9)})
    return {
        "mean": statistics.fmean(ordered),
        "p9x": ordered[min(rank, len(ordered) - 1)],
    }`
  if (n % 4 === 2)
    return `-- ${topic}: slowest requests of the last hour
SELECT route, count(*) AS calls, avg(duration_ms) AS mean
FROM requests_${n}
WHERE started_at > now() - interval '1 hour'
GROUP BY route
HAVING count(*) > ${n * 5}
ORDER BY mean DESC
LIMIT 20;`
  return `// ${topic}: waits for all workers
func run${n}(ctx context.Context, jobs []Job) error {
	group, ctx := errgroup.WithContext(ctx)
	group.SetLimit(${n + 1})
	for _, job := range jobs {
		group.Go(func() error { return job.Do(ctx) })
	}
	return group.Wait()
}`
}

export function longAnswer(length = 94_000): string {
  let text = '# 高并发系统设计手册\n\n'
  // Counting starts at 1, so the second topic comes first and the first one at n = 12. The length
  // is looked at before a section is added, so the text ends up longer than asked.
  for (let n = 1; text.length < length; n++) text += section(topics[n % topics.length] ?? '', n)
  // Cuts the surplus to the exact number of UTF-16 units, even in the middle of a table or an open
  // code block.
  return text.slice(0, length)
}

/** The text in so many pieces, as uneven as those of a stream and the same at every run. */
export function pieces(text: string, count: number): string[] {
  // Set anew at each call, which makes the cuts repeat. It must not be 0, from which the generator
  // would never get away.
  let seed = 7
  // Products stay below 2 ** 53, so they are exact. The first value is 7 * 16807 / 2147483647,
  // about 0.00005, which cuts a text of 94,000 at 5.
  const random = (): number => (seed = (seed * 16807) % 2147483647) / 2147483647
  // One cut fewer than pieces, sorted as numbers because the default order would put 10 before 9.
  // Two equal cuts make an empty piece.
  const cuts = Array.from({ length: count - 1 }, () => Math.floor(random() * text.length)).toSorted((a, b) => a - b)
  // Each start ends at the next cut; the last finds none and takes the rest. Cuts 3 and 8 give 0
  // to 3, 3 to 8 and 8 to the end, so the pieces joined are the text again.
  return [0, ...cuts].map((start, index) => text.slice(start, cuts[index]))
}
