declare global {
  // of newer Chromium; the host's Node.js lacks it, so it isn't known everywhere
  interface Uint8ArrayConstructor {
    fromBase64(text: string): Uint8Array<ArrayBuffer>
  }
}

/** From a data address. The user waits for this: `fetch` or an image element would take twice as long. */
export const readPicture = (address: string): Promise<ImageBitmap> =>
  createImageBitmap(new Blob([Uint8Array.fromBase64(address.slice(address.indexOf(',') + 1))]))
