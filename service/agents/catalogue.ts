/*
 * Holds the agents of the market: a hand-written list of those with behaviour of their own, filled
 * up with generated ones to the wanted size. `makeCatalogue` joins both and gives each agent the
 * fields it lacks, partly from its position in the list. The result sits in `catalogue`, which
 * `setCatalogue` replaces as a whole, and `findAgent` searches whichever list is current. Order
 * matters, because the market page takes its top, favourite and own agents from fixed positions.
 */
import type { AgentDetails } from '../../shared/service/agents'
import book from './samples/book.txt'
import contract from './samples/contract.txt'
import landscape from './samples/landscape.txt'
import person from './samples/person.txt'
import recipe from './samples/recipe.txt'
import recommended from './samples/recommended.txt'
import summary from './samples/summary.txt'
import travel from './samples/travel.txt'
import wish from './samples/wish.txt'

/** An agent of the market. */
export interface Agent extends AgentDetails {
  /**
   * A number here, while requests and the lists of chosen agents hold it as text; compare through
   * `String`, as `findAgent` does.
   */
  botId: number
  bot_name: string
  description: string
  /** A market category. */
  category: number
  tags: string[]
  popularity: number
  /**
   * In milliseconds, counted back from the moment the catalogue is made.
   */
  createdAt: number
  creator: string
  /** Its answers, the next one for each question; without them it tells what it was asked with. */
  answers?: string
  /** The scene behind its conversation. */
  background?: string
  /** What it says first in its conversation. */
  prologue?: string
}

/** By their keys in the market. The last one is that of activities. */
export const CATEGORIES: Record<number, string> = {
  3: 'AI写作',
  4: '生活',
  5: '学习',
  6: '职场',
  7: '绘画',
  25: '活动',
}

const DAY = 24 * 60 * 60_000
const WRITING = 3

/**
 * The four named fields are required; anything else given here overrides the default that
 * `makeCatalogue` would set.
 */
type Own = Pick<Agent, 'botId' | 'bot_name' | 'description' | 'category'> & Partial<Agent>

/** Those that answer in their own way, or lead somewhere else. */
const OWN: Own[] = [
  {
    botId: 3001,
    bot_name: '菜谱顾问',
    description: '说出冰箱里有什么，得到一道二十分钟的菜',
    category: 4,
    answers: recipe,
  },
  {
    botId: 3002,
    bot_name: '合同小助手',
    description: '上传合同，逐条指出要当心的地方',
    category: 6,
    channel: 'contract',
    answers: contract,
  },
  {
    botId: 3003,
    bot_name: '出行规划',
    description: '一问一答地安排一次出行',
    category: 4,
    version: 2,
    background: 'journey',
    answers: travel,
  },
  {
    botId: 3004,
    bot_name: '人物资料',
    description: '同名的人也能分清楚',
    category: 5,
    channel: 'politician',
    answers: person,
  },
  {
    botId: 3005,
    bot_name: '绘本',
    description: '选一个角色，一起写一本有图的书',
    category: 7,
    channel: 'pictureBook',
    background: 'night',
    answers: book,
  },
  { botId: 3006, bot_name: '深度研究', description: '先问清楚，再写成一份报告', category: 5, channel: 'deep_report' },
  { botId: 3007, bot_name: '推荐而来', description: '从一次普通的对话里推荐过来的', category: 6, answers: recommended },
  {
    botId: 3009,
    bot_name: '祝福视频',
    description: '写一段祝福，再请人把它说出来',
    category: 4,
    channel: 'wish',
    answers: wish,
  },
  {
    botId: 3010,
    bot_name: '风景短片',
    description: '说出一处风景，得到一段短片',
    category: 7,
    channel: 'hiDream_video',
    answers: landscape,
  },
  ...Object.entries({
    文档问答: ['plugin-file-20230815', '上传一份文档，围绕它提问'],
    智能评标: ['plugin-pingbiao-20240407', '上传四份以上标书，得到一份比较'],
    翻译助手: ['plugin-trans-2023102401', '翻译文字和图片'],
    邮件助手: ['plugin-mail-2023102401', '说出主题，得到一封邮件'],
    模拟面试: ['plugin-interview-2023102401', '上传简历，先练一遍'],
    内容运营: ['plugin-strand-2023102401', '写一篇适合发布的文章'],
    流程图: ['plugin-xyz-11308143', '把步骤画成流程图'],
  }).map(([bot_name, [pluginId, description = '']], index) => ({
    botId: 3020 + index,
    bot_name,
    description,
    category: 6,
    pluginId,
  })),
  { botId: 2973801, bot_name: '研究助手', description: '在新对话里开始研究', category: 5 },
  { botId: 2468977, bot_name: 'PPT助手', description: '说出主题，得到一份可以放映的幻灯片', category: 6 },
  {
    botId: 2062862,
    bot_name: '年终总结',
    description: '把一年的工作写成让人愿意听的总结',
    category: 6,
    answers: summary,
  },
  { botId: 2468987, bot_name: '专题写作', description: '在新对话里挑一个选题，写成文章', category: WRITING },
  { botId: 2163210, bot_name: '写作平台', description: '打开写作平台的网站', category: WRITING },
  { botId: 2468997, bot_name: '合作伙伴', description: '打开合作伙伴的对话页面', category: 6 },
  { botId: 2546695, bot_name: '简历网站', description: '打开简历网站', category: 6 },
  // ticked tables of the personal space go to this one
  {
    botId: 2121878,
    bot_name: '表格分析',
    description: '上传一张表格，问出里面的数字',
    category: 6,
    channel: 'dataAnalysis',
  },
  // pages never show this one
  { botId: 3008, bot_name: '有声绘本创作助手', description: '已经停用', category: 7 },
]

