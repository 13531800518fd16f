import type { Call } from '../http/Call'
import type { AnswerStep } from './steps'

/** Answers with what was asked: the address, and the fields in the order in which they came. */
export function describeCall(call: Call): AnswerStep[] {
  const rows = call.pairs.map(([name, value]) => {
    const text = value instanceof File ? `${value.name}（${value.size} 字节）` : String(value)
    return `| ${name} | ${text.replaceAll('|', '\\|').replace(/\s+/g, ' ') || '（空）'} |`
  })
  const text = `这里没有为它准备回答。收到的请求是：

\`${call.path}\`

| 字段 | 值 |
|---|---|
${rows.join('\n')}`
  return [{ kind: 'text', text }]
}
