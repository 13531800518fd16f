/*
 * Starts a media server and prints what listening returned; no port becomes 0.
 */
import { parseArgs } from 'node:util'
import { MediaServer } from './MediaServer'

const { values } = parseArgs({ options: { port: { type: 'string', short: 'p' } } })
console.log(`Media server: ${await new MediaServer().listen(Number(values.port ?? 0))}`)
