/** What a tool call of an answer is called while it runs and afterwards. */

const texts: Readonly<Record<string, string>> = {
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
 * Needs at least two parts joined by "-" or "_": "pdf-reader" fits, "terminal" doesn't.
 */
const SKILL_NAME = /^[a-z][a-z0-9]*(?:[-_][a-z0-9]+)+$/i

/** @param target the skill or file that the call works on */
export function toolRunningText(toolName: string, target = ''): string {
  const name = toolName.trim()
  // Spellings meet in one key: "Web Search" and "web-search" both become "web_search". The trimmed
  // name is kept for display.
  const key = name.toLowerCase().replaceAll(/[\s-]+/g, '_')
  if (key === 'skill_view') return target ? `正在查看技能：${target}` : '正在查看技能'
  if (key === 'process') return target ? `后台运行工具：${target}` : '后台运行工具'
  // The last pattern matches every key, so an unlisted browser tool still gets a general text.
  // Order decides for names that fit several patterns.
  if (key.startsWith('browser_')) return browserTexts.find(([pattern]) => pattern.test(key))?.[1] ?? name
  // Object.hasOwn keeps a name such as "constructor" from finding something inherited by the
  // table.
  if (Object.hasOwn(texts, key)) return texts[key] ?? name
  return SKILL_NAME.test(name) ? `正在查看技能：${name}` : name
}

/**
 * Derives the finished label from the running one, so each tool needs a single text: "bash" gives
 * "正在执行代码" while it runs and "执行代码已完成" afterwards.
 */
export function toolStatusLabel(toolName: string, finished: boolean, target?: string): string {
  const running = toolRunningText(toolName || 'Tool', target).trim()
  const named = running.replace(/^正在/, '')
  // An empty name has become "Tool" by now and a blank one is empty; both get the general wording,
  // "正在调用工具" or "调用工具已完成".
  const core = !named || named.toLowerCase() === 'tool' ? '调用工具' : named
  if (finished) return `${core}已完成`
  // Some texts lack the prefix, such as "检索历史会话", and receive it here.
  return running.startsWith('正在') ? running : `正在${core}`
}
