/**
 * Where a question goes and what it takes along. The rules are read in order: each that fits adds its fields, and the last
 * one that names an endpoint decides. A field may come more than once.
 */
import type { ChatQuestionRecord } from '../../conversation'
import { answerStreams, olderAnswerPaths as older } from '../../../shared/service/answerStreams'
import type { Id } from '../../../shared/service/endpoint'
import {
  CHATFILE_PLUGINID,
  EMAIL_PLUGINID,
  INTERVIEW_PLUGINID,
  STRAND_PLUGINID,
  TRANSLATE_PLUGINID,
} from '../../markdown'
import { CHAT_TYPE_URL_MAP } from '../../uploads'
import type { RequestFacts } from './requestFacts'

/**
 * Pairs let a name repeat, as capabilities does in choices. A record holds each name once, and its
 * undefined values don't reach the form.
 */
export type Field = [name: string, value: string]
type Fields = Record<string, string | Id | undefined>

/**
 * Both parts may be missing. A rule without an endpoint, or whose endpoint gives undefined, leaves
 * the decision to the rules before it.
 */
export interface EndpointRule {
  when: (question: ChatQuestionRecord, facts: RequestFacts) => boolean
  /** A path of the service or a whole address. */
  endpoint?: (facts: RequestFacts, question: ChatQuestionRecord) => string | undefined
  fields?: (question: ChatQuestionRecord, facts: RequestFacts) => Fields | Field[]
}

const { ask, askAgain } = answerStreams

const always = (): boolean => true
const agentOf =
  (...channels: string[]) =>
  (_question: ChatQuestionRecord, { agent }: RequestFacts): boolean =>
    agent !== undefined && channels.includes(agent.channel)
/**
 * An agent without a version counts as 0, and so does a question without an agent; neither is a
 * workflow.
 */
const isWorkflow = (_question: ChatQuestionRecord, { agent }: RequestFacts): boolean => (agent?.version ?? 0) >= 2
const asks =
  (...capabilities: string[]) =>
  ({ resFunctionType = '' }: ChatQuestionRecord): boolean =>
    capabilities.includes(resFunctionType)

/** The chosen plugins count; without any, that of the conversation. */
const uses =
  (id: string) =>
  (_question: ChatQuestionRecord, { plugins }: RequestFacts): boolean => {
    if (!plugins) return false
    // Ids are compared as text, since the chosen ones may not be strings.
    const isChosen = plugins.selected.some((selected) => String(selected) === id)
    // This plugin is also found among several enabled ones separated by commas, and beside other
    // chosen plugins.
    if (id === CHATFILE_PLUGINID) return isChosen || plugins.enabled.split(',').includes(id)
    // The others need enabled to be exactly their id, so a list of two ids matches neither of
    // them.
    return isChosen || (plugins.selected.length === 0 && plugins.enabled === id)
  }

/** Only the first that fits. */
function firstOf(rules: EndpointRule[]): EndpointRule {
  // Endpoint and fields each search again with the same question and facts, so both come from the
  // same rule. If that rule names no endpoint, the group names none either.
  const find = (question: ChatQuestionRecord, facts: RequestFacts) => rules.find(({ when }) => when(question, facts))
  return {
    when: always,
    endpoint: (facts, question) => find(question, facts)?.endpoint?.(facts, question),
    fields: (question, facts) => find(question, facts)?.fields?.(question, facts) ?? [],
  }
}

/**
 * An attached document is enough, even when the plugin is neither chosen nor enabled.
 */
const hasDocument = (question: ChatQuestionRecord, facts: RequestFacts): boolean =>
  uses(CHATFILE_PLUGINID)(question, facts) || Boolean(facts.plugins?.document)

const clientField = ({ clientType }: RequestFacts): Fields => ({ clientType })
const articleFields = ({ plugins }: RequestFacts): Fields => ({ ...plugins?.article })
/** An article is written from its title and text, not from the question. */
const articleText = ({ message }: ChatQuestionRecord, { plugins }: RequestFacts): string =>
  plugins?.article?.title || plugins?.article?.content ? '' : message

