/**
 * A phone's photo often lies on its side, with a note about how to hold it. Pages follow the note; whoever looks for
 * problems in the pixels may not, and would name other places.
 *
 * @param image the same photo, as the page shows it
 */
export async function uprightPhoto(file: File, image: HTMLImageElement): Promise<File> {
  if (file.type !== 'image/jpeg') return file
  const canvas = new OffscreenCanvas(image.naturalWidth, image.naturalHeight)
  canvas.getContext('2d')!.drawImage(image, 0, 0)
  return new File([await canvas.convertToBlob({ type: file.type, quality: 0.9 })], file.name, { type: file.type })
}
