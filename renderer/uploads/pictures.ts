import { compressImage, getImageWh } from './files'
import { uploadFile } from './objectStore'
import { resolutionRefusals } from './pictureRules'

const LARGE = 3 * 1024 * 1024

/** Resolves the picture's address; large ones are made smaller before. */
export const storePicture = async (file: File): Promise<string> =>
  uploadFile(file.size >= LARGE ? await compressImage(file) : file)

/** Why the assistant couldn't read the picture. */
export async function resolutionRefusalOf(file: File): Promise<string | undefined> {
  try {
    return resolutionRefusals(await getImageWh(file))[0]
  } catch {
    return '无法获取图片尺寸，可能文件已损坏'
  }
}
