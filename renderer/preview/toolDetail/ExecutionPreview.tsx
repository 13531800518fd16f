/*
 * Draws a command and its result as two clipped blocks under a summary of three steps. One flag,
 * worked out from the call's error mark and the error text, decides the wording, the labels and
 * the failed styling throughout.
 */
import { clipBlock } from '../../shell/texts/clip'
import css from './ToolDetail.module.css'
import type { ToolPreview } from './toolPreview'

/** More would only slow the page down. */
const LONGEST = 20_000

/** A command and what came back. */
export function ExecutionPreview({ preview: { execution, isError } }: { preview: ToolPreview }) {
  if (!execution) return null
  const { code, language, output, error } = execution
  // Error text alone makes a failure, even if the call isn't marked as one. A marked call without
  // such text shows its output under the error heading.
  const hasFailed = isError || error !== ''
  // The texts are also the React keys of the list, so they must differ.
  const steps = ['接收指令', '执行指令', hasFailed ? '返回错误' : '返回结果']
  return (
    <>
      <div className={css.overview} data-failed={hasFailed || undefined}>
        <h3>{hasFailed ? '代码执行异常' : '代码执行完成'}</h3>
        <p>已记录本次工具实际执行的指令和返回结果</p>
        <ol>
          {steps.map((step) => (
            <li key={step}>{step}</li>
          ))}
        </ol>
      </div>
      <Section title="执行指令" kind={language || 'text'}>
        {clipBlock(code, LONGEST) || '这条历史记录没有保存原始执行指令。'}
      </Section>
      <Section title={hasFailed ? '错误信息' : '执行结果'} kind={hasFailed ? 'stderr' : 'stdout'} failed={hasFailed}>
        {clipBlock(error || output, LONGEST) || '工具已完成执行，暂未返回可展示的输出。'}
      </Section>
    </>
  )
}

interface SectionProps {
  title: string
  kind: string
  failed?: boolean
  children: string
}

const Section = ({ title, kind, failed, children }: SectionProps) => (
  <section className={css.block}>
    <header>
      <h3>{title}</h3>
      <span>{kind}</span>
    </header>
    <pre data-failed={failed || undefined}>{children}</pre>
  </section>
)
