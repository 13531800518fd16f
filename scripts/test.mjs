// npm test: everything that must hold, from a fresh checkout. Ends with "N passed, N failed".
import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join } from 'node:path'
import { build, dist, installChineseFont, installChromium, installPackages, root, runCommand } from './prepare.mjs'

const cores = availableParallelism()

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

async function runTests(kind, filter) {
  const report = join(dist, `tests-${kind}.json`)
  rmSync(report, { force: true })
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`]
  const ran = await check(kind, 'vitest/vitest.mjs', [
    'run',
    `--project=${kind}*`,
    '--passWithNoTests',
    // pages and applications bring a Chromium each
    `--maxWorkers=${kind === 'rules' ? cores : Math.ceil(cores / 2)}`,
    ...reporters,
    ...filter,
  ])
  const { numPassedTests = 0, numFailedTests = 0 } = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {}
  // a runner that failed without a failed test (a file that didn't load, an error between tests) is a failure too
  return { passed: numPassedTests, failed: Math.max(numFailedTests, ran ? 0 : 1) }
}

await runCommand(async () => {
  installPackages()
  installChineseFont()
  process.env.CHROMIUM = installChromium()
  const results = [
    await check('types', 'typescript/bin/tsc', ['--noEmit']),
    await check('lint', 'oxlint/bin/oxlint', ['--type-aware', '--deny-warnings']),
    await check('format', 'oxfmt/bin/oxfmt', ['--check']),
  ]
  build()
  const filter = process.argv.slice(2)
  const counts = { passed: results.filter(Boolean).length, failed: results.filter((ok) => !ok).length }
  // One kind after the other: pages and applications side by side would wait for each other until they time out.
  for (const kind of ['rules', 'pages', 'journeys']) {
    const { passed, failed } = await runTests(kind, filter)
    counts.passed += passed
    counts.failed += failed
  }
  console.log(`\n${counts.passed} passed, ${counts.failed} failed`)
  process.exit(counts.failed === 0 ? 0 : 1)
})
