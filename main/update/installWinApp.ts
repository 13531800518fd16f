/*
 * Has PowerShell check a package's signature against that of the running program and, if it
 * passes, start the package with raised rights. `installWinApp` makes two runs in a fixed order,
 * `JUDGE` and then `START`, and hands both the same environment variables. A refused signature
 * deletes the package. A run that ends with any status but 0 goes to `launchFailed`, which keeps
 * the package and opens its folder. The runner is a parameter, so that tests can do without
 * PowerShell.
 */
import { execFile } from 'node:child_process'
import { rmSync } from 'node:fs'
import { dirname } from 'node:path'
import { Notification, shell } from 'electron'
import type { InstallResult } from '../../shared/channels/update'
import { logger } from '../log/logger'

export interface PowerShellEnd {
  /** Undefined when it couldn't even be started. */
  status: number | undefined
  /**
   * Trimmed, because PowerShell ends its line with a break while the verdict is compared as an
   * exact word.
   */
  output: string
  errors: string
}
/** `values` reach the script as environment variables, so that no path can become a part of it. */
export type RunPowerShell = (script: string, values: Record<string, string>) => Promise<PowerShellEnd>

export const runPowerShell: RunPowerShell = (script, values) =>
  new Promise((resolve) => {
    const options = ['-NoProfile', '-NonInteractive', '-WindowStyle', 'Hidden', '-Command', script]
    execFile(
      'powershell.exe',
      options,
      { env: { ...process.env, ...values }, windowsHide: true },
      (error, output, errors) => {
        // Node gives a number as the code when the process ended with one, and a text such as
        // ENOENT when it couldn't be started. So `exit 2` becomes 2, and an absent powershell.exe
        // becomes undefined.
        const status = error ? (typeof error.code === 'number' ? error.code : undefined) : 0
        // The promise never rejects for a failed run: callers have to look at the status. Node's
        // own message fills in for an empty error output only if there is no exit code.
        resolve({
          status,
          output: output.trim(),
          errors: errors.trim() || (status === undefined ? error!.message : ''),
        })
      },
    )
  })

/** Says "trusted", "unsigned-program" (there is nobody to compare with), "other-publisher" or "invalid". */
const JUDGE = `$ErrorActionPreference = 'Stop'
$package = Get-AuthenticodeSignature -LiteralPath $env:UPDATE_PACKAGE
$program = Get-AuthenticodeSignature -LiteralPath $env:UPDATE_PROGRAM
if ("$($package.Status)" -ne 'Valid') { 'invalid' }
elseif (-not $program.SignerCertificate) { 'unsigned-program' }
elseif ($package.SignerCertificate.GetNameInfo('SimpleName', $false) -ceq $program.SignerCertificate.GetNameInfo('SimpleName', $false)) { 'trusted' }
else { 'other-publisher' }`

/** The system asks the user for consent. */
const START = `try { $started = Start-Process -FilePath $env:UPDATE_PACKAGE -Verb RunAs -PassThru }
catch { [Console]::Error.WriteLine($_.Exception.Message); exit 1 }
if ($started) { exit 0 } else { exit 2 }`

export async function installWinApp(packagePath: string, run: RunPowerShell = runPowerShell): Promise<InstallResult> {
  logger.info(`准备安装程序:${packagePath}`)
  // The running executable is the measure: its signer's name is what the package's has to equal.
  const values = { UPDATE_PACKAGE: packagePath, UPDATE_PROGRAM: process.execPath }
  const judged = await run(JUDGE, values)
  // Without a verdict nothing is known against the package, so it stays on the disk, unlike one
  // that was refused.
  if (judged.status !== 0) return launchFailed(packagePath, judged)
  if (judged.output === 'unsigned-program') logger.warn('本程序没有签名，未核对安装包的发布者')
  else if (judged.output !== 'trusted') {
    // Only two exact words let a package pass; whatever else the script printed ends here, too.
    logger.warn(`[Security] The update package's signature was refused (${judged.output}): ${packagePath}`)
    rmSync(packagePath, { force: true }) // nobody shall start it by hand; the next download brings another
    return { ok: false, code: 'PACKAGE_NOT_FOUND', message: '⚠️安装包签名无效，请重新下载' }
  }
  const started = await run(START, values)
  // `START` exits with 1 when the start throws, as when the user declines, and with 2 when no
  // process came back. It doesn't wait for the installer, so 0 means started, not installed.
  if (started.status !== 0) return launchFailed(packagePath, started)
  if (started.errors) logger.warn(`安装程序输出警告:${started.errors}`)
  logger.info(`安装程序启动成功:${started.output}`)
  return { ok: true }
}

/** The user can still start it by hand. */
async function launchFailed(packagePath: string, { errors }: PowerShellEnd): Promise<InstallResult> {
  const message = errors || '安装程序启动失败'
  logger.error(`安装程序启动失败:${message}`)
  new Notification({ title: '安装失败', body: '安装程序启动失败，请手动安装。' }).show()
  const folder = dirname(packagePath)
  // `openPath` doesn't reject on failure but resolves with the reason.
  const refusal = await shell.openPath(folder)
  if (refusal) logger.error(`打开文件夹失败:${refusal}`)
  else logger.info(`已打开文件所在的文件夹:${folder}`)
  return { ok: false, code: 'INSTALL_LAUNCH_FAILED', message }
}
