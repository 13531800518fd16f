import { endpoint, type Id } from './endpoint'

/** A plugin as the market lists it. */
export interface PluginRecord {
  pluginId: Id
  /** By this one it is installed and allowed. */
  infoId: Id
  installFlag?: boolean
  /** What the composer says while it is empty. */
  descriptionForHuman?: string
  [field: string]: unknown
}

/** Where an outside maker sends the user back to after the user has agreed. */
interface Authorisation {
  code: string
  redirectUri: string
}

/** Plugins that a conversation can use, and what their dialogs ask for. */
export const plugins = {
  /** Answers an address when the user has to authorise the plugin there. */
  install: endpoint<{ query: { infoId: Id; redirectUri: string }; answer: string | undefined }>(
    'POST',
    'zidezeze/plugin/user/install',
  ),
  authorised: endpoint<{ path: { infoId: Id }; query: Authorisation }>('POST', 'zidezeze/plugin/callback/:infoId'),
  market: endpoint<{
    query: { type: Id; pageNum: number; pageSize: number; pluginCategory: string }
    answer: { list?: PluginRecord[] }
  }>('GET', 'zidezeze/pluginMarket/getPluginMarketList'),
  /** One plugin or several, joined by commas. */
  entity: endpoint<{ query: { pluginId: string }; answer: PluginRecord }>(
    'GET',
    'zidezeze/pluginMarket/getPluginMarketEntity',
  ),
  /** An empty answer means that none could be enabled. */
  enable: endpoint<{ body: { chatListId: Id; pluginIds: Id[] }; answer: unknown[] }>(
    'POST',
    'zidezeze/u/chat-list/v1/set-plugin-info-id',
  ),
  enabled: endpoint<{ query: { chatListId: Id }; answer: { pluginList?: PluginRecord[] } }>(
    'GET',
    'zidezeze/u/chat-list/v1/enabled-plugins',
  ),
}

/** The document service's answer, which also signs the upload to it. */
export interface DocumentSign {
  appId: string
  signature: string
  timestamp: string
}

export const chatFiles = {
  save: endpoint<{ query: { fileId: Id; chatId: Id } }>('POST', 'zidezeze/file_chat/saveFile'),
  sign: endpoint<{ answer: DocumentSign }>('GET', 'zidezeze/file_chat/getSign'),
}

/** What is being talked about. */
export interface HotTopic {
  id: Id
  title: string
  content?: string
  /** Who reports it. */
  source?: string
  /** A time stamp. */
  createTime?: number | string
}

export interface ArticleExample {
  /** As it is shown. */
  example: string
  /** What is to be written about. */
  input: string
}

/** The plugin that writes articles. */
export const articles = {
  uploadFile: endpoint<{ body: { filename: string; url: string }; answer: { fileId: Id } }>(
    'POST',
    'zidezeze/strand_chat/upload_file',
  ),
  choices: endpoint<{ answer: { cateList?: string[]; styleList?: string[] } }>(
    'GET',
    'zidezeze/strand_chat/get_cate_and_style',
  ),
  titles: endpoint<{ query: { pageSize: number; pageNum: number }; answer: { records?: HotTopic[]; pages: number } }>(
    'GET',
    'zidezeze/strand_chat/titles_page',
  ),
  examples: endpoint<{ answer: ArticleExample[] }>('GET', 'zidezeze/strand_chat/example'),
  /** Answers category and style. */
  judge: endpoint<{ body: { title: string; content: string }; answer: [string, string] }>(
    'POST',
    'zidezeze/strand_chat/category_by_content',
    'form',
  ),
}

/** The plugin that evaluates bids; its answer is the address of a page. */
export const bids = {
  evaluate: endpoint<{ body: { fileUrls: string[] }; answer: { retUlr: string } }>(
    'POST',
    'zidezeze/pluginExtra/biaoshu/result',
  ),
}
