import { Form } from 'antd'
import { useAtom, useAtomValue } from 'jotai'
import { useCallback, useEffect, useRef, useState } from 'react'
import type { Area, ProfileRecord, UserProfile } from '../../../shared/service/account'
import { isCancelled } from '../../shell/api'
import { onPush, tell } from '../../shell/host'
import { popups } from '../../shell/popups'
import { locale, userInfoProfileAtom } from '../../shell/state/account'
import { trackDesktopEvent } from '../../shell/statistics'
import { tellFailure } from '../../shell/tellFailure'
import { getAllAreaList, getUserProfile, uploadUserProfile } from './profileApi'
import { bodyOf, type Picture, type ProfileValues, valuesOf } from './profileRules'
import { useUnsaved } from '../unsaved'

/** Those that the user can change. */
const FIELDS = ['nickname', 'birthday', 'location']

const report = (action: 'profile_load' | 'profile_save', result: 'success' | 'failed'): void =>
  void trackDesktopEvent('desktop_action', { action, result })

/** The user's profile in a form. Nothing is saved before it has loaded: empty fields would wipe what is kept. */
export function useProfile() {
  const [form] = Form.useForm<ProfileValues>()
  const [profile, setProfile] = useAtom(userInfoProfileAtom)
  const language = useAtomValue(locale)
  const [state, setState] = useState<'loading' | 'failed' | 'loaded'>('loading')
  const [areas, setAreas] = useState<Area[]>([])
  const [picture, setPicture] = useState<Picture>()
  const [isSaving, setSaving] = useState(false)
  const [isTouched, setTouched] = useState(false)
  useUnsaved(isTouched || picture !== undefined)
  const newest = useRef(0)

  /** The service leaves out what the user hasn't got, such as a picture. */
  const takeIdentity = useCallback(
    ({ account, avatar, nickname }: Partial<UserProfile>): void =>
      setProfile((known) => ({
        account: account ?? known.account,
        avatar: avatar || known.avatar,
        nickname: nickname ?? known.nickname,
      })),
    [setProfile],
  )
  const load = useCallback((): void => {
    const turn = ++newest.current
    const take = (record?: ProfileRecord): void => {
      if (turn !== newest.current) return
      if (!record) return setState('failed')
      if (!form.isFieldsTouched()) form.setFieldsValue(valuesOf(record)) // typed while it loaded
      takeIdentity(record)
      setState('loaded')
      report('profile_load', 'success')
    }
    getUserProfile().then(take, (error: unknown) => {
      if (turn !== newest.current || isCancelled(error)) return
      // what has loaded before can still be saved
      setState((known) => (known === 'loaded' ? known : 'failed'))
      report('profile_load', 'failed')
    })
  }, [form, takeIdentity])

  useEffect(() => {
    load()
    // saved in another window: what is being typed here stays
    const end = onPush('session:user-info-changed', () => {
      if (!form.isFieldsTouched()) load()
    })
    return end
  }, [load, form])
  useEffect(() => {
    getAllAreaList(language === 'zh' ? 'zh_CN' : 'en_US').then(
      (list) => setAreas(list ?? []),
      () => {}, // the place shows as its code, and stays
    )
  }, [language])

  const retry = (): void => {
    setState('loading')
    load()
  }
  const save = async (): Promise<void> => {
    if (state !== 'loaded' || isSaving) return
    setSaving(true)
    try {
      // also those that have no field in the form
      const sent = { ...(form.getFieldsValue(true) as ProfileValues) }
      const answer = await uploadUserProfile(bodyOf(sent, picture?.source))
      report('profile_save', 'success')
      if (answer) takeIdentity(answer)
      setPicture((now) => (now === picture ? undefined : now))
      // what was typed meanwhile is still to be saved
      const saved = FIELDS.filter((name) => form.getFieldValue(name) === sent[name])
      form.setFields(saved.map((name) => ({ name, touched: false })))
      setTouched(saved.length < FIELDS.length)
      void popups.message.success('修改成功')
      tell('session:avatar-changed')
    } catch (error) {
      report('profile_save', 'failed')
      tellFailure(error, '个人资料未保存，请重试')
    } finally {
      setSaving(false)
    }
  }
  return { form, state, profile, areas, language, picture, isSaving, retry, save, setPicture, setTouched }
}
