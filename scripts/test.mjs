// npm test: everything that must hold, from a fresh checkout. Ends with "N passed, N failed".
import { spawn } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { join, relative, sep } from 'node:path'
import { build, dist, installChineseFont, installChromium, installPackages, root, runCommand } from './prepare.mjs'

const cores = availableParallelism()
// tests/buildService.ts needn't do it again
process.env.SERVICE_IS_BUILT = 'yes'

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

/** More broken files than these aren't bad luck with a busy machine. */
const MOST_REPEATED = 3

const LIGHT_FOLDERS = ['renderer', 'rtc', 'shared']

/** Such a file leaves nothing behind for the next one: its worker runs many, 3 times as fast. */
const isLight = (file) =>
  LIGHT_FOLDERS.includes(file.split(sep)[0]) &&
  !/vi\.(mock|stubGlobal)|Object\.assign\((window|globalThis)/.test(readFileSync(join(root, file), 'utf8'))

async function runRules(filter) {
  if (filter.length > 0) return runOnce('rules', filter, cores)
  const folders = readdirSync(root).filter((name) => !/^(node_modules|dist.*|\..*)$/.test(name))
  const files = folders
    .filter((name) => statSync(join(root, name)).isDirectory())
    .flatMap((name) => readdirSync(join(root, name), { recursive: true }).map((file) => join(name, file)))
    .filter((file) => /\.test\.(ts|mjs)$/.test(file))
  const light = await runOnce('rules', files.filter(isLight), cores, ['--no-isolate'])
  const alone = await runOnce(
    'rules',
    files.filter((file) => !isLight(file)),
    cores,
  )
  return { passed: light.passed + alone.passed, failed: light.failed + alone.failed }
}

async function runTests(kind, filter) {
  if (kind === 'rules') return runRules(filter)
  // an application is many processes, a page hardly more than one
  const workers = kind === 'journeys' ? Math.ceil(cores / 2) : Math.max(1, cores - 1)
  const first = await runOnce(kind, filter, workers)
  if (first.failed === 0 || first.files.length === 0 || first.files.length > MOST_REPEATED) return first
  // a machine that is busy with something else makes them wait too long; a fault shows alone as well
  console.log(`Once more, one by one: ${first.files.join(', ')}`)
  const again = await runOnce(kind, first.files, 1)
  if (again.failed === 0) console.log(`! unsteady, failed once and passed alone: ${first.files.join(', ')}`)
  return { passed: first.passed + (again.failed === 0 ? first.failed : 0), failed: again.failed }
}

async function runOnce(kind, filter, workers, more = []) {
  const report = join(dist, `tests-${kind}.json`)
  rmSync(report, { force: true })
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`]
  const options = [`--project=${kind}*`, '--passWithNoTests', `--maxWorkers=${workers}`, ...reporters, ...more]
  const ran = await check(kind, 'vitest/vitest.mjs', ['run', ...options, ...filter])
  const {
    numPassedTests = 0,
    numFailedTests = 0,
    testResults = [],
  } = existsSync(report) ? JSON.parse(readFileSync(report, 'utf8')) : {}
  return {
    passed: numPassedTests,
    // a runner that failed without a failed test (a file that didn't load, an error between tests) is a failure too
    failed: Math.max(numFailedTests, ran ? 0 : 1),
    files: testResults.filter(({ status }) => status === 'failed').map(({ name }) => relative(root, name)),
  }
}

await runCommand(async () => {
  installPackages()
  installChineseFont()
  process.env.CHROMIUM = installChromium()
  const checks = Promise.all([
    check('types', 'typescript/bin/tsc', ['--noEmit']),
    check('lint', 'oxlint/bin/oxlint', ['--type-aware', '--deny-warnings']),
    check('format', 'oxfmt/bin/oxfmt', ['--check']),
  ])
  try {
    build()
  } finally {
    // they may tell why it failed
    await checks
  }
  const results = await checks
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
