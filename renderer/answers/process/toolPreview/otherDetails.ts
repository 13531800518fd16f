/** Details of skills, pictures, memories, plans, helpers and sound. */
import { firstFilledArray, firstArray, firstWords, markdownSection, type Fields } from '../../../conversation'
import { clipBlock, clipLine } from '../../../shell/texts/clip'
import { fieldOf } from '../../files/fileEntries'
import { bullets, entryText, fieldLine, fieldsOf, joinBlocks, link, pick } from './blocks'

/**
 * Puts the fallback sentence under the title when no block has content, so that the heading does
 * not stand alone.
 */
const titled = (title: string, blocks: readonly (string | false | undefined)[], otherwise: string): string =>
  joinBlocks(title, ...(blocks.some(Boolean) ? blocks : [otherwise]))

/**
 * Also measured by the details table to decide whether a skill can be opened, so both must read
 * the same fields.
 */
export const skillText = (result: unknown): string => pick(fieldsOf(result), 'content', 'markdown')

export function formatSkillDocument(result: unknown): string {
  const text = skillText(result)
  const use = markdownSection(text, '## When to use')
  const ways = ['## Quick Reference', '## Workflow', '## Creating from Scratch']
  // One section is shown for the way of working: the first of these headings, in this order, that
  // yields any text.
  const way = firstWords(...ways.map((heading) => markdownSection(text, heading, 420)))
  return joinBlocks(
    '### 技能说明',
    pick(fieldsOf(result), 'description') || '读取技能说明，确认后续任务可用的能力和约束。',
    use && `#### 适用场景\n${use}`,
    way && `#### 工作方式\n${way}`,
  )
}

export function formatImageGeneration(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  const prompt = pick(input, 'prompt', 'description', 'query') || pick(result, 'prompt')
  // The first list found is used alone; lists under the other names are not merged into it.
  const images = firstArray(result.images, result.artifacts, result.files, result.results)
  // Six images are linked at most, while the line with the result counts them all: nine images
  // give "9 张图片" and six links.
  const lines = images.slice(0, 6).map((image, index) => {
    const fields = fieldsOf(image)
    const address = pick(fields, 'url', 'downloadUrl', 'download_url', 'previewUrl', 'preview_url')
    // An image without an address still gets its line, because `link` then returns the label
    // alone. One without a name is numbered from 1.
    return link(pick(fields, 'name', 'filename', 'path') || `图片 ${index + 1}`, address)
  })
  return joinBlocks(
    '### 图像生成',
    fieldLine('生成意图', clipLine(prompt, 220)),
    fieldLine('生成结果', images.length > 0 && `${images.length} 张图片`),
    bullets(lines),
  )
}

/**
 * Used for the text and for `canOpen` alike, so a memory call that shows hits can also be opened.
 */
export const memoryHits = (result: Fields): unknown[] =>
  firstFilledArray(result.results, result.memories, result.items, result.matches)

export function formatMemory(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  const hits = memoryHits(result).slice(0, 5)
  const lines = hits.map((hit, index) => {
    const text = entryText(hit, 'text', 'content', 'memory', 'summary') || `记忆 ${index + 1}`
    const score = fieldOf(fieldsOf(hit), 'score', 'similarity')
    // The score is added after the clipping, so a long memory cannot push it out of the line.
    return clipLine(text, 140) + (score && ` · ${score}`)
  })
  // What was stored is read from the call first; the result is asked when the call has neither
  // field.
  const written = pick(input, 'memory', 'note') || pick(result, 'memory', 'note', 'content')
  return titled(
    '### 记忆工具',
    [
      fieldLine('检索问题', clipLine(pick(input, 'query', 'content', 'text') || pick(result, 'query'), 220)),
      fieldLine('写入内容', clipLine(written, 260)),
      lines.length > 0 && `#### 命中记忆\n${bullets(lines)}`,
    ],
    '记忆工具已执行，本次没有返回需要展开的明细。',
  )
}

/**
 * Shared with the `session` entry of the details table, where one found session is enough to let
 * the preview open.
 */
