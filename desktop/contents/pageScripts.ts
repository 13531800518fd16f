import { app } from '../app/app'
import bridgeWorldScript from 'text:../inside/bridgeWorld.ts'
import pageWorldScript from 'text:../inside/pageWorld.ts'
import worldLineScript from 'text:../inside/worldLine.ts'
import { BRIDGE_WORLD, type PageParameters } from '../inside/parameters'
import { LOOK_FOR_ANSWER, STANDSTILL_SCRIPT } from '../inside/standstill'
import type { Page, PageScript } from './page'

/**
 * What every document gets before its own first script, in this order: the bridge world waits for the line between the
 * worlds, the page's own world opens it, the bridge world runs the host's bridge script.
 */
export function pageScripts(page: Page, bridgeScript: string | undefined, furtherArguments: string[]): PageScript[] {
  const given = JSON.stringify(parametersFor(page, furtherArguments))
  // not in the blank page with which it begins: the first document may take over its worlds
  const isWanted = `(window !== top || location.href !== ${JSON.stringify(page.startAddress)})`
  const wrap = (script: string): string => `${isWanted} && ((parameters) => {${script}\n})(${given})`
  const bridge =
    bridgeScript === undefined ? 'undefined' : `function (require, module, exports, process) {${bridgeScript}\n}`
  return [
    { source: wrap(worldLineScript), worldName: BRIDGE_WORLD },
    { source: wrap(pageWorldScript) },
    {
      source: `${isWanted} && ((parameters, bridgeScript) => {${LOOK_FOR_ANSWER}\n${bridgeWorldScript}\n})(${given}, ${bridge})
//# sourceURL=${STANDSTILL_SCRIPT}`,
      worldName: BRIDGE_WORLD,
    },
  ]
}

const parametersFor = ({ secret }: Page, furtherArguments: string[]): PageParameters => ({
  secret,
  arguments: [process.execPath, '--type=renderer', `--user-data-dir=${app.getPath('userData')}`, ...furtherArguments],
  platform: process.platform,
  architecture: process.arch,
  versions: process.versions,
})
