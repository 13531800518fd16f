/** Filters of the history page. */
export const tabList = [
  { label: '全部', value: 'all' },
  { label: '对话', value: 'chat' },
  { label: '智能体', value: 'bot' },
] as const

/** Files that the upload panel lists before its entry for the full list. */
export const MAX_DISPLAY_FILES = 5
