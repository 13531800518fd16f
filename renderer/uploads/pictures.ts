/** The pictures of the next question. Unlike its files they go along by their addresses alone. */
import { getDefaultStore } from 'jotai'
import { conversationAtom, useBotStore } from '../conversationList'
import { failureText } from '../shell/api'
import { popups } from '../shell/popups'
import { compressImage, getImageWh } from './files'
import { judgePictures } from './judgeFiles'
import { uploadFile } from './objectStore'
import { resolutionRefusals } from './pictureRules'
import { existChatImageAtom, type NormalPictureSet, uploadedNoramalPicFileAtom } from './state'

const { get, set } = getDefaultStore()

const LARGE = 3 * 1024 * 1024

interface PictureOnWay {
  id: string
  file: File
}
/** Who leaves the list isn't added any more. */
export const picturesOnWayAtom = conversationAtom<PictureOnWay[]>([])

/** Of one question. Agents for mathematics look at one. */
export const pictureLimit = (): number => (useBotStore.getState().botDetailInfo?.channel === 'o1Math' ? 1 : 4)

const listOf = ({ fileList = [] }: NormalPictureSet) => fileList
const asSet = (fileList: Required<NormalPictureSet>['fileList']): NormalPictureSet =>
  fileList.length > 0 ? { fileUrl: fileList.map(({ fileUrl }) => fileUrl).join(), fileList } : {}

export const countPictures = (): number =>
  listOf(get(uploadedNoramalPicFileAtom)).length + get(picturesOnWayAtom).length

/** Pictures that the user chose. True when at least one was added. */
export async function pickPictures(files: readonly File[]): Promise<boolean> {
  const limit = pictureLimit()
  if (files.length > limit) {
    void popups.message.info('选择数量已达上限')
    return false
  }
  const { taken, refusals } = judgePictures(files)
  for (const refusal of refusals) void popups.message.error(refusal)
  if (taken.length + countPictures() > limit) {
    void popups.message.error(`最多上传${limit}张图片`)
    return false
  }
  return uploadPictures(taken, checkResolution)
}

async function checkResolution(file: File): Promise<string[]> {
  try {
    return resolutionRefusals(await getImageWh(file))
  } catch {
    return ['无法获取图片尺寸，可能文件已损坏']
  }
}

/** Those that fail are named; the others go on. */
export async function uploadPictures(
  files: readonly File[],
  findRefusals: (file: File) => Promise<string[]> | string[] = () => [],
): Promise<boolean> {
  const onWay = files.map((file) => ({ id: crypto.randomUUID(), file }))
  set(picturesOnWayAtom, (others) => [...others, ...onWay])
  const refusals = new Set<string>()
  let hasAdded = false
  for (const picture of onWay) {
    const isWanted = (): boolean => get(picturesOnWayAtom).includes(picture)
    if (!isWanted()) continue
    try {
      const own = await findRefusals(picture.file)
      for (const refusal of own) refusals.add(refusal)
      const fileUrl = own.length === 0 && isWanted() ? await storePicture(picture.file) : ''
      if (fileUrl && isWanted()) {
        addPictures([{ fileName: picture.file.name, fileUrl }])
        hasAdded = true
      }
    } catch (error) {
      const reason = failureText(error, '')
      if (isWanted()) refusals.add(`“${picture.file.name}”没能上传${reason ? `：${reason}` : ''}`)
    }
    dropPictureOnWay(picture.id)
  }
  for (const refusal of refusals) void popups.message.warning(refusal)
  return hasAdded
}

/** Resolves the picture's address; large ones are made smaller before. */
export const storePicture = async (file: File): Promise<string> =>
  uploadFile(file.size >= LARGE ? await compressImage(file) : file)

export function dropPictureOnWay(id: string): void {
  set(picturesOnWayAtom, (pictures) => pictures.filter((picture) => picture.id !== id))
}

export function addPictures(pictures: Required<NormalPictureSet>['fileList']): void {
  set(uploadedNoramalPicFileAtom, (held) => {
    const known = new Set(listOf(held).map(({ fileUrl }) => fileUrl))
    return asSet([...listOf(held), ...pictures.filter(({ fileUrl }) => !known.has(fileUrl))])
  })
  set(existChatImageAtom, true)
}

export function removeNormalPicture(address: string): void {
  set(uploadedNoramalPicFileAtom, (held) => asSet(listOf(held).filter(({ fileUrl }) => fileUrl !== address)))
  if (countPictures() === 0) set(existChatImageAtom, false)
}
