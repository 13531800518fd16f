import { execFileSync } from 'node:child_process'

/** Rule tests ask the local service of today, also when somebody runs a single one of them. `npm test` has just built it. */
export default function buildService(): void {
  if (!process.env.SERVICE_IS_BUILT)
    execFileSync(process.execPath, ['scripts/build.mjs', 'service'], { stdio: 'inherit' })
}
