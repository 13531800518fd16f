/*
 * Describes the calls that turn a request into an outline and an outline into a deck. What
 * `createOutline` answers goes whole into `PptGenerationParams.outline`, together with the user's
 * input. Those parameters are the common currency of the rest: `saveDraft` stores them under a
 * chat's id, `readDraft` gives them back for the same id, and `create` takes them with a template
 * to make the deck.
 */
import { endpoint, type Id } from './endpoint'

export interface PptChapter {
  id: Id
  chapterTitle: string
  /**
   * Chapters nest to no fixed depth, so whoever walks or edits an outline has to recurse. The list
   * is required: a chapter without parts carries an empty one.
   */
  chapterContents: PptChapter[]
  [field: string]: unknown
}

export interface PptOutlineRequest {
  degree: string
  targetLanguage: string
  /**
   * The type admits `false` alone, though `PptGenerationParams.search` may be either.
   */
  search: false
  /** How the outline is asked for: "ai" with attachments. */
  createModel: string
  /** Absent when the number of chapters is left to the service. */
  chapterCount?: number
  fileUrls: string[]
  command: string
  keys: string[]
  commandRequire: string
  requiredKeys: string[]
  taskType: string
  cardNoteLength: string
}

/** Travels back unchanged. */
export interface OutlineParameters {
  advanceConfig?: { imgColor?: string; imgStyle?: string; target?: string; tone?: string }
  [field: string]: unknown
}

interface Outline {
  id: Id
  title: string
  subTitle: string
  chapters: PptChapter[]
  generateParam: OutlineParameters
}

export interface PptGenerationParams {
  outline: Outline & { input: string }
  targetLanguage: string
  isCreateNote: boolean
  cardNoteLength: string
  search: boolean
  advancedParam: {
    baseType: string
    textConfig: string
    tone?: string
    target?: string
    fileUrls: string[]
    command: string
    keys: string[]
    commandRequire: string
    requiredKeys: string[]
    /** The prompt editor's document as JSON text. */
    editorValue: string
    cardNoteLength?: string
  }
  taskType?: string
}

export const slides = {
  createOutline: endpoint<{ query: { __requestKey: 'genOutline' }; body: PptOutlineRequest; answer: Outline }>(
    'POST',
    'zidezeze-longcontext/aiPpt/advanceCreateOutline',
  ),
  saveDraft: endpoint<{
    query: { chatId: Id; templateId?: Id }
    body: PptGenerationParams
    /**
     * Either the bare id or an object around it: a caller has to tell the two apart.
     */
    answer: Id | { id: Id }
  }>('POST', 'zidezeze-longcontext/aiPpt/saveOutlineDispose'),
  readDraft: endpoint<{ query: { chatId: Id }; answer: PptGenerationParams }>(
    'GET',
    'zidezeze-longcontext/aiPpt/getOutlineDispose',
  ),
  /** Answers the id of the deck. */
  create: endpoint<{
    query: { chatId: Id }
    /**
     * The chat's id stands in the query and in the body, and the template, optional in
     * `saveDraft`, is required here.
     */
    body: PptGenerationParams & { chatId: Id; templateId: Id }
    answer: Id
  }>('POST', 'zidezeze-longcontext/aiPpt/advanceCreatePpt'),
  /** `comment`: 1 like, 2 dislike; `order`: the chosen reasons joined by commas. */
  rate: endpoint<{ body: { supplyId: string; order: string; comment: 1 | 2; remark: string } }>(
    'POST',
    'zidezeze-longcontext/aiPpt/thumb',
  ),
  templates: endpoint<{ answer: { id: Id; thumbnail: string }[] }>('GET', 'zidezeze/u/quick-prompt/get-template'),
  languages: endpoint<{ answer: unknown[] }>('GET', 'zidezeze-longcontext/aiPpt/listLanguage'),
}
