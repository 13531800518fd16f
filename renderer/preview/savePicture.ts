import { saveArtifactFile } from './saveFile'

/** Saves a picture under its name, which needn't have an extension. Rejects with a text for the user. */
export async function savePicture(address: string, name: string): Promise<void> {
  const fileName = /\.\w{3,4}$/.test(name) ? name : `${name || '图片'}.${extensionOf(address)}`
  if (/^(?:data|blob):/.test(address))
    Object.assign(document.createElement('a'), { href: address, download: fileName }).click()
  else await saveArtifactFile(address, fileName)
}

const extensionOf = (address: string): string =>
  /^data:image\/(\w+)|\.(png|jpe?g|gif|webp|svg|bmp)(?:\?|$)/i.exec(address)?.slice(1).find(Boolean) ?? 'jpg'