/** Specials have an answer of their own kind: searching and thinking aren't for them. */
const specialCapabilities = new Set(['ai_search', 'ppt_generation', 'image_generation', 'zq_melvar'])
/**
 * Also read by buildRequestForm, which gives plain questions a search capability and the automatic
 * thinking pattern.
 */
export const isPlain = ({ resFunctionType = '' }: ChatQuestionRecord, { agent, character }: RequestFacts): boolean =>
  !agent && !character && !specialCapabilities.has(resFunctionType)

const choices: EndpointRule = {
  when: isPlain,
  // Both switches on without a file give two capabilities fields. With a file kind, which may be
  // 0, thinking displaces searching and only deep_think is added.
  fields: (_question, { thinksDeeply, searches, fileKind }) => [
    ...(thinksDeeply ? ([['capabilities', 'deep_think']] satisfies Field[]) : []),
    ...(searches && (typeof fileKind !== 'number' || !thinksDeeply)
      ? ([['capabilities', 'brant_search']] satisfies Field[])
      : []),
  ],
}
const conversation: EndpointRule = {
  when: always,
  // An empty lastSid becomes undefined, so a conversation without an answer sends no sid at all.
  fields: (_question, { chatId, lastSid }) => ({ chatId, sid: lastSid || undefined }),
}

const rolesOf = ({ agent }: RequestFacts): string => (agent?.roles ?? []).join('、')
const ownChannels = ['brantcode', 'dataAnalysis', 'zdm', 'o1Math', 'gener7']

/**
 * Only the first file goes, and only when it has both address and id. Otherwise the spread value
 * is falsy and adds no fields.
 */
function slideFields(_question: ChatQuestionRecord, { slideTemplate = 0, locale, files = [] }: RequestFacts): Fields {
  const [file] = files
  return {
    templateId: slideTemplate,
    targetLang: locale === 'en' ? 'en' : 'cn',
    ...(file?.fileUrl && file.fileId && { fileUrl: file.fileUrl, fileId: file.fileId }),
  }
}

function translationFields({ message }: ChatQuestionRecord, facts: RequestFacts): Fields {
  const { type, content, imgUrl, from, to } = facts.plugins?.translation ?? {}
  if (type === 'image') return { ...clientField(facts), imgUrl, from, to }
  // What was typed comes first: type text with an empty message and the content "abc" sends "abc".
  // Without a type, the content is never used.
  const text = type === 'text' || type === 'generate' ? message || content : message
  // The languages go along only for a text whose source language is set, the same condition under
  // which translationEndpoint picks the text path.
  return { ...clientField(facts), text, ...(type === 'text' && from && { from, to }) }
}

function translationEndpoint({ plugins }: RequestFacts): string {
  const { type, from } = plugins?.translation ?? {}
  if (type === 'image') return older.translatePicture
  return type === 'text' && from ? older.translateText : ask.path
}

/**
 * Order matters, since the last endpoint wins. The first group gives the default, the workflow
 * rule replaces it, and agents and capabilities come later to override both. An agent of version 2
 * on the channel wtp therefore still goes to siteAddress.
 */
