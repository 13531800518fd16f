/*
 * Turns fixed tables into the records that the routes hand out: sample questions by category, and
 * skills together with connectors. Both functions take the origin of the service, since pictures
 * and links are written as full addresses. Nothing is stored. Category and case ids are counted
 * from positions in the table, so an entry put in the middle renumbers those behind it.
 */
import type { TaskCapability, TaskCase, TaskCategoryRecord } from '../../shared/service/taskAssistant'
import { sampleAddress } from '../files/samples'

const TABLE = '半年收支.xlsx'

/** Each of these questions leads to a sample task. */
const CATEGORIES: Record<string, string[]> = {
  通用: [
    '写一份老街夜市的调研报告',
    '分析这张半年收支表格，看看钱花在哪里',
    '做一份讲怎样把会议开短的幻灯片',
    '为街角咖啡节设计四张海报',
    '做一个专注计时器的小网页',
    '帮我整理文件，按工作和生活分好',
  ],
  写报告: ['写一份社区图书角的运营方案', '写一份老街夜市的调研报告', '写一份上半年志愿活动的总结'],
  分析数据: ['分析这张半年收支表格，看看钱花在哪里', '从这张收支表里找出可以省的三笔钱', '把这份账单数据画成图'],
  做幻灯片: ['做一份讲怎样把会议开短的幻灯片', '把“少开会”的想法做成五页 PPT', '准备一次十分钟的团队演讲'],
  设计图片: ['为街角咖啡节设计四张海报', '给咖啡节画一组插画', '设计一张活动封面'],
  做网页: ['做一个专注计时器的小网页', '做一个可以离线用的计时器', '写一个上课用的倒计时页面'],
}

/** Questions about a table bring one along. */
const NEEDS_TABLE = /这张|这份账单/

/**
 * The first category has id 1 and cases 100 to 105, the second has id 2 and begins at 200; more
 * than 100 questions in one would run into the ids of the next. Pictures count from 0, so category
 * 1 shows scene-0.svg.
 */
export const categories = (origin: string): TaskCategoryRecord[] =>
  Object.entries(CATEGORIES).map(([categoryName, questions], index) => ({
    id: index + 1,
    categoryName,
    imageUrl: `${origin}/pictures/scene-${index}.svg`,
    cases: questions.map((question, position): TaskCase => ({
      id: (index + 1) * 100 + position,
      question,
      deeplink: `${origin}/desk?query=${encodeURIComponent(question)}`,
      ...(NEEDS_TABLE.test(question) && { attachmentUrl: sampleAddress(origin, TABLE), attachmentName: TABLE }),
    })),
  }))

type Entry = [key: string, title: string, description: string]

const SKILLS: Entry[] = [
  ['document-writer', '文档写作', '把资料写成结构清楚、可以直接发出去的文档'],
  ['table-analyst', '表格分析', '找出表格里的变化、异常和原因，并画成图'],
  ['slide-maker', '幻灯片制作', '一页只讲一件事，配上简洁的版式'],
  ['poster-designer', '海报设计', '同一主题给出几种风格，方便挑选'],
  ['web-builder', '网页制作', '做成一个文件的小网页，离线也能用'],
  ['meeting-notes', '会议纪要', '从记录里整理出决定、负责人和时间'],
  ['translator', '专业翻译', '统一术语，保留原文的格式'],
  ['proofreader', '校对', '检查错别字、标点和前后不一致的说法'],
]
const CONNECTORS: Entry[] = [
  ['calendar', '日历', '查看空闲时间，安排日程'],
  ['mailbox', '邮箱', '查找邮件，起草回复'],
  ['cloud-drive', '云盘', '读取和保存云盘里的文件'],
  ['issue-tracker', '任务看板', '查看和更新团队的任务'],
]

/**
 * Skills have to come first in the joined list, because position alone tells the kind: with eight
 * skills, index 7 is still a skill and index 8, the calendar, is the first mcp.
 */
export const capabilities = (origin: string): TaskCapability[] =>
  [...SKILLS, ...CONNECTORS].map(([key, title, description], index) => ({
    kind: index < SKILLS.length ? 'skill' : 'mcp',
    key,
    title,
    description,
    icon: `${origin}/pictures/badge-${key}.svg`,
  }))
