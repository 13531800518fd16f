/*
 * Checks readMindMap by drawing its trees as one line, with children in brackets, so that each
 * case is just a pair of texts.
 */
import { expect, test } from 'vitest'
import { type MindMapNode, readMindMap } from './readMindMap'

/**
 * Undefined passes through, which tells a refused text from a drawn one.
 */
const draw = (nodes?: MindMapNode[]): string | undefined =>
  nodes?.map(({ text, children }) => text + (children.length > 0 ? `(${draw(children)})` : '')).join(' ')

test.each([
  ['# 山\n## 路线\n- **东**线\n  - `云谷`\n- 西线\n## 住宿', '山(路线(东线(云谷) 西线) 住宿)'],
  ['- 山\n  1. 东线\n  2. 西线\n- 海', '山(东线 西线) 海'],
  ['# 山\n### 路线\n## 住宿', '山(路线 住宿)'],
  ['# 山', '山'],
  ['以下是脑图：\n\n- 山\n  - 水', undefined],
  ['# 山\n一段正文', undefined],
  ['# 山\n\n| a | b |\n|---|---|\n| 1 | 2 |', undefined],
  ['', undefined],
])('%j', (text, expected) => expect(draw(readMindMap(text))).toBe(expected))
