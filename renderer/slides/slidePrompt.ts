/** Starting text and templates of the editor in which the user describes a slide deck. */
import { slideTexts } from './texts'

/**
 * One block of the editor's content. The prompt that the user starts from is a row of such nodes,
 * and the stores of the slide screens keep lists of them.
 */
export interface EditorNode {
  type: 'plainText' | 'blankText' | 'blankSpan'
  /**
   * Set apart from the type: in the starting value both blanks are of type blankText, and only the
   * second is marked as hiddenPlaceholder. Code that looks for one of the two has to check this
   * field, not the type.
   */
  dataType?: 'blankSpan' | 'hiddenPlaceholder'
  placeholder?: string
  /**
   * A node without text still has one child, whose text is empty, as in blankSpan and in both
   * blanks of the starting value. Code that reads the first child relies on that.
   */
  children: { text: string }[]
}

/** A gap to fill in. */
export const blankSpan: EditorNode = {
  type: 'blankSpan',
  dataType: 'blankSpan',
  placeholder: '',
  children: [{ text: '' }],
}

/**
 * The order counts: fixed text first, then the blank for the theme, then the one for additions.
 * Two stores start with this same array, useEditorValueStore and useEditorValueFromTempStore, so
 * treat it as read-only and set a new array instead; a push into this one could show up in both.
 */
export const initialValue: EditorNode[] = [
  { type: 'plainText', children: [{ text: slideTexts.genPptPrompt }] },
  { type: 'blankText', placeholder: slideTexts.pptThemeContent, children: [{ text: '' }] },
  { type: 'blankText', dataType: 'hiddenPlaceholder', placeholder: slideTexts.pptAddPrompt, children: [{ text: '' }] },
]

/** In a prompt, braces hold the kind of document and square brackets a field that the user fills in. */
export const suggestTask = [
  {
    id: 1,
    taskType: 'thesis_defense',
    title: '论文答辩',
    titleEn: 'Thesis Defense',
    content: '清晰呈现研究过程与结论',
    promptText: '我是[具体专业]专业的学生，请帮我生成一份{论文答辩}PPT，论文主题是[论文主题]。',
    promptTextEn: 'I study [your major]. Make slides for a {thesis defense} on [the topic of the thesis].',
  },
  {
    id: 2,
    taskType: 'year_end_summary',
    title: '年终总结',
    titleEn: 'Annual Report',
    content: '回顾成果，规划来年',
    promptText:
      '我是一名[职业岗位]，请帮我生成一份{年终总结}PPT，包括[核心工作概述、工作成果展示、来年规划与目标]，我的主要工作是[核心工作内容和成果]。',
    promptTextEn:
      'I work as [your job]. Make slides for an {annual report} with [an overview of the work, results, plans and goals for next year]. My main work was [core tasks and results].',
  },
  {
    id: 3,
    taskType: 'teaching_plan',
    title: '教学教案',
    titleEn: 'Teaching Plan',
    content: '让每一节课条理分明',
    promptText: '请面向[年龄学历]的学生，帮我生成一份{教学教案}PPT，教学内容是[具体教学内容]。',
    promptTextEn: 'Make slides for a {teaching plan} for students of [age and level] about [what is taught].',
  },
  {
    id: 4,
    taskType: 'work_plan',
    title: '工作计划',
    titleEn: 'Work Plan',
    content: '目标明确，步骤清晰',
    promptText: '我在[所处行业]行业担任[具体职业]，请帮我生成一份[具体时长：例如月度季度]{工作计划}PPT。',
    promptTextEn:
      'I work in [your industry] as [your job]. Make slides for a {work plan} covering [the period, for example a month or a quarter].',
  },
  {
    id: 5,
    taskType: 'content_planning',
    title: '内容策划',
    titleEn: 'Content Planning',
    content: '把创意变成可执行的方案',
    promptText: '请帮我生成一份[具体类别：例如品牌方案活动方案]{内容策划}PPT，方案内容是[方案内容]。',
    promptTextEn:
      'Make slides for the {content planning} of [the kind, for example a brand or an event] about [what it holds].',
  },
  {
    id: 6,
    taskType: 'market_analysis',
    title: '市场分析',
    titleEn: 'Market Analysis',
    content: '洞察趋势，发现机会',
    promptText: '请帮我生成一份关于[主题]的{市场分析}PPT。',
    promptTextEn: 'Make slides for a {market analysis} of [the topic].',
  },
]
