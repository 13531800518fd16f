/*
 * Asks for a nickname in a dialog when the loaded record has none, saves it and then lets the
 * character greet. Closing the dialog also leads to the greeting, so the conversation starts
 * either way. The nickname record lives in the character store, and the refusal in an atom.
 */
import { Button, Input, Modal } from 'antd'
import { useAtom } from 'jotai'
import { useState } from 'react'
import { getPersonalityNickname, setNickname } from '../../../agents'
import { useAiCharacterStore } from '../../../conversationList'
import { popups } from '../../../shell/popups'
import { tellFailure } from '../../../shell/tellFailure'
import { isNameRefusedAtom } from '../../companion'
import css from './companions.module.css'

/** Asks once what characters may call the user. */
export function NicknameModal({ doAiGreet }: { doAiGreet: () => void }) {
  const { isAiMode, personalityNickname: known, setPersonalityNickname } = useAiCharacterStore()
  const [isRefused, setRefused] = useAtom(isNameRefusedAtom)
  const [name, setName] = useState('')
  const [isSaving, setSaving] = useState(false)
  // Without a loaded record it isn't known whether a nickname exists, so nothing is asked.
  if (!isAiMode || !known) return null

  const save = async (): Promise<void> => {
    const nickname = name.trim()
    if (!nickname) return void popups.message.warning('请输入昵称')
    if (isSaving) return
    setSaving(true)
    try {
      await setNickname(nickname)
    } catch (error) {
      // The finally block still runs and ends the saving state. The steps below are skipped, so
      // the dialog stays open with the typed name for another try.
      return tellFailure(error, '设置昵称失败')
    } finally {
      setSaving(false)
    }
    void popups.message.success('设置昵称成功')
    // Gives the record a nickname, which closes the dialog without waiting for the service.
    setPersonalityNickname({ ...known, nickname })
    doAiGreet()
    // The service's record then replaces the local one. If it can't be read, the local one stays.
    const fresh = await getPersonalityNickname().catch(() => undefined)
    if (fresh) setPersonalityNickname(fresh)
  }
  // Escape closes the dialog while the field is empty; once something is typed it no longer does,
  // and a click on the mask never does.
  return (
    <Modal
      open={!known.nickname && !isRefused}
      title="您希望我如何称呼您？"
      width={420}
      centered
      keyboard={name === ''}
      mask={{ closable: false }}
      closable={{ 'aria-label': '关闭' }}
      footer={null}
      onCancel={() => {
        // Keeps the dialog closed although there is still no nickname.
        setRefused(true)
        doAiGreet()
      }}
    >
      <form
        className={css.nickname}
        onSubmit={(event) => {
          event.preventDefault()
          void save()
        }}
      >
        <Input
          autoFocus
          aria-label="昵称"
          maxLength={20}
          value={name}
          onChange={({ target }) => setName(target.value)}
        />
        <Button type="primary" htmlType="submit" loading={isSaving} disabled={Boolean(known.nextDate)}>
          确认修改
        </Button>
        {known.nextDate && <p>下次可修改日期: {known.nextDate}</p>}
      </form>
    </Modal>
  )
}
