import { spawn } from 'node:child_process'
import { existsSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import type { InstallResult } from '../../shared/channels/update'
import { logger } from '../log/logger'
import { errorText } from '../tabs/errorText'

/** In milliseconds. */
const LIMIT = 10_000
const INTERVAL = 200

const fail = (reason: string): InstallResult => ({
  ok: false,
  code: 'INSTALL_FAILED',
  message: `安装失败：${reason}`,
})

/**
 * Starts the script that outlives the application, and answers once that has found the package in order: then the
 * application must end.
 */
export async function installMacApp(
  packagePath: string,
  productName: string,
  script: string,
  limit = LIMIT,
): Promise<InstallResult> {
  const name = productName.trim()
  if (!name) return fail('应用名称为空')
  // it becomes a part of paths
  if (/[/\0]|^\.\.?$/.test(name)) return fail('应用名称无效')
  if (!packagePath || !existsSync(packagePath)) return fail('安装包不存在')

  const start = Date.now()
  const scriptPath = join(tmpdir(), `rerovuzuzu-update-${start}.sh`)
  const readyFile = join(tmpdir(), `rerovuzuzu-update-ready-${start}`)
  const logFile = join(tmpdir(), `rerovuzuzu-update-${start}.log`)
  try {
    rmSync(readyFile, { force: true })
    // where others may write, too, a link could lie in the place of either
    writeFileSync(scriptPath, script, { mode: 0o700, flag: 'wx' })
    writeFileSync(logFile, '', { mode: 0o600, flag: 'wx' })
    logger.info(`启动 mac 更新脚本: ${scriptPath}`)
    const group = await begin(scriptPath, {
      DMG_PATH: packagePath,
      PRODUCT_NAME: name,
      READY_FILE: readyFile,
      LOG_FILE: logFile,
    })
    while (Date.now() - start <= limit) {
      if (existsSync(readyFile)) return { ok: true }
      await wait(INTERVAL)
    }
    // else it would go on and swap the application after the user has read that it failed
    stop(group)
    return fail(`安装包校验超时（请查看 ${logFile}）`)
  } catch (error) {
    logger.error('mac 安装脚本启动失败:', error)
    return fail(`安装脚本启动失败（${errorText(error)}）`)
  }
}

/** Resolves the number of the script's process group: what it calls belongs to that, too. */
function begin(path: string, values: Record<string, string>): Promise<number> {
  const child = spawn('/bin/bash', [path], { detached: true, stdio: 'ignore', env: { ...process.env, ...values } })
  child.unref()
  return new Promise((resolve, reject) => {
    child.once('spawn', () => resolve(child.pid!))
    child.once('error', reject)
  })
}

function stop(group: number): void {
  try {
    process.kill(-group, 'SIGTERM')
  } catch {
    // it has ended by itself; its log says why
  }
}
