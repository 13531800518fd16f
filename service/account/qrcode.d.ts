/** The package's own types cover only its entry, which brings a picture encoder along. */
declare module 'qrcode/lib/core/qrcode' {
  export { create } from 'qrcode'
}
