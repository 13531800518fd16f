import type { Id } from '../../shared/service/endpoint'
import { articles, bids, chatFiles, type DocumentSign, plugins } from '../../shared/service/plugins'
import { config } from '../shell/environment'
import { call } from '../shell/api/call'
import { request } from '../shell/api/request'

const MARKET_PAGE = 50
const TITLES_PAGE = 6
const UPLOAD_LIMIT_MS = 160_000

export const pluginAuthCallback = ({ infoId, ...query }: { infoId: Id; code: string; redirectUri: string }) =>
  call(plugins.authorised, { path: { infoId }, query })

export const getPluginMarketList = (type: Id, pageNum: number) =>
  call(plugins.market, { query: { type, pageNum, pageSize: MARKET_PAGE, pluginCategory: '' } })

/** @param pluginIds joined by commas */
export const getPluginMarketEntity = (pluginIds: string) => call(plugins.entity, { query: { pluginId: pluginIds } })

export const getEnabledPlugins = (chatListId: Id) => call(plugins.enabled, { query: { chatListId } })

export const saveChatFile = (fileId: Id, chatId: Id) => call(chatFiles.save, { query: { fileId, chatId } })

export const getChatFileSign = () => call(chatFiles.sign)

/** @param form `file`, `needSummary` "true" and `fileType` "wiki" */
export const uploadToDocumentService = (sign: DocumentSign, form: FormData) =>
  request({
    method: 'POST',
    address: `${config.CHATFILE_URL}/fileUpload`,
    body: form,
    headers: { ...sign },
    timeLimit: UPLOAD_LIMIT_MS,
  }) as Promise<{ fileId: Id } | undefined>

export const uploadStrandFile = (body: { filename: string; url: string }) => call(articles.uploadFile, { body })

export const getStrandCategoryAndStyle = () => call(articles.choices)

export const getStrandTitlesPage = (pageNum: number) =>
  call(articles.titles, { query: { pageSize: TITLES_PAGE, pageNum } })

export const getStrandExamples = () => call(articles.examples)

/** Reading a long text may take any time, here as with bids. */
export const getStrandCategoryByContent = (body: { title: string; content: string }) =>
  call(articles.judge, { body, timeLimit: Infinity })

export const getBidEvaluationResult = (body: { fileUrls: string[] }) =>
  call(bids.evaluate, { body, timeLimit: Infinity })