export const foundSessions = (result: Fields): unknown[] =>
  firstFilledArray(result.sessions, result.results, result.items, result.matches)

export function formatSessionSearch(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  const sessions = foundSessions(result)
    .slice(0, 6)
    .map((session, index) => {
      const fields = fieldsOf(session)
      const time = fieldOf(fields, 'updated_at', 'created_at')
      // A session without a title or name goes by its id, and without that by its number. The time
      // line is left out when there is none.
      return joinBlocks(
        `### ${index + 1}. ${entryText(session, 'title', 'name', 'session_id') || `会话 ${index + 1}`}`,
        time && `_${time}_`,
        clipLine(pick(fields, 'snippet', 'summary', 'content', 'text'), 180),
      )
    })
  return joinBlocks(
    '### 历史会话检索',
    fieldLine('检索词', clipLine(pick(input, 'query') || pick(result, 'query'), 220)),
    ...(sessions.length > 0 ? sessions : ['没有找到可展示的历史会话结果。']),
  )
}

export function formatPlan(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  // Lists from the answer come before those of the call, so the plan as the tool returned it is
  // preferred to the plan as it was requested.
  const entries = firstFilledArray(result.todos, result.items, result.plan, input.todos, input.items, input.plan)
  const lines = entries.slice(0, 8).map((entry) => {
    const status = pick(fieldsOf(entry), 'status', 'state')
    // The status is a prefix: 'done' and "Test" become "【done】Test". An entry with neither status
    // nor text is an empty string and is filtered out below.
    return (status && `【${status}】`) + entryText(entry, 'content', 'text', 'title', 'task')
  })
  const text = pick(result, 'content', 'text', 'summary') || pick(input, 'content', 'text')
  // Three stages: the list, else the clipped text, else a fixed sentence. This relies on `bullets`
  // giving '' for an empty list.
  return joinBlocks('### 任务规划', bullets(lines.filter(Boolean)) || clipBlock(text, 1200) || '已更新任务计划。')
}

export function formatDelegation(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  // The result may describe the task when the call does not; the status further down is read from
  // the result alone.
  const task = pick(input, 'task', 'prompt') || pick(result, 'task', 'summary', 'content')
  return titled(
    '### 子任务分配',
    [
      fieldLine('执行者', pick(input, 'agent', 'profile') || pick(result, 'agent', 'profile')),
      fieldLine('任务', clipLine(task, 260)),
      fieldLine('状态', pick(result, 'status', 'state')),
    ],
    '已创建子任务，等待后续结果返回。',
  )
}

export function formatAudioTool(input: Fields, answer: unknown): string {
  const result = fieldsOf(answer)
  const text = pick(input, 'text', 'content') || pick(result, 'text', 'content')
  // A plain `path` is accepted as the last choice and becomes the target of the link like an
  // address.
  const address = pick(result, 'url', 'audio_url', 'download_url', 'path')
  return titled(
    '### 音频工具',
    [fieldLine('文本', clipLine(text, 260)), address && fieldLine('结果', link('音频文件', address))],
    '音频工具已执行完成。',
  )
}

export function formatToolFailure(toolName: string, answer: unknown): string {
  // The fields are tried from left to right, and the fixed sentence fills in when none holds text,
  // so the message has a reason in either case.
  const reason = pick(fieldsOf(answer), 'analysis', 'error', 'message', 'stderr', 'output') || '工具执行失败'
  // Compares the normalised name, as readCall passes it on: "Vision-Analyze" arrives here as
  // "vision_analyze".
  if (toolName === 'vision_analyze') {
    return joinBlocks(
      '### 图像暂时无法分析',
      '这个工具需要可访问的图片 URL 或有效文件路径，本次图片来源没有通过校验。',
      fieldLine('返回原因', reason),
      '任务可以继续通过文件检查、转换预览或重新传入可访问图片来完成校验。',
    )
  }
  return joinBlocks('### 工具执行未成功', reason, '任务助理会继续尝试换一种方式推进；这里不展示底层错误对象。')
}
