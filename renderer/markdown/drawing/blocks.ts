import type { Env, Token } from 'markdown-it'
import { listParts } from './listParts'
import type { BlockRange } from './splitText'

/** A part of an answer that is drawn by itself. */
export interface Block {
  /** Blocks with equal keys look the same. */
  key: string
  source: string
  tokens: Token[]
  env: Env
}

/** The labels of the link targets known so far. */
export const linkTargets = (env: Env): string[] => Object.keys(env.references ?? {})

/** @param lines all lines of the text that the ranges were found in */
export function toBlocks(ranges: readonly BlockRange[], lines: readonly string[], env: Env): Block[] {
  return ranges.flatMap(listParts).map(({ tokens, firstLine, endLine, state = '' }) => {
    const source = lines.slice(firstLine, endLine).join('\n') + (endLine < lines.length ? '\n' : '')
    const links = source.includes('[') ? linkTargets(env).length : 0
    return { key: `${source}\0${state}\0${links}`, source, tokens, env }
  })
}