export const newQuestionRules: EndpointRule[] = [
  firstOf([
    {
      when: hasDocument,
      endpoint: () => older.chatFile,
      // With a document its name goes instead of the text, so the message is not among these
      // fields.
      fields: ({ message }, facts) => ({
        ...clientField(facts),
        ...(facts.plugins?.document ? { fileName: facts.plugins.document.fileName } : { text: message }),
      }),
    },
    { when: uses(TRANSLATE_PLUGINID), endpoint: translationEndpoint, fields: translationFields },
    {
      when: uses(EMAIL_PLUGINID),
      endpoint: () => older.mail,
      fields: ({ message }, facts) => {
        const { textExpected = '', textReference = '' } = facts.plugins?.email ?? {}
        // Once an expected text is given, the typed message is dropped, but text still goes as an
        // empty value, as an empty string is not left out of the form.
        return { ...clientField(facts), text: textExpected ? '' : message, textExpected, textReference }
      },
    },
    {
      when: uses(INTERVIEW_PLUGINID),
      endpoint: () => older.interview,
      fields: ({ message }, facts) => {
        const { fileUrl = '', fileName = '', roleType = 0 } = facts.plugins?.interview ?? {}
        // An interview file displaces the message in the same way. Without one, fileUrl and
        // fileName go empty and roleType as 0.
        return { ...clientField(facts), text: fileUrl ? '' : message, fileUrl, fileName, roleType }
      },
    },
    {
      when: uses(STRAND_PLUGINID),
      endpoint: () => older.article,
      fields: (question, facts) => ({
        ...clientField(facts),
        text: articleText(question, facts),
        ...articleFields(facts),
      }),
    },
    {
      when: always,
      // The check for a number lets kind 0 through, which a plain truth test would lose. A kind
      // without a path in the map falls back to the general one.
      endpoint: ({ fileKind }) => (typeof fileKind === 'number' && CHAT_TYPE_URL_MAP.normal[fileKind]) || ask.path,
      fields: ({ message }, facts) => ({ ...clientField(facts), text: message }),
    },
  ]),
  choices,
  { when: isWorkflow, endpoint: () => ask.path },
  {
    when: agentOf('politician'),
    endpoint: () => older.person,
    fields: (_question, { agent }) => ({ personId: agent?.personId }),
  },
  { when: agentOf('wtp'), endpoint: () => older.siteAddress },
  {
    when: agentOf('pictureBook'),
    endpoint: () => older.story,
    fields: (_question, facts) => ({ roles: rolesOf(facts) }),
  },
  { when: agentOf('hiDream_video', 'hiDream_pic'), endpoint: () => older.picture },
  { when: agentOf(...ownChannels), endpoint: () => older.customAgent },
  {
    // Either the fact or the agent is enough. An agent without a chosen report gets v2 as its
    // path.
    when: (question, facts) => facts.deepReport !== undefined || agentOf('deep_report')(question, facts),
    endpoint: () => older.report,
    fields: ({ message }, { deepReport = 'v2' }) => ({ ask: message, path: deepReport }),
  },
  conversation,
  {
    when: (question, facts) => asks('ppt_generation')(question) || agentOf('palloraBot')(question, facts),
    endpoint: () => older.slides,
    fields: slideFields,
  },
  {
    // Branded writing takes this path for the first question only; later ones keep the endpoint
    // found before. The capability takes it every time.
    when: (question, { isWriting, isFirst }) => asks('zq_melvar')(question) || Boolean(isWriting && isFirst),
    endpoint: () => older.writing,
    // Each id is followed by a comma, so the ids 4 and 5 become "4,5,". Whether they go at all
    // depends on the first file having address and id. The article type is 1 for common, 2 for xhs
    // and 3 for everything else, including no writing settings.
    fields: ({ message }, { files = [], writing }) => ({
      ...(files[0]?.fileUrl && files[0].fileId && { fileIds: files.map(({ fileId }) => `${fileId},`).join('') }),
      articleType: writing?.kind === 'common' ? 1 : writing?.kind === 'xhs' ? 2 : 3,
      topic: message,
      expectWordType: writing?.expectWordType ?? '',
      ...(writing?.kind === 'xhs'
        ? { categoryCode: writing.categoryCode ?? '' }
        : { category: writing?.category ?? '' }),
      style: writing?.style ?? '',
    }),
  },
  {
    // This rule stands after the one for reports and would take their endpoint, so it steps aside
    // when a report is wanted.
    when: (question, { deepReport }) =>
      deepReport === undefined &&
      asks('ai_search', 'ai_search_deep', 'ai_news', 'ai_search_page', 'hot_search')(question),
    endpoint: () => older.research,
    fields: ({ resFunctionType }) => ({
      isDeepSearch: resFunctionType === 'ai_search_deep' ? 1 : resFunctionType === 'ai_news' ? 2 : 3,
    }),
  },
  {
    when: isWorkflow,
    // An operation given explicitly wins. Otherwise an open workflow is resumed, and without one
    // the field stays away.
    fields: (_question, { workflowOperation, isWorkflowOpen }) => ({
      workflowOperation: workflowOperation ?? (isWorkflowOpen ? 'resume' : undefined),
    }),
  },
]

