import { getDocument, type PDFDocumentProxy, PDFWorker } from 'pdfjs-dist'
import { UnreadableFile } from '../failure'

/** Fonts and character tables for texts that don't bring their own lie beside the built pages. */
const beside = (folder: string): string => new URL(`pdf/${folder}/`, document.baseURI).href

/** @param data is handed over to the worker and empty afterwards */
export async function openPdf(data: Uint8Array<ArrayBuffer>, signal: AbortSignal): Promise<PDFDocumentProxy> {
  const port = new Worker(new URL('./pdf.worker.ts', import.meta.url), { type: 'module' })
  const task = getDocument({
    data,
    worker: PDFWorker.create({ port }),
    cMapUrl: beside('cmaps'),
    standardFontDataUrl: beside('standard_fonts'),
    wasmUrl: beside('wasm'),
    isEvalSupported: false,
  })
  signal.addEventListener('abort', () => void task.destroy().finally(() => port.terminate()))
  try {
    return await task.promise
  } catch (error) {
    const isLocked = error instanceof Error && error.name === 'PasswordException'
    throw isLocked ? new UnreadableFile('locked') : error
  }
}
