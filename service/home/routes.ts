/*
 * Supplies the contents of the start page: cards, prompts to try, and examples for pictures and
 * reports. All of it comes from the constants here; the request adds the origin, from which
 * picture and page addresses are built, and the key that picks a list.
 */
import { answers as endpoints } from '../../shared/service/answers'
import { home, type HomeEntry } from '../../shared/service/home'
import type { Call } from '../http/Call'
import { answers } from '../http/routes'

/**
 * Without a second argument the name is also the prompt. The research card passes its own
 * function, so "城市研究" asks "写一份关于夜市的城市研究".
 */
const functions = (names: string[], prompt = (name: string) => name) =>
  names.map((childName) => ({ childId: childName, childName, prompt: prompt(childName) }))

/**
 * The key is the name shown; the value serves as both the id and the last part of the link.
 */
const slides = (origin: string) =>
  Object.entries({ PPT生成: 'home', 模板库: 'themes', 演示排练: 'rehearsal' }).map(([childName, page]) => ({
    childId: page,
    childName,
    link: `${origin}/slides/${page}`,
  }))

/** The built-in cards with one function more each, so that one sees whose list is shown. */
const cards = ({ origin }: Call): HomeEntry[] =>
  [
    {
      parentName: '科研助手',
      link: `${origin}/research/`,
      childList: functions(['论文写作', '论文研读', '学术搜索', '引用核对']),
    },
    {
      parentName: '求职助手',
      link: `${origin}/jobs/entrance`,
      childList: functions(['简历优化', '职业规划', '模拟面试', '岗位对比']),
    },
    {
      parentName: '研究助手',
      link: '暂无',
      childList: functions(
        ['竞品分析', '市场调研', '行业研究', '企业分析', '城市研究'],
        (name) => `写一份关于夜市的${name}`,
      ),
    },
    { parentName: 'PPT助手', link: '暂无', childList: slides(origin) },
  ].map((entry, index) => ({
    parentId: `card-${index}`,
    prompt: '',
    iconUrl: `${origin}/pictures/badge-${encodeURIComponent(entry.parentName ?? '')}.svg`,
    ...entry,
    childList: entry.childList.map((child) => ({
      ...child,
      childIconUrl: `${origin}/pictures/badge-${encodeURIComponent(child.childName)}.svg`,
    })),
  }))

/**
 * Each text is shown and sent unchanged, so whatever is written here also becomes the prompt.
 */
const TRANSLATIONS = [
  '春眠不觉晓，处处闻啼鸟。',
  '请在周五之前把修改后的合同发给我。',
  '这家小店的面条是手工做的。',
  '我快到了，再等我五分钟。 #口语',
  '感谢您的耐心，我们会在两天内回复。 #商务',
  'The kettle is singing; come in from the rain.',
  'Measure twice, cut once.',
]
const STUDIES = [
  '用图形解释为什么三角形内角和是 180 度',
  '一个水池两根水管，多久能注满？',
  '为什么天空是蓝色的？',
  '把“虽然……但是……”改写成三种说法',
  '怎样记住元素周期表的前二十个元素？',
  '3x − 7 = 2(x + 4)，x 是多少？',
  '古诗里的“江南”指哪里？',
]
/**
 * Names are separated by single spaces and so cannot contain one. The place in the list is the
 * number in the picture's address: a name that moves gets another picture.
 */
const PICTURES =
  '清晨的山谷 雨后的街角 书桌上的猫 海边的灯塔 雪地里的邮筒 傍晚的渡船 窗台的薄荷 老桥边的灯会 云上的列车 会发光的树'.split(
    ' ',
  )

/**
 * One entry that holds all the texts, in the same form as the cards, so that every key answers
 * with a list of entries.
 */
const examples = (parentName: string, texts: string[]): HomeEntry[] => [
  { parentName, prompt: '', childList: texts.map((text) => ({ childName: text, prompt: text })) },
]

export const homeRoutes = [
  answers(home.configuration, (call) => {
    // Built anew for each request, because the addresses depend on the origin of the call.
    const places: Record<string, HomeEntry[]> = {
      homeSmartAgentRecommendations: cards(call),
      homeTrademarkArea: [
        { iconUrl: `${call.origin}/pictures/badge-home.svg`, prompt: '你好，你能做什么？', childList: [] },
      ],
      homeTextTranslation: examples('文本翻译', TRANSLATIONS),
      homeQuestionSolvingandQA: examples('解题答疑', STUDIES),
    }
    // A key that is not in the table gives an empty list, not an error.
    return { configs: places[call.text('key')] ?? [] }
  }),
  answers(endpoints.pictureExamples, ({ origin }) =>
    PICTURES.map((name, index) => ({
      imageUrl: `${origin}/pictures/scene-example-${index}.svg`,
      content: `画一张${name}`,
    })),
  ),
  answers(endpoints.deepReportExamples, () => [
    { title: '城市夜市', tag: '城市', text: '研究一下城市夜市怎样才能长久' },
    { title: '社区图书角', tag: '社区', text: '社区图书角为什么有的热闹，有的冷清？' },
    { title: '小学生的晚饭', tag: '生活', text: '双职工家庭怎样安排小学生的晚饭？' },
    { title: '共享雨伞', tag: '商业', text: '共享雨伞为什么没有像共享单车一样普及？' },
    { title: '老桥保护', tag: '历史', text: '还在通行的老桥应当怎样保护？' },
    { title: '远程办公', tag: '职场', text: '每周在家工作两天，对小团队有什么影响？' },
  ]),
]
