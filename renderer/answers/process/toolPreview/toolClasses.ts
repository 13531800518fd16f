/** "Web-Search" and "web search" are the same tool. */
export const normalizeToolName = (name: string): string =>
  name
    .trim()
    .toLowerCase()
    .replaceAll(/[\s-]+/g, '_')

/**
 * Builds a test that accepts the listed names exactly, or a name with one of the beginnings. Names
 * are split at single spaces and compared with normalised ones, so they must be written in lower
 * case with underscores.
 */
const named = (names: string, ...beginnings: string[]) => {
  const known = new Set(names.split(' '))
  return (name: string): boolean => known.has(name) || beginnings.some((beginning) => name.startsWith(beginning))
}

const isNamedSearch = named('web search web_search search_web brave_search tavily_search')

/** Kinds of tools, by normalised name. */
export const TOOL_CLASSES = {
  skill: named('skill_view'),
  // Because this class is tried early, a broad match on "search" has to leave out what belongs to
  // later ones. "news_search" is taken here, while "search_files" and "session_search" are refused
  // and reach `fileSearch` and `session`.
  webSearch: (name: string): boolean =>
    isNamedSearch(name) || (name.includes('search') && !/file|^(?:session|memory|honcho)_/.test(name)),
  browser: named('browser browser_cdp computer_use cua screenshot web_fetch web_page scrape', 'browser_'),
  vision: named('vision_analyze'),
  code: named('execute_code terminal shell bash'),
  fileRead: named('read_file read_files read_extract cat view_file'),
  fileEdit: named('edit_file apply_patch patch replace_file create_file write_file'),
  fileSearch: named('search_file search_files find_file glob rg'),
  picture: named('image_generate generate_image image_generation'),
  memory: named('memory', 'memory_', 'honcho_'),
  session: named('session_search', 'session_'),
  plan: named('todo todo_write plan update_plan mixture_of_agents'),
  delegation: named('delegate_task delegation subagent task'),
  background: named('process background_process read_terminal cronjob'),
  audio: named('tts text_to_speech transcribe_audio transcription'),
}
/**
 * Derived from the keys above, whose order is also the order in which toolClassOf tries them:
 * "browser_search" counts as `webSearch`, not as `browser`.
 */
export type ToolClass = keyof typeof TOOL_CLASSES

/** The first kind that fits; undefined for a tool that nobody knows. */
export const toolClassOf = (name: string): ToolClass | undefined =>
  (Object.keys(TOOL_CLASSES) as ToolClass[]).find((kind) => TOOL_CLASSES[kind](name))
