import type { IconName } from '../../shell/ui/marks/Icon'

/** Codes of the capabilities a question can be sent with. Names are stored with conversations, misspelt ones too. */
export const BUTTONS_TYPE: Readonly<Record<string, number>> = {
  usaul_write: 0,
  content_writing: 1,
  ppt_generation: 2,
  chinese_english_translation: 3,
  image_generation: 4,
  text_polishing: 5,
  web_page_summary: 6,
  travel_guide: 7,
  study_plan: 8,
  home_fitness: 9,
  children_education: 10,
  short_video_script: 11,
  creative_advertising_slogan: 12,
  code_generation: 13,
  code_debugging: 14,
  ask_contnet_all: 20,
  ai_search: 21,
  ai_search_deep: 22,
  zq_melvar: 23,
  ai_search_page: 24,
  ondrel_paper: 25,
  general_write: 27,
  answer_question: 28,
  text_translation: 29,
  help_read: 30,
}

/** Goes on in the open conversation, whatever was said there. */
export const GENERAL = 'usaul_write'

const lasting = new Set(['text_translation', 'answer_question'])
/** The service keeps a conversation set to it: the questions that follow are answered in the same way. */
export const isLasting = (buttonsName: string): boolean => lasting.has(buttonsName)

/** A name may come from an address or another window. */
export const codeOf = (buttonsName: string): number => new Map(Object.entries(BUTTONS_TYPE)).get(buttonsName) ?? 0

/** The label that a conversation is stored with. */
const FUNCTION_BUTTONS: Readonly<Record<string, string>> = {
  usaul_write: '通用',
  general_write: '写作润色',
  ai_search: '分析研究',
  answer_question: '解题答疑',
  text_translation: '文本翻译',
  help_read: '阅读理解',
}

/** Offered in the composer. */
export const COMPOSER_CAPABILITIES: readonly { buttonsName: string; text: string; icon: IconName }[] = [
  { buttonsName: 'answer_question', text: '解题答疑', icon: 'solve' },
  { buttonsName: 'text_translation', text: '文本翻译', icon: 'translate' },
  { buttonsName: 'image_generation', text: '图像生成', icon: 'picture' },
]

const labels = new Map([
  ...COMPOSER_CAPABILITIES.map(({ buttonsName, text }) => [buttonsName, text] as const),
  ...Object.entries(FUNCTION_BUTTONS),
])
export const labelOf = (buttonsName: string): string | undefined => labels.get(buttonsName)

/** Chosen elsewhere, and stored without a label. */
const chosenElsewhere = new Map([
  ['zq_melvar', '专题写作'],
  ['ppt_generation', 'PPT助手'],
])

/** What the composer calls the chosen one. */
export const chipLabelOf = (buttonsName: string): string | undefined =>
  chosenElsewhere.get(buttonsName) ?? labelOf(buttonsName)

/** What the composer begins with when a capability is chosen. */
const TAB_INPUT_TEMPLATES = new Map([
  ['image_generation', '帮我生成一张图片：'],
  ['text_translation', '请用英文重写以下内容，尽可能保持原有风格，避免直白和生硬：'],
])

/** The text with the template of the capability in place of that of another one. */
export function withTemplate(text: string, buttonsName: string): string {
  const former = [...TAB_INPUT_TEMPLATES.values()].find((template) => text.startsWith(template)) ?? ''
  return (TAB_INPUT_TEMPLATES.get(buttonsName) ?? '') + text.slice(former.length)
}
