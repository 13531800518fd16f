/** Turns the user's text, the topic, into the question that a capability asks. */
/** What fills the gaps of a task's prompt; `keys` are the labels of the chosen options. */
export interface TemplateValues {
  keys?: Partial<Record<'keyOne' | 'keyTwo' | 'keyThree' | 'keyFour', string>>
  /**
   * An array holds several choices for one gap; it is joined when the prompt is built.
   */
  valueOne?: string | string[]
  valueTwo?: string | string[]
  valueThree?: string | string[]
  valueFour?: string | string[]
  valueFive?: string | string[]
}
/**
 * These names also stand in braces inside the templates. The compiler doesn't check them there: a
 * misspelt gap is filled with an empty string, so rename both together.
 */
type Slot = 'valueOne' | 'valueTwo' | 'valueThree' | 'valueFour' | 'valueFive'
/**
 * A string has fixed wording around its gaps. A function is for prompts that leave out the words
 * around a missing value, too.
 */
type Template = string | ((topic: string, values: TemplateValues) => string)

/**
 * A missing value becomes an empty string, never the word undefined; ['诗', '歌'] becomes 诗,歌 unless
 * another separator is given.
 */
const text = (value: TemplateValues[Slot], separator = ','): string =>
  Array.isArray(value) ? value.join(separator) : (value ?? '')

/**
 * Only undefined and the empty string are absent. An empty array passes, both here and in
 * checkTaskValues.
 */
const isPresent = (value: TemplateValues[Slot]): boolean => value !== undefined && value !== ''

/**
 * Spread into both languages, so an entry added here works in each. The topic alone is still a
 * prompt, whereas a kind without an entry yields undefined.
 */
const plain = {
  ppt_generation: '{topic}',
  answer_question: '{topic}',
  text_translation: '{topic}',
  usaul_write: '{topic}',
}

/**
 * Keys are compared with the task kind letter by letter, and the empty key serves a question
 * without a kind. The picture functions may be named before they are declared because function
 * declarations are hoisted.
 */
const chinese: Record<string, Template> = {
  ...plain,
  '': '{topic}',
  general_write: '{topic}',
  content_writing: '帮我写{valueOne}，主题是{topic}，语气{valueTwo}',
  chinese_english_translation: '帮我把“{topic}”翻译成{valueOne}',
  image_generation: chinesePicture,
  text_polishing: '“{topic}”,帮我把这段内容进行{valueOne}，风格为{valueTwo}多使用{valueThree}修辞手法',
  web_page_summary: '分析这个网页的主要内容: “{topic}”',
  travel_guide:
    '“{topic}”，根据以上信息，为我提供的信息详尽的旅游行程，我的要求是：{valueOne}，{valueTwo}，预算{valueThree}，偏好{valueFour}旅游',
  study_plan: '“{topic}”，学习周期是{valueOne}，{valueTwo}学习，为我制定一个详细的学习计划，符合我的个人情况',
  home_fitness:
    '请根据我提供的健身需求：“{topic}”，我的个人情况是：性别{valueOne}、{valueTwo}，希望频次为{valueThree}，制定合适的健身计划，并推荐合适的健身动作，并附带动作指导和注意事项，并提醒量力而行',
  children_education: '根据“{topic}” ，年龄{valueOne}、性格特点{valueTwo}、关注类别{valueThree}，设计相应的教育计划',
  short_video_script:
    '根据“{topic}”，{valueOne}，风格为{valueTwo}，撰写短视频脚本，要求包括场景描述、镜头描述、配音文字等内容',
  creative_advertising_slogan:
    '“{topic}”，广告风格{valueOne}，字数要求 {valueTwo}，创作一句爆款广告语，要求富有创意、简练且有吸引力',
  code_generation: '根据“{topic}”，现在需要你按照以下要求给出答案，并写出示例代码，语言是{valueOne}',
  code_debugging: '请根据我给出的代码“{topic}”，对其进行检查纠错，要求首先将问题分条详细列出，然后提供完整的更正后代码',
}

/**
 * Each value brings its own words, so a missing one leaves no stump such as 风格为 behind. With the
 * topic 猫 and no values the result is 画一张“猫 ”的图片给我.
 */
function chinesePicture(topic: string, values: TemplateValues): string {
  const { valueOne, valueTwo, valueThree, valueFour, valueFive } = values
  // The order here is the order in the sentence. An absent piece is false, or '' for an empty
  // topic, and the filter below drops both.
  const pieces = [
    topic && `${topic} `,
    isPresent(valueOne) && `风格为${text(valueOne)} `,
    isPresent(valueTwo) && `场景在${text(valueTwo)} `,
    isPresent(valueThree) && `画面要求${text(valueThree, '、')} `,
    isPresent(valueFour) && `构图上有${text(valueFour, '、')} `,
    isPresent(valueFive) && text(valueFive),
  ]
  // Joined without a separator, since each piece but the last ends with its own space. That is why
  // a space stays before the closing quote when valueFive is missing.
  return `画一张“${pieces.filter(Boolean).join('')}”的图片给我`
}

