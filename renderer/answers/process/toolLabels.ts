/** What a tool call is called while it runs and afterwards. */
import { firstWords, parseJsonText, type TaskHelperMessage, asFields, type Fields } from '../../conversation'
import { normalizeToolName } from './toolPreview/toolClasses'

/**
 * Keys are normalized names. The leading "正在" is taken off again for finished calls, and
 * `toolStatusLabel` adds it to a running text that lacks it, as that of `session_search` does.
 */
const TOOL_STATUS_TEXT: Readonly<Record<string, string>> = {
  skills_list: '正在查看技能列表',
  skill_manage: '正在管理技能',
  terminal: '正在执行代码',
  shell: '正在执行代码',
  bash: '正在执行代码',
  patch: '正在编辑文件',
  apply_patch: '正在编辑文件',
  edit_file: '正在编辑文件',
  create_file: '正在写入文件',
  write_file: '正在写入文件',
  search_file: '正在搜索文件',
  search_files: '正在搜索文件',
  find_file: '正在搜索文件',
  glob: '正在搜索文件',
  read_file: '正在读取文件',
  read_files: '正在读取文件',
  read_extract: '正在解析文件',
  delegate_task: '正在创建子智能体并分配任务',
  delegation: '正在分配子任务',
  web_search: '正在联网搜索',
  search_web: '正在联网搜索',
  web_fetch: '正在读取网页',
  web_page: '正在读取网页',
  vision_analyze: '正在分析图像',
  image_generate: '正在生成图像',
  generate_image: '正在生成图像',
  todo: '正在任务规划',
  todo_write: '正在任务规划',
  update_plan: '正在任务规划',
  memory: '正在保存记忆',
  memory_write: '正在保存记忆',
  memory_search: '正在检索记忆',
  session_search: '检索历史会话',
  mixture_of_agents: '正在进行任务分析和规划',
  execute_code: '正在运行代码',
  computer_use: '正在操作电脑',
  screenshot: '正在截图',
  tts: '正在生成语音',
  text_to_speech: '正在生成语音',
  transcribe_audio: '正在转写音频',
  cronjob: '正在管理定时任务',
}

/** By what the name of a browser tool holds; the first match counts. */
const browserTexts: readonly [RegExp, string][] = [
  [/click/, '正在点击网页'],
  [/type|fill/, '正在填写网页'],
  [/screenshot/, '正在截取网页'],
  [/navigate|open/, '正在打开网页'],
  [/read|extract/, '正在读取网页'],
  [/^/, '正在使用浏览器'],
]

/**
 * Takes at least two parts joined by hyphens or underscores: `read_pdf` fits, `glob` does not.
 */
const SKILL_NAME = /^[a-z][a-z0-9]*(?:[-_][a-z0-9]+)+$/i

const TARGET_NAMES = ['name', 'filename', 'fileName', 'file_path', 'filePath', 'filepath', 'path', 'target']

/**
 * A value without fields is searched as an empty object, so callers may pass whatever they have.
 */
function targetIn(value: unknown): string {
  const fields = asFields(parseJsonText(value)) ?? {}
  return firstWords(...TARGET_NAMES.map((name) => fields[name]))
}

/** The file, or whatever else, that a tool works on. */
export function toolTargetName({ tool, content, metadata }: TaskHelperMessage): string {
  const call = asFields(tool?.toolCalls?.[0])
  const called = asFields(call?.function)
  const raw = asFields(tool?.raw)
  // Some raw events wrap their fields in `data`; without it, the event itself is searched.
  const data = asFields(raw?.data) ?? raw
  const given = called?.arguments ?? called?.input ?? call?.arguments
  return firstWords(...[given, content, data, data?.args, metadata].map(targetIn), call?.name)
}

/** The skill that `skill_view` has found. */
export function skillViewName({ tool, content }: TaskHelperMessage): string {
  // Looks one level down, as the result may be wrapped, even as JSON text: `{"output": "{\"name\":
  // \"周报\"}"}` gives "周报".
  const inside = (fields?: Fields): string[] => [fields?.content, fields?.output, fields?.result].map(targetIn)
  const result = asFields(parseJsonText(content))
  const raw = asFields(tool?.raw)
  const data = asFields(raw?.data)
  return firstWords(targetIn(result), ...inside(result), raw?.name, ...inside(raw), data?.name, ...inside(data))
}

/**
 * These come before `TOOL_STATUS_TEXT`, for texts that may depend on the message. They call
 * `withTarget`, which is defined below them; that works because they run only once the module has
 * loaded.
 */
const TOOL_STATUS_BUILDERS: Readonly<Record<string, (message: TaskHelperMessage) => string>> = {
  skill_view: (message) => withTarget('正在查看技能', skillViewName(message) || toolTargetName(message)),
  write_file: () => '正在写入文件',
  process: (message) => withTarget('后台运行工具', toolTargetName(message)),
}
const withTarget = (text: string, target: string): string => (target ? `${text}：${target}` : text)

/**
 * Tries the builders, then the browser patterns, then the table. A name found in none of them is
 * shown as a skill if it looks like one, else as it is. The browser prefix goes first, so
 * `browser_` names never reach the table.
 */
export function toolRunningText(message: TaskHelperMessage, toolName: string): string {
  const name = toolName.trim()
  const key = normalizeToolName(name)
  // Without the check for own keys, a tool called `constructor` would find the member that all
  // objects inherit.
  if (Object.hasOwn(TOOL_STATUS_BUILDERS, key)) return TOOL_STATUS_BUILDERS[key]?.(message) ?? name
  if (key.startsWith('browser_')) return browserTexts.find(([pattern]) => pattern.test(key))?.[1] ?? name
  if (Object.hasOwn(TOOL_STATUS_TEXT, key)) return TOOL_STATUS_TEXT[key] ?? name
  return SKILL_NAME.test(name) ? `正在查看技能：${name}` : name
}

export const hasToolFailed = ({ error, tool }: TaskHelperMessage): boolean => Boolean(error || tool?.isError)
/**
 * A failure ends a call even if its phase is still `start`.
 */
export const isToolFinished = (message: TaskHelperMessage): boolean =>
  message.tool?.phase === 'result' || hasToolFailed(message)

/** @param failed the call says so, or its result does */
export function toolStatusLabel(message: TaskHelperMessage, failed = hasToolFailed(message)): string {
  // A call without a name becomes "Tool", which is then replaced by "调用工具".
  const running = toolRunningText(message, message.tool?.toolName || 'Tool').trim()
  const named = running.replace(/^正在/, '')
  const core = !named || normalizeToolName(named) === 'tool' ? '调用工具' : named
  // For `web_search`, "正在联网搜索" loses its prefix and becomes "联网搜索已完成" or "联网搜索失败".
  if (isToolFinished(message)) return `${core}${failed ? '失败' : '已完成'}`
  return running.startsWith('正在') ? running : `正在${core}`
}

/** The label of a real call; empty for every other message. */
export function toolStepLabel(message: TaskHelperMessage): string {
  const { role, tool, metadata } = message
  // Empty labels matter to `processGroupTitle`, which passes over them to an earlier step.
  const isCall = role === 'tool' && !metadata?.synthetic && Boolean(tool?.toolName || tool?.toolCallId)
  return isCall ? toolStatusLabel(message).trim() : ''
}
