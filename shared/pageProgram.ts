/** Browsers write the letter of a Windows drive large, whatever the folder was called by. */
const pathOf = ({ pathname }: URL): string => pathname.replace(/^\/[a-z]:/, (drive) => drive.toUpperCase())

/** Whether the address is that of the page program, wherever in it. `program` is the address of its file. */
export function isPageProgram(address: string, program: string | undefined): boolean {
  if (!program || !URL.canParse(address)) return false
  const page = new URL(address)
  const file = new URL(program)
  return page.protocol === 'file:' && page.host === file.host && pathOf(page) === pathOf(file)
}

/** Whether the address's hash names one of the routes: "#desk", "#/desk", "#/desk?a=1", "#/desk/more". */
export function isOnRoute(address: string, ...routes: string[]): boolean {
  if (!URL.canParse(address)) return false
  const route = new URL(address).hash.match(/^#\/?([^/?]+)/)?.[1]
  return route !== undefined && routes.includes(route)
}

/** Own pages have no assistant beside them. */
export const isInternalPage = (address: string): boolean =>
  /^($|ondrel:\/\/|file:\/\/|https?:\/\/localhost[:/])/i.test(address)
