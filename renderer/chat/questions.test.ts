/*
 * Checks what buildRequestForm makes of a question and the facts around it. Both tables work
 * alike: a row changes a few values of a shared base, the form is flattened into one line of text,
 * and that line is compared with the expected one, so that order and repeated fields count too.
 * The first table looks at capabilities, memory and the fields common to questions, the second at
 * the endpoint and the fields that belong to one kind of question.
 */
import { expect, test, vi } from 'vitest'
import { CHAT_TYPE } from '../../shared/files'
import type { ChatQuestionRecord } from '../conversation/records'
import type { QuestionPlugins } from '../conversation/asking/questionContext'
import {
  CHATFILE_PLUGINID as CHATFILE,
  EMAIL_PLUGINID as EMAIL,
  INTERVIEW_PLUGINID as INTERVIEW,
  STRAND_PLUGINID as STRAND,
  TRANSLATE_PLUGINID as TRANSLATE,
} from '../markdown/pluginTables'
import type { RequestFacts } from './request/requestFacts'
import { buildRequestForm } from './request/requestForm'

// Vitest runs this before the imports above, so modules that look for window while they load find
// an object. The mock below is hoisted too, and puts an empty module in the place of the
// statistics.
vi.hoisted(() => vi.stubGlobal('window', {}))
vi.mock('../shell/statistics', () => ({}))

/**
 * The second table prints a field holding exactly this message as its bare name, so no other
 * expected value may equal it.
 */
const asked: ChatQuestionRecord = { origin: 'req', message: '黄山怎么玩？', resFunctionType: '' }
/**
 * Thinking and searching are on here, so rows that are not about them switch them off to keep
 * their expected line short. Changes are spread over this one level deep: a row replaces a whole
 * taskMemory.
 */
const facts: RequestFacts = {
  chatId: '7',
  lastSid: '',
  fileKind: null,
  remembers: false,
  taskMemory: {},
  thinksDeeply: true,
  searches: true,
}
/**
 * All three keys are filled. The row with half a memory gives only taskType, and its form then has
 * brant_memory but no taskMemory field.
 */
const task = { taskType: 't', sceneId: 's', intent: 'i' }

// Capabilities appear as bare values, so brant_search may stand twice: the second one goes when
// searching is off, and also when the question is about files, although searches stays true. A
// picture question has no capabilities at all.
test.each<[string, Partial<ChatQuestionRecord>, Partial<RequestFacts>, string]>([
  ['a plain one', {}, {}, 'brant_search deep_think brant_search chatId=7'],
  ['without searching', {}, { searches: false }, 'brant_search deep_think chatId=7'],
  ['about files', {}, { fileKind: CHAT_TYPE.OCR }, 'brant_search deep_think chatId=7'],
  ['for a picture', { resFunctionType: 'image_generation' }, {}, 'chatId=7'],
  [
    'with a quote, after an answer',
    { quote: '原文' },
    { lastSid: 's1', thinksDeeply: false, searches: false },
    'quote=原文 brant_search chatId=7 sid=s1',
  ],
  [
    'with half a memory',
    {},
    { remembers: true, taskMemory: { taskType: 't' }, searches: false, thinksDeeply: false },
    'brant_memory brant_search chatId=7',
  ],
  [
    'with a memory',
    {},
    { remembers: true, taskMemory: task, searches: false, thinksDeeply: false },
    `brant_memory taskMemory=${JSON.stringify(task)} brant_search chatId=7`,
  ],
])('the form of a question: %s', (_what, question, change, expected) => {
  // The fixed time makes fd predictable: the last six digits of 1700000012345 are 012345, with the
  // leading zero kept because the field is text.
  const { form } = buildRequestForm({ ...asked, ...question }, { ...facts, ...change }, 1_700_000_012_345)
  const fields = [...form].flatMap(([name, value]) => {
    if (['fd', 'isBot', 'text'].includes(name) || typeof value !== 'string') return []
    return name === 'capabilities' ? value : `${name}=${value}`
  })
  expect(fields.join(' ')).toBe(expected)
  expect([form.get('fd'), form.get('isBot'), form.get('text')]).toEqual(['012345', '0', asked.message])
})

