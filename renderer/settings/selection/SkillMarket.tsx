/*
 * Shows the offered skills in a dialog where a press on a button adds or removes one. The list
 * comes through useReloaded; after a change it is fetched again, so labels follow the service's
 * isAdd and not a local guess. Loading rows or the failure notice appear only while there is no
 * list at all, so skills that are already loaded stay visible when a later load fails.
 */
import { Button, Modal } from 'antd'
import { useState } from 'react'
import type { MarketSkillRecord } from '../../../shared/service/selectionSkills'
import { popups } from '../../shell/popups'
import { tellFailure } from '../../shell/tellFailure'
import { LoadingRows } from '../../shell/ui/page/LoadingRows'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { useReloaded } from '../useReloaded'
import css from './selection.module.css'
import { getMarketList, marketAdd, marketDelete } from './selectionApi'
import { SkillIcon } from './SkillIcon'

/** Skills that the service offers. */
export function SkillMarket({ onClosed }: { onClosed: () => void }) {
  // Closing only sets this to false. The parent hears of it through onClosed once the closing
  // animation has ended, so it can unmount the dialog without cutting that short.
  const [isOpen, setOpen] = useState(true)
  const { data: skills, isFailed, reload, retry } = useReloaded(getMarketList)
  const [busy, setBusy] = useState<number>()

  // The button stays busy until the new list has arrived, so its label has changed before it can
  // be pressed again.
  const toggle = async ({ id, isAdd }: MarketSkillRecord): Promise<void> => {
    setBusy(id)
    try {
      await (isAdd ? marketDelete(id) : marketAdd(id))
      void popups.message.success(isAdd ? '移除成功' : '添加成功')
      await reload()
    } catch (error) {
      tellFailure(error, '操作失败，请重试')
    } finally {
      setBusy(undefined)
    }
  }
  return (
    <Modal
      open={isOpen}
      title="技能广场"
      width={580}
      centered
      closable={{ 'aria-label': '关闭' }}
      mask={{ closable: false }}
      footer={null}
      onCancel={() => setOpen(false)}
      afterClose={onClosed}
    >
      {!skills && !isFailed && <LoadingRows />}
      {!skills && isFailed && (
        <StateNotice kind="failed" title="技能暂时无法加载" action={{ label: '重试', onClick: retry }} />
      )}
      <ul className={css.market}>
        {skills?.map((skill) => (
          <li key={skill.id}>
            <SkillIcon name={skill.icon} />
            <span className={css.name}>
              {skill.name}
              <small>{skill.creator}</small>
            </span>
            <Button
              size="small"
              aria-label={`${skill.isAdd ? '移除' : '添加'}${skill.name}`}
              loading={busy === skill.id}
              onClick={() => void toggle(skill)}
            >
              {skill.isAdd ? '移除' : '添加'}
            </Button>
          </li>
        ))}
      </ul>
    </Modal>
  )
}
