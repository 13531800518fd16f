/*
 * Puts together the settings page of the selection toolbar: a preview, two switches, the skill
 * list and the barred applications. `useSkills` supplies the list, and `reload` fetches it again
 * after a skill is saved or removed or the market closes. Each new list is also written to the
 * host's store, together with a width measured from the preview. The dialogs are mounted only
 * while their state here is set, so each opening starts afresh.
 */
import { Button, Switch } from 'antd'
import { useEffect, useRef, useState } from 'react'
import type { SelectionSkillRecord } from '../../../shared/service/selectionSkills'
import { ask, tell } from '../../shell/host'
import { popups } from '../../shell/popups'
import { useSignedIn } from '../../shell/state/signedIn'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { Section } from '../../shell/ui/page/Section'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useStoredSetting } from '../useStoredSetting'
import { CustomSkills } from './CustomSkills'
import { DragList } from './DragList'
import { ForbiddenApps } from './ForbiddenApps'
import css from './selection.module.css'
import { SelectTools } from './SelectTools'
import { SkillMarket } from './SkillMarket'
import { isFull, toolbarWidth } from './skillRules'
import { useSkills } from './useSkills'

/** The toolbar beside texts that are selected in other programs. It takes its settings from the host's store. */
export function SelectSetting() {
  const { skills, isFailed, reload, retry, sort } = useSkills()
  const signedIn = useSignedIn()
  // Undefined means no dialog, 'new' an empty one, and a record the one to change.
  const [edited, setEdited] = useState<SelectionSkillRecord | 'new'>()
  const [isMarketOpen, setMarketOpen] = useState(false)
  const preview = useRef<HTMLDivElement>(null)

  useEffect(() => {
    // a list that was never loaded must not take the toolbar's skills away
    if (!skills || !preview.current) return
    // Effects run after the DOM has been updated, so the preview already shows these skills when
    // it is measured.
    const width = toolbarWidth(skills, preview.current.offsetWidth)
    // Runs for an empty list as well, since only a missing one is held back above. The writes
    // start together, and the first to fail is logged without a message to the user.
    const writes = [ask('store:set', 'selectWidth', width), ask('store:set', 'get-skill-list', skills)]
    Promise.all(writes).catch((error: unknown) => console.warn('The toolbar keeps its former skills', error))
  }, [skills])

  const addOwn = (): void => {
    // The limit is checked before the dialog opens, so nobody writes a skill that cannot be added.
    if (isFull(skills ?? [])) void popups.message.warning('您已达到自定义技能添加上限')
    else setEdited('new')
  }
  return (
    <>
      <div className={css.sample}>
        <mark>BranticOndrelBranticOndrel</mark>
        <SelectTools ref={preview} items={skills ?? []} />
      </div>
      <RowGroup>
        <ToolSwitch
          title="选中文本自动打开划词工具栏"
          label="划词工具栏"
          storeKey="openSelectTools"
          localKey="openTool"
        />
        <ToolSwitch
          title="快捷键唤起"
          note="针对当前划词部分，使用快捷键唤起划词工具栏"
          label="快捷键唤起划词工具栏"
          storeKey="openQuickSelectTool"
          localKey="openQuickTool"
        />
      </RowGroup>
      <Section
        title="技能管理"
        action={
          signedIn && (
            <>
              <Button disabled={!skills} onClick={addOwn}>
                自定义添加
              </Button>
              <Button disabled={!skills} onClick={() => setMarketOpen(true)}>
                技能广场
              </Button>
            </>
          )
        }
      >
        {skills && <DragList skills={skills} onSort={sort} onEdit={setEdited} onRemoved={reload} />}
        {!skills && !isFailed && <LoadingRows />}
        {!skills && isFailed && (
          <StateNotice kind="failed" title="技能暂时无法加载" action={{ label: '重试', onClick: retry }} />
        )}
      </Section>
      <ForbiddenApps />
      {edited && (
        <CustomSkills
          skill={edited === 'new' ? undefined : edited}
          onClosed={() => setEdited(undefined)}
          onSaved={reload}
        />
      )}
      {isMarketOpen && (
        <SkillMarket
          onClosed={() => {
            // The market may have changed the user's skills, so the list is fetched again whenever
            // it closes.
            setMarketOpen(false)
            void reload()
          }}
        />
      )}
    </>
  )
}

interface ToolSwitchProps {
  title: string
  note?: string
  label: string
  storeKey: 'openSelectTools' | 'openQuickSelectTool'
  /** In the page's own storage. */
  localKey: string
}

/**
 * A switch whose setting lives in the host's store, with a copy in the page's storage under a key
 * of its own.
 */
function ToolSwitch({ title, note, label, storeKey, localKey }: ToolSwitchProps) {
  const { value, save } = useStoredSetting(storeKey)
  const change = async (on: boolean): Promise<void> => {
    try {
      // The store comes first: if it fails, the local copy keeps its former value and the user
      // gets a message. Values are kept as the texts 'true' and 'false'.
      await save(String(on))
      localStorage.setItem(localKey, String(on))
      // Sent only when switching on, and only after the setting has been stored.
      if (on) tell('selection:start-toolbar', 'true')
    } catch {
      void popups.message.error('设置未保存，请重试')
    }
  }
  // The stored value wins, then the local copy, then 'true'. With no stored value and a local
  // 'false' the switch is off; with neither it is on.
  const isOn = (value ?? localStorage.getItem(localKey) ?? 'true') === 'true'
  return (
    <Row
      title={title}
      note={note}
      end={<Switch aria-label={label} checked={isOn} onChange={(on) => void change(on)} />}
    />
  )
}
