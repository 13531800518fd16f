/*
 * Turns a text into a QR code and returns it as an SVG data address, drawing one unit square for
 * each dark module.
 */
import { create } from 'qrcode/lib/core/qrcode'

const MARGIN = 2

/** A QR code as an inline picture. */
export function drawQrCode(text: string): string {
  const { size, data } = create(text, { errorCorrectionLevel: 'M' }).modules
  let path = ''
  for (let row = 0; row < size; row++)
    for (let column = 0; column < size; column++)
      if (data[row * size + column]) path += `M${column + MARGIN} ${row + MARGIN}h1v1h-1z`
  // The margin counts on both sides: 21 modules give a side of 25.
  const side = size + 2 * MARGIN
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side} ${side}" shape-rendering="crispEdges"><path fill="#fff" d="M0 0h${side}v${side}H0z"/><path d="${path}"/></svg>`
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
}