/**
 * Not the same set of kinds as in Chinese: general_write has no entry here, so buildTaskPrompt
 * returns undefined for it in English.
 */
const english: Record<string, Template> = {
  ...plain,
  '': '{topic}',
  content_writing: 'Help me write {valueOne}, the theme is {topic}, and the tone is {valueTwo}',
  chinese_english_translation: 'Please translate "{topic}" into {valueOne}',
  image_generation: englishPicture,
  text_polishing:
    '"{topic}", please help me {valueOne} this content, in the style of {valueTwo} and make use of more {valueThree} rhetorical devices.',
  web_page_summary: 'Analyze the main content of this webpage: "{topic}"',
  travel_guide:
    '"{topic}", based on the above information, please provide a detailed travel itinerary. My requirements are: {valueOne}, {valueTwo}, budget {valueThree}, preference for {valueFour} travel',
  study_plan:
    '"{topic}", with a study period of {valueOne}, and {valueTwo} learning, create a detailed study plan tailored to my personal situation.',
  home_fitness:
    'Please provide your fitness needs: "{topic}". My personal situation is: gender {valueOne}, {valueTwo}, and I hope to have a frequency of {valueThree}. Please create a suitable fitness plan, recommend appropriate exercises, and include exercise guidance and precautions. Please remind me to go at my own pace.',
  children_education:
    'Based on "{topic}", with age {valueOne}, personality traits {valueTwo}, and focus on {valueThree}, design an appropriate educational plan.',
  short_video_script:
    'Based on "{topic}", {valueOne}, with a style of {valueTwo}, write a short video script, including scene descriptions, camera shots, voiceover text, and other details.',
  creative_advertising_slogan:
    '"{topic}". Ad style: {valueOne}. Word count requirement: {valueTwo}, create a catchy and creative advertising slogan that is concise and appealing.',
  code_generation:
    'Based on "{topic}", now you need to provide an answer according to the following requirements and write sample code in {valueOne}',
  code_debugging:
    'Please check and correct the code I provided "{topic}", and first list the issues in detail, then provide the corrected complete code.',
}

/**
 * Reads only two slots, and in another sense than chinesePicture: valueOne is the background and
 * valueTwo the style, where the Chinese prompt takes valueOne as style and valueTwo as scene.
 */
function englishPicture(topic: string, { valueOne, valueTwo }: TemplateValues): string {
  const background = isPresent(valueOne) ? ` with ${text(valueOne)} background` : ''
  // The full stop belongs to the style. With neither value the prompt ends in a comma and a space,
  // as for "cat" in the tests.
  const style = isPresent(valueTwo) ? ` and ${text(valueTwo)} style.` : ''
  return `Draw me an image of "${topic}", ${background}${style}`
}

/** Nothing for a capability without a template: its question is the text as typed. */
export function buildTaskPrompt(
  topic: string,
  values: TemplateValues,
  taskKind: string,
  locale: 'zh' | 'en',
): string | undefined {
  // A Map holds the table's own entries alone. Indexing the object with 'constructor' would find
  // the inherited function, which the next line would then call as a template.
  const template = new Map(Object.entries(locale === 'en' ? english : chinese)).get(taskKind)
  if (typeof template === 'function') return template(topic, values)
  // One pass with a function as replacement: inserted text isn't searched for gaps again, and
  // signs like $& in the topic stay as typed. The topic '{valueOne}' therefore survives although
  // valueOne has a value.
  return template?.replace(/\{(\w+)\}/g, (_slot, name: string) =>
    name === 'topic' ? topic : text(values[name as Slot]),
  )
}

/** What must be chosen before a question of the kind can go. */
const TASK_REQUIRED_VALUES: Readonly<Record<string, Slot[]>> = {
  content_writing: ['valueOne', 'valueTwo'],
  chinese_english_translation: ['valueOne'],
  text_polishing: ['valueOne', 'valueTwo', 'valueThree'],
  travel_guide: ['valueOne', 'valueTwo', 'valueThree', 'valueFour'],
  study_plan: ['valueOne', 'valueTwo'],
  home_fitness: ['valueOne', 'valueTwo', 'valueThree'],
  children_education: ['valueOne', 'valueTwo', 'valueThree'],
  short_video_script: ['valueOne', 'valueTwo'],
  creative_advertising_slogan: ['valueOne', 'valueTwo'],
  code_generation: ['valueOne'],
}

/**
 * A kind that isn't listed requires nothing, and every() on an empty list is true. The Map keeps
 * inherited names such as 'constructor' out here as well.
 */
export const checkTaskValues = (values: TemplateValues, taskKind: string): boolean =>
  (new Map(Object.entries(TASK_REQUIRED_VALUES)).get(taskKind) ?? []).every((slot) => isPresent(values[slot]))
