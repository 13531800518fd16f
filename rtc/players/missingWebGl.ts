const HELP = 'https://get.webgl.org/'

/** Workers don't learn that WebGL is turned off: they draw, and nothing is shown. */
export function hasWebGl(): boolean {
  const context = document.createElement('canvas').getContext('webgl')
  context?.getExtension('WEBGL_lose_context')?.loseContext() // a page has few of them
  return context !== null
}

/** Tells in the player's box why no picture comes. Answers the notice. */
export function showMissingWebGl(box: HTMLElement, status: string): HTMLElement {
  const known = 'WebGLRenderingContext' in window
  const notice = document.createElement('div')
  notice.style.cssText =
    'position: absolute; inset: 0; display: flex; flex-direction: column; align-items: center; justify-content: center;' +
    'padding: 16px; text-align: center; color: #fff; font: 14px/1.6 system-ui, sans-serif;'
  const link = document.createElement('a')
  Object.assign(link, { href: HELP, target: '_blank', rel: 'noreferrer' })
  link.style.color = 'inherit'
  link.textContent = known ? 'Click here for more information.' : 'Click here to upgrade your browser.'
  notice.append(
    known ? "It doesn't appear your computer can support WebGL." : 'This page requires a browser that supports WebGL.',
    link,
    ...(status ? [`Status: ${status}`] : []),
  )
  box.append(notice)
  return notice
}
