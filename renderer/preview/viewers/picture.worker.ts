/**
 * Draws a picture onto a canvas in a worker, so that decoding and scaling don't hold the page up.
 * Each message is a question and is answered by one boolean, also when decoding fails.
 */
export interface PictureQuestion {
  picture: Blob
  canvas: OffscreenCanvas
  /** The longest side that anybody can see, in pixels. */
  longest: number
}

/** Answers whether it could be drawn. */
async function draw({ picture, canvas, longest }: PictureQuestion): Promise<boolean> {
  try {
    const whole = await createImageBitmap(picture)
    const scale = longest / Math.max(whole.width, whole.height)
    let shown = whole
    // Pictures are never enlarged. One of 4000 by 1000 with a `longest` of 2000 has the scale 0.5
    // and becomes 2000 by 500; a very thin one keeps at least one pixel.
    if (scale < 1) {
      const [resizeWidth, resizeHeight] = [whole.width, whole.height].map((side) => Math.max(1, side * scale))
      shown = await createImageBitmap(whole, { resizeWidth, resizeHeight, resizeQuality: 'high' })
      whole.close()
    }
    ;[canvas.width, canvas.height] = [shown.width, shown.height]
    canvas.getContext('bitmaprenderer')!.transferFromImageBitmap(shown)
    return true
  } catch {
    return false
  }
}

self.onmessage = ({ data }: MessageEvent<PictureQuestion>) =>
  void draw(data).then((isDrawn) => self.postMessage(isDrawn))
