/** What the assistant is good at, as cards: from the service's list, or from the built-in one. */
import type { HomeEntry } from '../../../shared/service/home'
import { configuration } from '../../shell/configuration'
import { config } from '../../shell/environment'
import { drawings } from './drawings'

/**
 * Texts are never missing here: toFeatureCards writes an empty string for an absent icon, picture,
 * prompt or link, so a check for truth is enough.
 */
export interface FeatureFunction {
  icon: string
  text: string
  backgroundImageUrl: string
  prompt: string
  link: string
}

export interface FeatureCard {
  id: string
  text: string
  textId: string
  /** Its kind. */
  buttonsName: string
  icon: string
  link: string
  /**
   * All functions of the entry in its order, also those a card has no room for; the place in this
   * list is what a click reports as index.
   */
  functions: FeatureFunction[]
}

type Kind = Pick<FeatureCard, 'id' | 'text' | 'textId' | 'buttonsName'>
/**
 * The name serves as textId and buttonsName and is the id unless given, as with
 * research_assistant, whose clicks are handled as ai_search_deep.
 */
const kind = (id: string, text: string, name = id): Kind => ({ id, text, textId: name, buttonsName: name })

/** The first whose words occur in the names of the functions. */
const kinds: readonly [words: RegExp, kind: Kind][] = [
  [/论文|学术|科研/, kind('ondrel_paper', '科研助手')],
  [/简历|职业|面试/, kind('resume_bot', '求职助手')],
  [/竞品|市场|行业|企业/, kind('research_assistant', '研究助手', 'ai_search_deep')],
  [/PPT|模板|生成|演示/, kind('ppt_assistant', 'PPT助手', 'ppt_generation')],
]

function kindOf(names: string, position: number): Kind {
  // The order of the kinds decides when several match: "PPT生成市场调研" fits the third and the fourth
  // and becomes the third. Without a match the place decides, so an unknown card at position 3
  // becomes the PPT assistant, and one at position 4, past the end of the list, gets the general
  // "card_4".
  const known = kinds.find(([words]) => words.test(names)) ?? kinds[position]
  return known?.[1] ?? kind(`card_${position}`, '智能助手')
}

/**
 * The entry's parentName is not used; the title comes from the kind. The children's names are
 * joined without a separator before they are matched, so "甲行" and "业乙" together contain "行业".
 */
export const toFeatureCards = (entries: readonly HomeEntry[]): FeatureCard[] =>
  entries.map(({ iconUrl = '', link = '', childList = [] }, position) => ({
    ...kindOf(childList.map(({ childName }) => childName).join(''), position),
    icon: iconUrl,
    link,
    functions: childList.map((child) => ({
      icon: child.childIconUrl ?? '',
      text: child.childName,
      backgroundImageUrl: child.backgroundImageUrl ?? '',
      prompt: child.prompt ?? '',
      link: child.link ?? '',
    })),
  }))

const NO_LINK = '暂无'
/**
 * The list can say "暂无" in place of a link, so a check for an empty string alone would try to open
 * that word.
 */
export const hasLink = (link: string): boolean => link !== '' && link !== NO_LINK

/**
 * Has the service's own shape and goes through the same toFeatureCards. The names of the functions
 * must keep matching the intended kind, since the kind decides what a click does. Functions
 * without a link fall back on their card's link, and those with a prompt start research with it.
 */
export const DEFAULT_FEATURE_CARDS: readonly HomeEntry[] = [
  {
    parentId: 'researchAssistant',
    parentName: '科研助手',
    link: configuration.partners.research,
    childList: [
      { childId: 'essayWriting', childName: '论文写作', childIconUrl: drawings.pen },
      { childId: 'thesisStudy', childName: '论文研读', childIconUrl: drawings.book },
      { childId: 'academicSearch', childName: '学术搜索', childIconUrl: drawings.glass },
    ],
  },
  {
    parentId: 'jobSearchAssistant',
    parentName: '求职助手',
    iconUrl: drawings.person,
    link: configuration.partners.resume,
    childList: [
      { childId: 'cVOptimisation', childName: '简历优化', backgroundImageUrl: drawings.person },
      { childId: 'careerPlanning', childName: '职业规划', backgroundImageUrl: drawings.compass },
      { childId: 'mockInterviews', childName: '模拟面试', backgroundImageUrl: drawings.talk },
    ],
  },
  {
    parentId: 'studyAssistant',
    parentName: '研究助手',
    link: NO_LINK,
    childList: [
      {
        childId: 'competitiveAnalysis',
        childName: '竞品分析',
        childIconUrl: drawings.bars,
        prompt: '全球主流 AI Agent 产品全景透视，核心能力和应用场景分析',
      },
      {
        childId: 'marketResearch',
        childName: '市场调研',
        childIconUrl: drawings.share,
        prompt: 'Z世代消费崛起背景下的全球潮玩市场潜力和用户分析',
      },
      {
        childId: 'industryResearch',
        childName: '行业研究',
        childIconUrl: drawings.trend,
        prompt: '大模型产业链的主要挑战和瓶颈：技术/市场/政策视角及国内外对比',
      },
      {
        childId: 'enterpriseAnalysis',
        childName: '企业分析',
        childIconUrl: drawings.house,
        prompt: '新能源赛道头部玩家核心业务解构和国际化竞争策略',
      },
    ],
  },
  {
    parentId: 'PPTAssistant',
    parentName: 'PPT助手',
    link: NO_LINK,
    childList: [
      { childId: 'PPTGeneration', childName: 'PPT生成', childIconUrl: drawings.screen, link: `${config.PALLORA}/home` },
      {
        childId: 'templateLibrary',
        childName: '模板库',
        childIconUrl: drawings.tiles,
        link: `${config.PALLORA}/themes`,
      },
    ],
  },
]
