import type { AddressInfo, Server } from 'node:net'
import { parseArgs } from 'node:util'
import { stopUnfinished } from './answers/begin'
import { openFolder } from './keeping/folder'
import { createService } from './server'

const DEFAULT_PORT = 8787
/** Milliseconds after which a second start of the application has ended. */
const SECOND_START = 10_000

const { values } = parseArgs({ options: { port: { type: 'string', short: 'p' }, folder: { type: 'string' } } })
const port = Number(values.port ?? DEFAULT_PORT)
if (!Number.isInteger(port) || port < 0 || port > 65_535) {
  console.error(`"${values.port}" is not a port: use a number from 0 (any free one) to 65535.`)
  process.exit(2)
}

const service = createService()
service.on('error', (error: NodeJS.ErrnoException) => {
  console.error(
    error.code === 'EADDRINUSE'
      ? `Port ${port} is taken. Choose another with --port N, or --port 0 for any free one.`
      : `The local service can't start: ${error.message}`,
  )
  process.exit(1)
})
// whatever a caller provokes in a timer or a stream, the sign-in and all conversations live in this process
process.on('uncaughtException', (error) => console.error('The local service goes on after this:', error))
// at its end it writes what it keeps
process.on('SIGTERM', () => process.exit())
if (process.send) takeCalls()
else listen()

function listen(): void {
  for (const signal of ['SIGINT', 'SIGHUP']) process.on(signal, () => process.exit())
  // only this machine: the service knows everyone's password
  service.listen(port, '127.0.0.1', () => begin(service))
}

/** The application that started it hands over an open port. Ctrl+C reaches both, and the last word is the application's. */
function takeCalls(): void {
  for (const signal of ['SIGINT', 'SIGHUP']) process.on(signal, () => {})
  process.once('disconnect', () => process.exit())
  process.once('message', (_text, port: Server) => {
    begin(port)
    port.on('connection', (call) => service.emit('connection', call))
  })
}

function begin(server: Server): void {
  const { port } = server.address() as AddressInfo
  const isInUse = Boolean(values.folder) && !remember(values.folder!, port)
  const tell = (): void => {
    if (isInUse) console.error(`Another service uses ${values.folder}: this one forgets everything at its end.`)
    console.log(`Local service: http://127.0.0.1:${port}`)
  }
  // a second start of the application has another one's data, and ends at once
  if (isInUse && process.send) setTimeout(tell, SECOND_START).unref()
  else tell()
}

/** False: another service uses the folder. */
function remember(folder: string, port: number): boolean {
  try {
    const isOurs = openFolder(folder, port)
    if (isOurs) stopUnfinished()
    return isOurs
  } catch (error) {
    console.error(`The local service will forget everything at its end: ${String(error)}`)
    return true
  }
}
