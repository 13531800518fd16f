/** A script for pages, bundled into one text by scripts/build.mjs. */
declare module 'script:*' {
  const text: string
  export default text
}
