/*
 * Joins the routes of every part into one list and builds the HTTP server that answers them. A
 * request passes the check for foreign sites, finds its route, has its query and body gathered
 * into pairs, may be struck by a planned fault, and only then reaches the route. What the route
 * returns is put in an envelope, unless it has written the response itself. A `Refusal` becomes an
 * envelope in `answer`; any other error rises to `createService`. The server is returned without
 * listening yet.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { accountEndRoutes, accountRoutes, productRoutes } from './account/account'
import { pictureRoutes } from './account/pictures'
import { profileRoutes } from './account/profile'
import { signInRoutes } from './account/signIn'
import { agentRoutes, characterRoutes } from './agents/routes'
import { captureRoutes } from './answers/captures'
import { answerRoutes } from './answers/routes'
import { streamRoutes } from './answers/stream'
import { type Fault, takeFault } from './control/faults'
import { withNulls } from './control/nulls'
import { record } from './control/records'
import { controlRoutes } from './control/routes'
import { conversationRoutes } from './conversations/routes'
import { sharingRoutes } from './conversations/sharing'
import { fileRoutes } from './files/routes'
import { downloadRoutes } from './downloads/routes'
import { samplePages } from './files/samplePages'
import { spaceRoutes } from './files/space'
import { storageRoutes } from './files/storage'
import { filmRoutes } from './films/routes'
import { homeRoutes } from './home/routes'
import { BadBody, type Pairs, readBodyPairs } from './http/body'
import { Call } from './http/Call'
import { addressOf, openStorage, refuseSites } from './http/crossOrigin'
import { sendEnvelope } from './http/envelope'
import { Refusal } from './http/refusal'
import { findRoute, type Route } from './http/routes'
import { keepSoon } from './keeping/folder'
import { noteRoutes } from './notes/routes'
import { pluginRoutes } from './plugins/routes'
import { reportRoutes } from './reports/routes'
import { scriptRoutes } from './scripts/routes'
import { memoryRoutes } from './settings/memories'
import { selectionSkillRoutes } from './settings/selectionSkills'
import { slideRoutes } from './slides/routes'
import { siteRoutes } from './sites/routes'
import { signOnRoutes } from './sites/signOn'
import { openSpeechSockets } from './speech/sockets'
import { taskRoutes } from './tasks/routes'
import { editorRoutes } from './vedrix/routes'

/**
 * The order matters where the paths of two groups overlap: the group with the wider paths has to
 * stand later.
 */
const routes: Route[] = [
  ...signInRoutes,
  ...accountRoutes,
  ...accountEndRoutes,
  ...profileRoutes,
  ...productRoutes,
  ...pictureRoutes,
  ...conversationRoutes,
  ...answerRoutes,
  // before the streams, which answer whatever has no frames of its own
  ...reportRoutes,
  ...streamRoutes,
  ...taskRoutes,
  ...filmRoutes,
  ...sharingRoutes,
  ...agentRoutes,
  ...characterRoutes,
  ...fileRoutes,
  ...storageRoutes,
  ...samplePages,
  ...spaceRoutes,
  ...homeRoutes,
  ...noteRoutes,
  ...pluginRoutes,
  ...memoryRoutes,
  ...selectionSkillRoutes,
  ...captureRoutes,
  ...editorRoutes,
  ...downloadRoutes,
  ...scriptRoutes,
  ...signOnRoutes,
  // before the sites, which have a page for every other address of slides
  ...slideRoutes,
  ...siteRoutes,
  ...controlRoutes,
]

export function createService() {
  const server = createServer((request, response) => {
    // Called at both ends of a request, because a long answer can still change things after it has
    // begun.
    keepSoon()
    response.on('close', keepSoon)
    // `handle` is async, so without this catch a failure would be an unhandled rejection, which
    // ends a Node process by default.
    handle(request, response).catch((error: unknown) => {
      const path = request.url?.slice(1) ?? ''
      if (error instanceof BadBody) {
        response.setHeader('Connection', 'close') // the rest of the body isn't read
        return sendEnvelope(response, path, { code: 400, desc: error.message }, 400)
      }
      // the caller has given up, as when an upload is taken back
      if (request.destroyed && !request.complete) return
      // Once the headers are out, the status can't be changed any more; breaking the connection is
      // then the only way to show the caller that something failed.
      console.error(`${request.method} ${request.url}:`, error)
      if (response.headersSent) response.destroy()
      else sendEnvelope(response, path, { code: 500, desc: '服务出错了' }, 500)
    })
  })
  openSpeechSockets(server)
  return server
}

async function handle(request: IncomingMessage, response: ServerResponse) {
  // Comes before all else, so a refused request is neither recorded nor uses up a fault.
  const refusal = refuseSites(request)
  if (refusal) return void response.writeHead(403, { 'Content-Type': 'text/plain' }).end(refusal)
  const url = addressOf(request)!
  // Stands before every exit below, since a preflight and a 404 have to carry these headers too.
  openStorage(request, url, response)
  if (request.method === 'OPTIONS') return void response.writeHead(204).end()

  const path = url.pathname.slice(1)
  const match = findRoute(routes, request.method ?? 'GET', path)
  // The pairs of the query come before those of the body. A route that takes bytes reads the body
  // itself, and a body can be read only once.
  const pairs: Pairs = [...url.searchParams, ...(match?.route.takesBytes ? [] : await readBodyPairs(request))]
  const isControl = path.startsWith('control/')
  // Calls to the control paths are neither struck nor recorded, so a test can plan faults and
  // count requests without getting in its own way.
  const fault = isControl ? undefined : takeFault(path)
  // Recorded before the fault strikes, so failed requests count as well.
  if (!isControl) record(request, path, pairs)
  // A fault with nothing but a wait delays the real answer: `strike` then returns false and the
  // route still runs.
  if (fault?.wait) await wait(fault.wait)
  if (fault && strike(response, path, fault)) return
  if (request.method === 'HEAD') return void response.end()

  if (!match) {
    console.warn(`No endpoint: ${request.method} /${path}`)
    return sendEnvelope(response, path, { code: 404, desc: '没有这个接口' }, 404)
  }
  // Decoded only after the match, so an encoded slash (%2F) inside a value doesn't split the path.
  for (const [name, value] of Object.entries(match.found)) pairs.push([name, decodeURIComponent(value)])
  await answer(match.route, new Call(request, response, url, pairs, fault))
}

/** Answers as a fault says; false when the real answer still has to come (after a wait, or to be cut). */
function strike(response: ServerResponse, path: string, { drop, status, code, desc, data }: Fault): boolean {
  // The first that is set wins: drop, then status, then code. A code of 0 counts as set and gives
  // an envelope with a true flag, which is how a fault can replace the data of a success.
  if (drop) response.destroy()
  else if (status) response.writeHead(status).end()
  else if (code !== undefined) sendEnvelope(response, path, { flag: code === 0, code, desc, data })
  else return false
  return true
}

async function answer(route: Route, call: Call) {
  try {
    const data = withNulls(route.path, await route.answer(call))
    // A route that writes its own response, as a script or a stream does, must have sent its
    // headers by the time its promise settles; otherwise an envelope is sent here.
    if (!call.response.headersSent) sendEnvelope(call.response, call.path, { code: 0, desc: '', data })
  } catch (error) {
    // Only refusals are expected here; the rest goes on to the catch in `createService`.
    if (!(error instanceof Refusal)) throw error
    sendEnvelope(call.response, call.path, { code: error.code, desc: error.message, data: error.data })
  }
}
