/*
 * Loads the sizes and styles for pictures and translates between sizes and ratios. The result is
 * kept in the module for five minutes and shared by the hook and by callers outside React.
 */
import { useEffect, useState } from 'react'
import {
  type EditorApiResponse,
  EDITOR_SUCCESS,
  type ImageDicts,
  type ImageSize,
} from '../../../../shared/service/editor'
import { reasonOf } from '../../service/EditorApiError'

const FRESH_MS = 300_000

interface DictsService {
  getImageDicts: () => Promise<EditorApiResponse<ImageDicts>>
}

let stored: { dicts: ImageDicts; since: number } | undefined
/**
 * Callers that come while a request runs share its promise.
 */
let onItsWay: Promise<ImageDicts> | undefined

/**
 * Doesn't ask how old they are: `send` can't wait and takes what was loaded last.
 */
export const knownDicts = (): ImageDicts | undefined => stored?.dicts

/** Sizes and styles of pictures: asked for once, for whoever needs them. */
export function loadImageDicts(service: DictsService): Promise<ImageDicts> {
  if (stored && Date.now() - stored.since < FRESH_MS) return Promise.resolve(stored.dicts)
  // Cleared after success and failure alike, so that a failed request can be made again.
  onItsWay ??= fetchDicts(service).finally(() => (onItsWay = undefined))
  return onItsWay
}

async function fetchDicts(service: DictsService): Promise<ImageDicts> {
  const { code, message, data } = await service.getImageDicts()
  if (code !== EDITOR_SUCCESS || !data) throw new Error(message || '获取图片字典数据失败')
  stored = { dicts: data, since: Date.now() }
  return data
}

interface LoadedDicts {
  dicts?: ImageDicts
  /** Why they aren't there. */
  error?: string
}

export function useImageDicts(service: DictsService): LoadedDicts & { refetch: () => void } {
  const [state, setState] = useState<LoadedDicts>({})
  const [tries, setTries] = useState(0)
  // Depends on the identity of `service`: a new object on each render would start the effect each
  // time.
  useEffect(() => {
    let isShown = true
    const show = (loaded: LoadedDicts): void => {
      if (isShown) setState(loaded)
    }
    loadImageDicts(service).then(
      (dicts) => show({ dicts }),
      (error: unknown) => show({ error: reasonOf(error) }),
    )
    // An answer that comes after unmounting or after a newer try is dropped.
    return () => void (isShown = false)
  }, [service, tries])
  const refetch = (): void => {
    setState({})
    setTries(tries + 1)
  }
  return { ...state, refetch }
}

/** "1280x720" is "16:9". What can't be read stays. */
export function toAspectRatio(size: string): string {
  // "1280x720" has the divisor 80 and gives "16:9". A word such as "auto" gives no numbers and is
  // returned unchanged.
  const [width = 0, height = 0] = size.split('x').map(Number)
  if (!width || !height) return size
  const divisor = commonDivisor(width, height)
  return `${width / divisor}:${height / divisor}`
}

/**
 * Euclid's way: 1280, 720 → 720, 560 → 560, 160 → 160, 80 → 80, 0 → 80.
 */
const commonDivisor = (a: number, b: number): number => (b ? commonDivisor(b, a % b) : a)

/**
 * Several sizes can share a ratio; the first in the list wins.
 */
export const sizeForRatio = (ratio: string, sizes: readonly ImageSize[] = []): string | undefined =>
  sizes.find(({ size }) => toAspectRatio(size) === ratio)?.size
