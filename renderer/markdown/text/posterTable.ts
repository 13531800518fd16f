import type { Env, MarkdownIt, Token } from 'markdown-it'
import { parseWithoutNulls } from '../../../shared/nulls'
import { CKT_POSTER_PLUGINID } from '../pluginTables'
import type { PluginMetadata } from './pluginFences'

/** What the beginning of an answer tells about its tables; the rest of the text may be parsed later. */
interface PosterState {
  isPoster: boolean
  tables: number
}

const KEY = 'posterTables'

function isPosterAnswer(tokens: readonly Token[]): boolean {
  const first = tokens.find(({ type }) => type !== 'reference_definition')
  if (first?.type !== 'fence' || first.info.trim() !== 'metadata') return false
  try {
    const { pluginInvoked, pluginMetadataList } = parseWithoutNulls(first.content) as PluginMetadata
    return Boolean(pluginInvoked) && pluginMetadataList?.[0]?.pluginId === CKT_POSTER_PLUGINID
  } catch {
    return false
  }
}

/** Answers of the poster plugin tell its first table, the poster's own, from the others by class. */
export function posterTable(markdown: MarkdownIt): void {
  markdown.core.ruler.push('poster_table', ({ tokens, env }) => {
    const state = (env[KEY] as PosterState | undefined) ?? { isPoster: isPosterAnswer(tokens), tables: 0 }
    if (!state.isPoster) return
    let { tables } = state
    for (const token of tokens)
      if (token.type === 'table_open') token.attrSet('class', `ckt-poster-table${tables++ === 0 ? 0 : 1}`)
  })
}

/** Keeps for the following text what these first blocks have told. */
export function rememberTables(env: Env, tokens: readonly Token[]): void {
  if (tokens.every(({ type }) => type === 'reference_definition')) return
  const state = (env[KEY] as PosterState | undefined) ?? { isPoster: isPosterAnswer(tokens), tables: 0 }
  const tables = tokens.filter(({ type }) => type === 'table_open').length
  env[KEY] = { ...state, tables: state.tables + tables } satisfies PosterState
}