const agent = (channel: string, version = 1): Partial<RequestFacts> => ({ agent: { id: 9, channel, version } })
/**
 * What a row passes is spread last, so it can add a document, a translation or an article beside
 * the chosen plugin. Rows for a plugin that is enabled but not selected write the object out, with
 * enabled as a list separated by commas.
 */
const plugin = (id: string, more: Partial<QuestionPlugins> = {}): Partial<RequestFacts> => ({
  plugins: { selected: [id], enabled: '', ...more },
})
const article = { title: '题', content: '文', fileId: 5, category: '类', style: '风', expectWordNum: 800 }
/**
 * The same values as in article, in the order in which the form must have them; a change to one
 * needs the other.
 */
const articleFields = 'title=题 content=文 fileId=5 category=类 style=风 expectWordNum=800'
const file = { fileId: 3, fileUrl: 'u' }
/**
 * Makes a row ask for an answer again. isEdited shows up as edit=false, while lastSid stays out of
 * the expected line because sid is among the common fields.
 */
const anew = { again: { isEdited: false }, lastSid: 's' }

/** The fields that the rule brings, in their order; those of every question are left out. */
test.each<[string, string, Partial<RequestFacts>, string, Partial<ChatQuestionRecord>?]>([
  ['a contract', 'chat', { fileKind: CHAT_TYPE.Contract }, 'text'],
  ['documents', 'multi/web/chat', { fileKind: CHAT_TYPE.MultiDocument }, 'text'],
  [
    'the first about a file',
    'file_chat',
    { ...plugin(CHATFILE, { document: { fileName: 'a' } }), isFirst: true },
    'fileName=a',
  ],
  [
    'another document, later',
    'file_chat',
    { plugins: { selected: [], enabled: CHATFILE, document: { fileName: 'b' } } },
    'fileName=b',
  ],
  ['a later one', 'file_chat', { plugins: { selected: [], enabled: `x,${CHATFILE}` } }, 'text'],
  [
    'a text to translate',
    'trans_text',
    plugin(TRANSLATE, { translation: { type: 'text', content: '', imgUrl: '', from: 'cn', to: 'en' } }),
    'text from=cn to=en',
  ],
  [
    'a picture to translate',
    'trans_img',
    plugin(TRANSLATE, { translation: { type: 'image', content: '', imgUrl: 'i', from: 'cn', to: 'en' } }),
    'imgUrl=i from=cn to=en',
  ],
  [
    'a letter',
    'mail_chat',
    plugin(EMAIL, { email: { textExpected: 'e', textReference: 'r' } }),
    'text= textExpected=e textReference=r',
  ],
  [
    'an interview',
    'interview_chat',
    { plugins: { selected: [], enabled: INTERVIEW, interview: { fileUrl: '', fileName: '', roleType: 1 } } },
    'text fileUrl= fileName= roleType=1',
  ],
  ['an article', 'strand_chat', plugin(STRAND, { article }), `text= ${articleFields}`],
  ['an agent with steps', 'chat', { ...agent('wtp2', 2), isWorkflowOpen: true }, 'text workflowOperation=resume'],
  [
    'a politician',
    'politician-chat',
    { agent: { id: 9, channel: 'politician', version: 1, personId: 4 } },
    'text personId=4',
  ],
  ['wtp', 'wtp/getUrl', agent('wtp'), 'text'],
  [
    'a picture book',
    'story/chat',
    { agent: { id: 9, channel: 'pictureBook', version: 1, roles: ['甲', '乙'] } },
    'text roles=甲、乙',
  ],
  ['films', 'hidream-chat', agent('hiDream_video'), 'text'],
  ['data', 'cus/chat', agent('dataAnalysis'), 'text'],
  ['a deep report', 'web/deep_report/chat', agent('deep_report'), 'text ask path=v2'],
  [
    'slides',
    'pallora',
    { slideTemplate: 7, files: [file], locale: 'en' },
    'text templateId=7 targetLang=en fileUrl=u fileId=3',
    { resFunctionType: 'ppt_generation' },
  ],
  [
    'branded writing',
    'melvar',
    { files: [file, { fileId: 4 }], writing: { kind: 'xhs', categoryCode: 'c' } },
    'text fileIds=3,4, articleType=2 topic expectWordType= categoryCode=c style=',
    { resFunctionType: 'zq_melvar' },
  ],
  ['a deep search', 'searchChat', {}, 'text isDeepSearch=1', { resFunctionType: 'ai_search_deep' }],
  ['news', 'searchChat', {}, 'text isDeepSearch=2', { resFunctionType: 'ai_news' }],
  ['a character', 'chat', { character: { id: 1 } }, 'text'],
  ['its greeting', 'greet', { character: { id: 1, isGreeting: true } }, 'text'],

  ['research', 'searchChat', {}, 'text isDeepSearch=3', { resFunctionType: 'ai_search' }],
  [
    'an agent with a file, after a jump',
    'chat',
    { agent: { id: 9, channel: 'x', version: 1, fileId: 6 }, jump: { sid: 'j' } },
    'category=7 normalSid=j text systemFileId=6',
  ],

  ['an agent, anew', 'reAnswer', { ...agent('x'), ...anew }, 'edit=false text'],
  ['other words', 'reAnswer', { ...agent('x'), again: { isEdited: true } }, 'edit=true text'],
  ['documents, anew', 'multi/web/reAnswer', { fileKind: CHAT_TYPE.OCR, ...anew }, 'edit=false text'],
  ['a file, anew', 'file_reAnswer', { ...plugin(CHATFILE), ...anew }, 'edit=false text'],
  ['a letter, anew', 'mile_reAnswer', { ...plugin(EMAIL), ...anew }, 'edit=false text text'],
  ['an interview, anew', 'interview_reAnswer', { ...plugin(INTERVIEW), ...anew }, 'edit=false text text'],
  [
    'an article, anew',
    'strand_reAnswer',
    { ...plugin(STRAND, { article }), ...anew },
    `edit=false text= ${articleFields}`,
  ],
  ['wtp, anew', 'wtp/getUrl', { ...agent('wtp'), ...anew }, 'edit=false reanswer=true text'],
  ['data, anew', 'cus/reAnswer', { ...agent('zdm'), ...anew }, 'edit=false text'],
  [
    'a picture book, anew',
    'story/reAnswer',
    { ...agent('pictureBook'), ...anew, earlierSid: 'e' },
    'edit=false roles= lastSid=e text',
  ],
  [
    'slides, anew',
    'pallora_reanswer',
    { ...anew, lastSid: 'chatPallora1' },
    'edit=false text templateId=0 targetLang=cn',
  ],
  ['branded writing, anew', 'melvarReAnswer', { ...anew, isWriting: true }, 'edit=false text topic'],
  ['a search, anew', 'reAnswerSearchChat', anew, 'edit=false text isDeepSearch=0', { resFunctionType: 'ai_search' }],
])('%s goes to %s', (_what, endpoint, change, expected, question) => {
  // Rows without a fifth entry leave question undefined, and spreading that adds nothing. The time
  // is 0 because fd is not compared here.
  const request = buildRequestForm({ ...asked, ...question }, { ...facts, clientType: '8', ...change }, 0)
  // Anchored at both sides of the name, so a row that expects chat fails on file_chat or
  // multi/web/chat.
  expect(request.endpoint).toMatch(new RegExp(`/chat_message/${endpoint}$`))
  const common = ['fd', 'isBot', 'botId', 'capabilities', 'clientType', 'chatId', 'sid']
  // A bare name means that the field holds the question itself: "text ask path=v2" has it in both
  // text and ask, and "text text" has the field twice. "text=" stands for an empty text, as in the
  // letter.
  const fields = [...request.form].flatMap(([name, value]) =>
    common.includes(name) ? [] : value === asked.message ? name : `${name}=${value as string}`,
  )
  expect(fields.join(' ')).toBe(expected)
  // clientType is dropped from the line above, so it is checked on its own.
  expect(request.form.get('clientType')).toBe('8')
})
