import { getHeadingId } from '../headingIds'

/** A chapter as the service announces it. Chapters are numbered from 1 in their order in the report. */
export interface ChapterSource {
  id?: number
  /** 1 for the report's title, deeper sections count up. */
  level?: number
  title?: string
}

export interface ChapterNode {
  id: number
  level: number
  title: string
  headingId: string
  subChapters: ChapterNode[]
}

export interface ChapterTreeBuilder {
  /** Answers the root; an incomplete chapter changes nothing. */
  addChapter: (chapter: ChapterSource) => ChapterNode | undefined
  getTree: () => ChapterNode | undefined
  resetTree: () => void
}

/** Builds the outline of a report while its chapters arrive one by one. */
export function createChapterTreeBuilder(): ChapterTreeBuilder {
  let root: ChapterNode | undefined
  const nodes = new Map<number, ChapterNode>()

  /** The nearest earlier chapter one level up, otherwise the nearest of any higher one. */
  function findParent({ id, level }: ChapterNode): ChapterNode | undefined {
    let higher: ChapterNode | undefined
    for (let earlier = id - 1; earlier > 0; earlier--) {
      const node = nodes.get(earlier)
      if (node?.level === level - 1) return node
      if (node && node.level < level) higher ??= node
    }
    return higher
  }

  function place(node: ChapterNode): void {
    const parent = node.level === 1 ? undefined : findParent(node)
    if (parent) parent.subChapters.push(node)
    else if (node.level === 1) root = node
    else if (root) {
      console.warn(`无法为章节 ${node.id} (${node.title}) 找到合适的父节点，将添加到根节点`)
      root.subChapters.push(node)
    } else {
      console.warn(`根节点不存在，将章节 ${node.id} 设置为根节点`)
      root = node
    }
  }

  return {
    addChapter(chapter) {
      const { id, level, title } = chapter
      if (!id || !level || !title) {
        console.error('章节数据不完整:', chapter)
        return root
      }
      const name = title.replace(/^#+\s*/, '')
      const headingId = getHeadingId(name, id - 1) // headings are numbered from 0
      const node = { id, level, title: name, headingId, subChapters: [] }
      nodes.set(id, node)
      place(node)
      return root
    },
    getTree: () => root,
    resetTree() {
      root = undefined
      nodes.clear()
    },
  }
}

/** Of the report that is streaming. */
export const globalChapterTreeBuilder = createChapterTreeBuilder()
