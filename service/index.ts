import type { AddressInfo, Server } from 'node:net'
import { parseArgs } from 'node:util'
import { stopUnfinished } from './answers/begin'
import { openFolder } from './keeping/folder'
import { createService } from './server'

const DEFAULT_PORT = 8787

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
  const isFirst = !values.folder || remember(values.folder, port)
  // a second start of the application has another one's data, and ends at once
  if (isFirst || !process.send) console.log(`Local service: http://127.0.0.1:${port}`)
}

function remember(folder: string, port: number): boolean {
  try {
    if (openFolder(folder, port)) {
      stopUnfinished()
      return true
    }
    if (!process.send) console.error(`Another service uses ${folder}: this one forgets everything at its end.`)
    return false
  } catch (error) {
    console.error(`The local service will forget everything at its end: ${String(error)}`)
    return true
  }
}
