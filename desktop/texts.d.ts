/** A file as text, for pages: scripts are bundled by scripts/build.mjs, with all that they import. */
declare module 'text:*' {
  const text: string
  export default text
}
