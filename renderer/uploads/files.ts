import { CLIENT_ERROR, ClientError } from '../shell/api'

/** A file with the key that the upload lists know it by. */
type KeyedFile = File & { uid?: string }

const withKey = (file: File, uid?: string): KeyedFile => Object.assign(file, { uid })

export const arrayBufferToFile = (bytes: BlobPart, name: string, type: string, uid?: string): KeyedFile =>
  withKey(new File([bytes], name, { type }), uid)

export async function getImageWh(file: Blob): Promise<{ width: number; height: number }> {
  const address = URL.createObjectURL(file)
  try {
    const picture = new Image()
    picture.src = address
    await picture.decode()
    return { width: picture.naturalWidth, height: picture.naturalHeight }
  } catch (cause) {
    throw new Error('图片加载失败', { cause })
  } finally {
    URL.revokeObjectURL(address)
  }
}

const LARGEST_PICTURE = 3 * 1024 * 1024
const COMPRESSIBLE = ['image/jpeg', 'image/png', 'image/webp']

/** A smaller version of a picture, at the same size in pixels. PNGs above `convertSize` bytes become JPEGs. */
export async function compressImage(file: KeyedFile, quality = 0.6, convertSize = 3_000_000): Promise<KeyedFile> {
  const type = file.type === 'image/png' && file.size > convertSize ? 'image/jpeg' : file.type
  const redrawn = COMPRESSIBLE.includes(type) ? await redraw(file, type, quality) : file
  const result = redrawn.size < file.size ? redrawn : file
  if (result.size > LARGEST_PICTURE) throw new ClientError(CLIENT_ERROR.business, '图片太大，请换个试试')
  return withKey(new File([result], file.name, { type: result.type, lastModified: file.lastModified }), file.uid)
}

async function redraw(file: Blob, type: string, quality: number): Promise<Blob> {
  const picture = await createImageBitmap(file)
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  const pen = canvas.getContext('2d')
  if (!pen) return file
  if (type === 'image/jpeg') {
    // has no transparency: without a ground it would turn black
    pen.fillStyle = '#ffffff'
    pen.fillRect(0, 0, picture.width, picture.height)
  }
  pen.drawImage(picture, 0, 0)
  picture.close()
  return canvas.convertToBlob({ type, quality })
}
