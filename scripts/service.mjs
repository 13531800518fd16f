// npm run service -- --port N: the local service alone.
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { build, dist, installPackages, runCommand } from './prepare.mjs'

await runCommand(() => {
  installPackages()
  build()
  const service = spawn(process.execPath, [join(dist, 'service/index.cjs'), ...process.argv.slice(2)], {
    stdio: 'inherit',
  })
  // Handling the signals keeps this process alive until the service has ended, whose exit code it
  // then passes on; a service ended by a signal gives 0.
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => service.kill(signal))
  service.on('exit', (code) => process.exit(code ?? 0))
})
