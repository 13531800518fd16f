// npm test: everything that must hold, from a fresh checkout. Ends with "N passed, N failed".
import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { build, dist, installChromium, installPackages, root, runCommand } from './prepare.mjs'

/** Runs a package's program and answers whether it succeeded. */
function check(name, program, args = []) {
  return new Promise((resolve) => {
    const began = Date.now()
    const script = join(root, 'node_modules', program)
    const child = spawn(process.execPath, [script, ...args], { cwd: root, stdio: 'inherit' })
    child.on('exit', (code) => {
      console.log(`${code === 0 ? '✓' : '✗'} ${name} (${((Date.now() - began) / 1000).toFixed(1)} s)`)
      resolve(code === 0)
    })
  })
}

await runCommand(async () => {
  installPackages()
  process.env.CHROMIUM = installChromium()
  const results = [
    await check('types', 'typescript/bin/tsc', ['--noEmit']),
    await check('lint', 'oxlint/bin/oxlint', ['--type-aware', '--deny-warnings']),
    await check('format', 'oxfmt/bin/oxfmt', ['--check']),
  ]
  build()
  const report = join(dist, 'tests.json')
  rmSync(report, { force: true })
  const filter = process.argv.slice(2)
  const ran = await check('tests', 'vitest/vitest.mjs', [
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${report}`,
    ...filter,
  ])
  const counts = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {}
  const passed = results.filter(Boolean).length + (counts.numPassedTests ?? 0)
  // a runner that failed without a failed test (a file that didn't load, an error between tests) is a failure too
  const failedTests = Math.max(counts.numFailedTests ?? 0, ran ? 0 : 1)
  const failed = results.filter((ok) => !ok).length + failedTests
  console.log(`\n${passed} passed, ${failed} failed`)
  process.exit(failed === 0 ? 0 : 1)
})