/** For another answer to a question, and for one in other words. */
export const reAnswerRules: EndpointRule[] = [
  { when: always, fields: (_question, { again }) => ({ edit: String(again?.isEdited ?? false) }) },
  firstOf([
    { when: hasDocument, endpoint: () => older.chatFileAgain, fields: (_question, facts) => clientField(facts) },
    {
      when: uses(EMAIL_PLUGINID),
      endpoint: () => older.mailAgain,
      fields: ({ message }, facts) => ({ ...clientField(facts), text: message }),
    },
    {
      when: uses(INTERVIEW_PLUGINID),
      endpoint: () => older.interviewAgain,
      fields: ({ message }, facts) => ({ ...clientField(facts), text: message }),
    },
    {
      when: uses(STRAND_PLUGINID),
      endpoint: () => older.articleAgain,
      fields: (question, facts) => ({
        ...clientField(facts),
        text: articleText(question, facts),
        ...articleFields(facts),
      }),
    },
    {
      when: always,
      // Here the same file kinds lead to the paths for another answer, with the general one as the
      // fallback again.
      endpoint: ({ fileKind }) =>
        (typeof fileKind === 'number' && CHAT_TYPE_URL_MAP.reAnswer[fileKind]) || askAgain.path,
      fields: ({ quote }, facts) => ({ quote: quote || undefined, ...clientField(facts) }),
    },
  ]),
  choices,
  { when: isWorkflow, endpoint: () => askAgain.path },
  { when: agentOf('wtp'), endpoint: () => older.siteAddress, fields: () => ({ reanswer: 'true' }) },
  { when: agentOf(...ownChannels), endpoint: () => older.customAgentAgain },
  {
    when: agentOf('pictureBook'),
    endpoint: () => older.storyAgain,
    // The field names the answer before the one being replaced, and goes empty when there is none.
    fields: (_question, facts) => ({ roles: rolesOf(facts), lastSid: facts.earlierSid ?? '' }),
  },
  conversation,
  firstOf([
    {
      // An enabled or chosen plugin is needed here; a document alone is not enough, unlike in
      // hasDocument. Without a document name the message serves as the file name.
      when: (question, facts) => uses(CHATFILE_PLUGINID)(question, facts) && Boolean(facts.isFirst),
      fields: ({ message }, { plugins }) => ({ fileName: plugins?.document?.fileName || message }),
    },
    {
      // Articles are left out because their text was already added by the first group, and may be
      // empty on purpose. For the others an empty message adds no text here.
      when: (question, facts) => !uses(STRAND_PLUGINID)(question, facts),
      fields: ({ message }) => ({ text: message || undefined }),
    },
  ]),
  {
    // Slides are recognised by the id of the newest answer, whatever the agent or capability of
    // the question is.
    when: (_question, { lastSid }) => lastSid.includes('chatPallora'),
    endpoint: () => older.slidesAgain,
    fields: slideFields,
  },
  {
    // Any question in branded writing fits, not just the first as in newQuestionRules.
    when: (_question, { isWriting }) => Boolean(isWriting),
    endpoint: () => older.writingAgain,
    fields: ({ message }, { files: [file] = [] }) => ({
      fileIds: file?.fileUrl && file.fileId ? file.fileId : undefined,
      topic: message,
    }),
  },
  {
    when: asks('ai_search', 'ai_search_deep', 'ai_search_page'),
    endpoint: () => older.researchAgain,
    // The numbers differ from those of a new question: ai_search_deep is 1 in both, but ai_search
    // is 0 here and 3 there.
    fields: ({ resFunctionType }) => ({ isDeepSearch: resFunctionType === 'ai_search_deep' ? 1 : 0 }),
  },
]
