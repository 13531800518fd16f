/*
 * Fetches the pictures of a document before it is written and works out their size on the page.
 * loadPictures gathers the addresses, loads them side by side and returns a map by address, for
 * which sourceOf gives the key. Formats other than PNG, JPEG and GIF are redrawn as PNG.
 */
import type { JSONContent } from '@tiptap/core'
import { isHeldBack } from '../../../../markdown'

export interface Picture {
  type: 'png' | 'jpg' | 'gif'
  data: ArrayBuffer
  /** As it is. */
  width: number
  height: number
}

/** Null: it could not be had, or is held back. */
export type Pictures = ReadonlyMap<string, Picture | null>

/**
 * An empty originalSrc falls through to src as well.
 */
export const sourceOf = ({ attrs }: JSONContent): string => String(attrs?.originalSrc || attrs?.src || '')

export const isPicture = ({ type }: JSONContent): boolean => type === 'image' || type === 'enhancedImage'

function* picturesIn(nodes: readonly JSONContent[]): Generator<JSONContent> {
  for (const node of nodes) {
    if (isPicture(node)) yield node
    yield* picturesIn(node.content ?? [])
  }
}

/** Loads all pictures of a document, each once. */
export async function loadPictures(nodes: readonly JSONContent[]): Promise<Pictures> {
  // The set keeps an address that is used twice from being fetched twice. Addresses of other kinds
  // get no entry at all, not even null.
  const sources = new Set(
    [...picturesIn(nodes)].map(sourceOf).filter((source) => /^(https?:|blob:|data:image\/)/i.test(source)),
  )
  // Each failure is caught by itself; otherwise one broken picture would make Promise.all reject
  // and lose the rest.
  const entries = [...sources].map(async (source) => [source, await loadPicture(source).catch(() => null)] as const)
  return new Map(await Promise.all(entries))
}

const TYPES: Record<string, Picture['type']> = { 'image/png': 'png', 'image/jpeg': 'jpg', 'image/gif': 'gif' }

async function loadPicture(source: string): Promise<Picture | null> {
  if (isHeldBack(source)) return null
  const response = await fetch(source)
  if (!response.ok) return null
  const content = await response.blob()
  const address = URL.createObjectURL(content)
  try {
    const image = Object.assign(new Image(), { src: address })
    // The natural size is known only after decoding. An image that can't be decoded throws here,
    // and the address is still released below.
    await image.decode()
    const { naturalWidth: width, naturalHeight: height } = image
    const type = TYPES[content.type]
    if (type) return { type, data: await content.arrayBuffer(), width, height }
    // older versions of Word don't know other kinds
    const canvas = new OffscreenCanvas(width, height)
    canvas.getContext('2d')?.drawImage(image, 0, 0)
    const redrawn = await canvas.convertToBlob({ type: 'image/png' })
    return { type: 'png', data: await redrawn.arrayBuffer(), width, height }
  } finally {
    URL.revokeObjectURL(address)
  }
}

const [WIDEST, HIGHEST] = [600, 800]

/** Pixels on the page: as wished, where the page has room. */
export function fitPicture(
  { width: naturalWidth, height: naturalHeight }: Picture,
  { width: wantedWidth, height: wantedHeight }: { width?: unknown; height?: unknown } = {},
): { width: number; height: number } {
  const ratio = naturalWidth / naturalHeight
  const width = Number(wantedWidth) || (Number(wantedHeight) ? Number(wantedHeight) * ratio : naturalWidth)
  const height = Number(wantedHeight) || width / ratio
  // One scale for both sides keeps the shape: 1200 × 600 without a wish gives min(1, 0.5, 1.33) =
  // 0.5, so 600 × 300. Nothing is enlarged to fill the page.
  const scale = Math.min(1, WIDEST / width, HIGHEST / height)
  // A side never rounds down to 0: 6000 × 2 is scaled by 0.1 and becomes 600 × 1.
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) }
}
