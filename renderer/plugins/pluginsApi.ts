/*
 * The plugins' calls to the service. A function here puts its arguments into the path, query or
 * body of one endpoint and returns what `call` gives. Nothing is kept or caught, so failures reach
 * the callers, such as returnFromConsent and the stores in storing.ts.
 */
import type { Id } from '../../shared/service/endpoint'
import { articles, bids, chatFiles, plugins } from '../../shared/service/plugins'
import { call } from '../shell/api/call'

const MARKET_PAGE = 50
/**
 * Callers name only the page number, so a change of size also changes which titles a given number
 * brings.
 */
const TITLES_PAGE = 6

/**
 * infoId goes into the path; the rest, code and redirectUri, becomes the query.
 */
export const pluginAuthCallback = ({ infoId, ...query }: { infoId: Id; code: string; redirectUri: string }) =>
  call(plugins.authorised, { path: { infoId }, query })

export const getPluginMarketList = (type: Id, pageNum: number) =>
  call(plugins.market, { query: { type, pageNum, pageSize: MARKET_PAGE, pluginCategory: '' } })

/** @param pluginIds joined by commas */
export const getPluginMarketEntity = (pluginIds: string) => call(plugins.entity, { query: { pluginId: pluginIds } })

export const getChatFileSign = () => call(chatFiles.sign, { mustAnswer: true })

/**
 * storeReference takes the fileId straight from the answer and so counts on there being one.
 */
export const uploadStrandFile = (body: { filename: string; url: string }) =>
  call(articles.uploadFile, { body, mustAnswer: true })

export const getStrandCategoryAndStyle = () => call(articles.choices)

export const getStrandTitlesPage = (pageNum: number) =>
  call(articles.titles, { query: { pageSize: TITLES_PAGE, pageNum } })

export const getStrandExamples = () => call(articles.examples)

/** Reading a long text may take any time, here as with bids. */
export const getStrandCategoryByContent = (body: { title: string; content: string }, signal: AbortSignal) =>
  call(articles.judge, { body, timeLimit: Infinity, signal })

export const getBidEvaluationResult = (body: { fileUrls: string[] }) =>
  call(bids.evaluate, { body, timeLimit: Infinity, mustAnswer: true })
