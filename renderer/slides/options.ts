/** The choices for a deck. What the service gets is always the value. */
import { persistedLocale } from '../shell/texts/locale'
import { slideTexts as texts } from './texts'

/**
 * The label is what the user reads, and the description ends up as a tooltip or title.
 */
export interface Option {
  value: string
  label: string
  description?: string
}

/**
 * Uses the locale as a computed key to pick a row's pair, then splits it into label and
 * description. With "zh", the row "short" gives the label "精简" and the description "正文每点约20字"; a
 * pair with one text gives an undefined description. This runs when the module loads, so the lists
 * keep the language of that moment.
 */
const inLanguage = <Row extends { zh: [string, string?]; en: [string, string?]; value: string }>(
  rows: Row[],
): Option[] => rows.map(({ value, [persistedLocale]: [label, description] }) => ({ value, label, description }))

/**
 * "middel" has to equal the default in usualSettings, or no segment would be marked for a new
 * deck. The notes below use "middle", so the two lists can't share values.
 */
export const PPT_WORDS_OPTIONS = inLanguage([
  {
    value: 'short',
    zh: ['精简', '正文每点约20字'],
    en: ['Simplified', 'Each point in the main content is about 20 words'],
  },
  {
    value: 'middel',
    zh: ['标准', '正文每点约40字'],
    en: ['Standard', 'Each point in the main content is about 40 words'],
  },
  {
    value: 'long',
    zh: ['丰富', '正文每点约60字'],
    en: ['Detailed', 'Each point in the main content is about 60 words'],
  },
])

/**
 * The values stay Chinese in either language, because they are sent as the tone; only the labels
 * are translated. The audiences below work the same way.
 */
export const PPT_TONE_OPTIONS: Option[] = [
  { value: '专业', label: texts.aipptProfessional },
  { value: '幽默', label: texts.aipptHumorous },
  { value: '自信', label: texts.aipptConfident },
  { value: '轻松', label: texts.aipptRelax },
  { value: '友好', label: texts.aipptFriendly },
  { value: '励志', label: texts.aipptInspirational },
]

export const PPT_AUDIENCE_OPTIONS: Option[] = [
  { value: '上级领导', label: texts.seniorLeadship },
  { value: '高中生', label: texts.highSchoolStu },
  { value: '大学生', label: texts.collegeStu },
  { value: '学生', label: texts.students },
  { value: '幼儿', label: texts.youngChildren },
  { value: '科技爱好者', label: texts.techEnthusiasts },
  { value: '家长', label: texts.parents },
]

/**
 * These values are the members of AiRemark, which PptTextSettings relies on when it casts the
 * chosen one.
 */
export const PPT_NOTE_OPTIONS = inLanguage([
  { value: 'no', zh: ['不生成备注'], en: ['No notes'] },
  {
    value: 'short',
    zh: ['较短备注', '整篇约演讲5-10分钟'],
    en: ['Short notes', 'The whole speech should last 5-10 minutes'],
  },
  {
    value: 'middle',
    zh: ['中等备注', '整篇约演讲10-20分钟'],
    en: ['Medium notes', 'The whole speech should last 10-20 minutes'],
  },
  {
    value: 'long',
    zh: ['较长备注', '整篇约演讲20-30分钟'],
    en: ['Long notes', 'The whole speech should last 20-30 minutes'],
  },
])

/** A thesis is defended aloud. */
export const noteOptionsFor = (taskType: string): Option[] =>
  PPT_NOTE_OPTIONS.filter(({ value }) => value !== 'no' || taskType !== THESIS)
/**
 * May stand below noteOptionsFor because it is read only when that is called. A call while this
 * module is still loading, above this line, would throw.
 */
export const THESIS = 'thesis_defense'
