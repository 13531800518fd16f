/** Reads PDF files beside the page. */
import 'pdfjs-dist/build/pdf.worker.min.mjs'
