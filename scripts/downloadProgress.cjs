/**
 * Loaded before the installer of the desktop shell's package, which says nothing for half a minute and may wait for
 * ever: tells how far the download is, and ends one from which nothing comes any more.
 */
const PATIENCE = 30_000

const fetchSilently = globalThis.fetch

globalThis.fetch = async (address, options) => {
  const { host } = new URL(address)
  const abort = new AbortController()
  let timer
  const waitOn = () => {
    clearTimeout(timer)
    timer = setTimeout(() => abort.abort(new Error(`${host} has sent nothing for half a minute`)), PATIENCE)
  }
  waitOn()
  const response = await fetchSilently(address, { ...options, signal: abort.signal }).catch((error) => {
    clearTimeout(timer)
    throw abort.signal.reason ?? new Error(`${host} can't be reached (${error.cause?.code ?? error.message})`)
  })
  if (!response.ok || !response.body) {
    clearTimeout(timer)
    return response
  }
  const total = Number(response.headers.get('content-length'))
  let received = 0
  const counted = new TransformStream({
    transform(piece, controller) {
      waitOn()
      received += piece.length
      show(received, total)
      controller.enqueue(piece)
    },
    flush: () => clearTimeout(timer),
  })
  return new Response(response.body.pipeThrough(counted), response)
}

let shown = ''

/** One line that counts up in a terminal; elsewhere a line for every tenth. */
function show(received, total) {
  const megabytes = `${Math.floor(received / 1e6)} MB`
  const percent = Math.floor((received / total) * 100)
  const isTerminal = process.stdout.isTTY
  const text = total ? `${isTerminal ? percent : percent - (percent % 10)} %` : megabytes
  if (text === shown) return
  shown = text
  const isLast = received === total
  process.stdout.write(isTerminal ? `\r  ${text}${isLast ? '\n' : ''}` : `  ${text}\n`)
}