const SUBJECTS = ['日记', '邮件', '诗歌', '周报', '演讲', '读书', '单词', '菜园', '旅行', '家务', '面试', '速写']
const ROLES = ['小助手', '教练', '点评员', '灵感库', '清单', '陪练', '写作伙伴', '问答', '编辑']

/** So many agents more, which tell what they were asked with. */
function plainAgents(count: number): Own[] {
  // Integer keys come in ascending order, whatever their order in the source: 3, 4, 5, 6, 7, 25.
  // The agents take them in turn, so activities get their share too.
  const categories = Object.keys(CATEGORIES).map(Number)
  return Array.from({ length: count }, (_, index) => {
    const subject = SUBJECTS[index % SUBJECTS.length] ?? ''
    // A round is 12 subjects times 9 roles, 108 names. From the second round on, the number is
    // added to the name to keep it unique: index 108 gives 日记小助手 2.
    const round = Math.floor(index / (SUBJECTS.length * ROLES.length))
    // The role changes only after all subjects have had it: index 11 is 速写小助手, index 12 is 日记教练.
    const role = ROLES[Math.floor(index / SUBJECTS.length) % ROLES.length] ?? ''
    // Numbers start at 4000, clear of those in `OWN`; as `findAgent` returns the first match, a
    // shared number would hide the later agent.
    return {
      botId: 4_000 + index,
      bot_name: `${subject}${role}${round > 0 ? ` ${round + 1}` : ''}`,
      description: `把${subject}这件事变得简单一点`,
      category: categories[index % categories.length] ?? WRITING,
    }
  })
}

/**
 * The size without a wish: 25 agents of `OWN` and 75 generated ones.
 */
const FIRST = 100

/**
 * Importers see the new list after `setCatalogue`, because an exported `let` is a live binding; a
 * copy taken at load would go stale. The line has to stay below the constants that `makeCatalogue`
 * reads, or loading the module fails.
 */
export let catalogue = makeCatalogue(FIRST)

/** `count`: how many the market holds. */
export function setCatalogue(count = FIRST) {
  // Builds everything anew, so changes made to the agent objects are lost and their dates count
  // from now.
  catalogue = makeCatalogue(count)
}

function makeCatalogue(count: number): Agent[] {
  // The agent is spread last, so its own values beat the defaults: 出行规划 keeps version 2. A count
  // below the length of `OWN` adds none but removes none either, so 10 still gives 25. Popularity
  // falls by 97 a place, down to 81 at index 127; from 128 on it would be negative, and the index
  // is used instead.
  return [...OWN, ...plainAgents(count - OWN.length)].map((agent, index) => ({
    channel: '',
    version: 1,
    supportContext: true,
    tags: [CATEGORIES[agent.category] ?? '', index % 3 === 0 ? '热门' : '新手友好'],
    popularity: 12_400 - index * 97 > 0 ? 12_400 - index * 97 : index,
    // one was made yesterday, the others long ago
    createdAt: Date.now() - (index === 0 ? DAY : (30 + index) * DAY),
    creator: index % 2 === 0 ? '晴天工作室' : '小满',
    ...agent,
  }))
}

/**
 * Takes a number or a text; an undefined id simply finds nothing.
 */
export const findAgent = (id: unknown) => catalogue.find(({ botId }) => String(botId) === String(id))
