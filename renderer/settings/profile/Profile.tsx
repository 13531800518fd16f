/*
 * Shows the user's profile as a form, with a picture that is chosen in a separate dialog.
 * `useProfile` owns the data, the form instance and the saving, while this component keeps only
 * whether the picker and a drop-down are open. A chosen picture goes to the hook and is shown at
 * once, and submitting the form calls `save`. Any edit of a field is reported through
 * `setTouched`.
 */
import { Button, Cascader, DatePicker, Form, Input } from 'antd'
import dayjs from 'dayjs'
import 'dayjs/locale/zh-cn'
import { useState, type KeyboardEvent } from 'react'
import { Avatar } from '../../shell/ui/things/Avatar'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { AvatarPicker } from './AvatarPicker'
import css from './Profile.module.css'
import { faultOfNickname } from './profileRules'
import { useProfile } from './useProfile'

/**
 * Placeholders by the profile's language. The labels of the form don't depend on it.
 */
const hints = {
  zh: { input: '请输入', select: '请选择' },
  en: { input: 'Please enter', select: 'Please select' },
}

export function Profile() {
  const { form, state, profile, areas, language, picture, isSaving, retry, save, setPicture, setTouched } = useProfile()
  // The picker stays mounted and gets this as `open`. The button that sets it works only in the
  // 'loaded' state.
  const [isPicking, setPicking] = useState(false)
  /** One of the form's lists is unfolded. */
  const [isChoosing, setChoosing] = useState(false)
  // the form stands there at once, and fills when the profile comes
  const isLoading = state === 'loading'
  // Blank while loading, so that the empty fields don't ask for input before the profile has
  // filled them.
  const hint = isLoading ? { input: '', select: '' } : hints[language]
  // A newly chosen picture goes before the stored one, here and as the present picture in the
  // picker.
  const shownPicture = picture?.address ?? profile.avatar

  // antd takes a rejected promise as a failed rule and shows the error's message under the field.
  // Submitting then doesn't reach `save`.
  const checkNickname = async (_rule: unknown, name?: string): Promise<void> => {
    const fault = faultOfNickname(name)
    if (fault) throw new Error(fault)
  }
  // Attached to the capture phase, so it runs before the field handles the key. By then the list
  // hasn't closed yet, and `isChoosing` still tells that Escape is meant for it.
  const handleKeyDown = (event: KeyboardEvent): void => {
    if (event.key === 'Escape' && isChoosing) event.preventDefault() // the window stays open
  }
  // Replaces the whole page, the form included, until `retry` changes the state.
  if (state === 'failed') {
    return <StateNotice kind="failed" title="个人资料加载失败，请重试" action={{ label: '重试', onClick: retry }} />
  }
  // The account field has no `name`, so it shows the profile's value without becoming one of the
  // form's values.
  return (
    <>
      <div className={css.identity}>
        <Avatar kind="person" size={64} src={shownPicture} name="" />
        <div>
          <strong>{profile.nickname}</strong>
          <Button onClick={() => setPicking(true)} disabled={state !== 'loaded'}>
            更换头像
          </Button>
        </div>
      </div>
      <Form
        form={form}
        layout="vertical"
        requiredMark={false}
        className={css.form}
        disabled={isLoading}
        aria-busy={isLoading}
        onKeyDownCapture={handleKeyDown}
        onValuesChange={() => setTouched(true)}
        onFinish={() => void save()}
      >
        <Form.Item name="nickname" label="昵称" rules={[{ validator: checkNickname }]}>
          <Input placeholder={hint.input} />
        </Form.Item>
        <Form.Item label="账号">
          <Input value={profile.account} readOnly variant="filled" aria-label="账号" />
        </Form.Item>
        <Form.Item name="birthday" label="生日">
          <DatePicker
            className={css.wide}
            classNames={{ popup: { root: css.calendar } }}
            placeholder={hint.select}
            onOpenChange={setChoosing}
            onKeyDown={(event) => {
              // Enter in an input would otherwise submit the surrounding form.
              if (event.key === 'Enter') event.preventDefault() // it takes the date, and saves nothing yet
            }}
            disabledDate={(date) => date.isAfter(dayjs(), 'day')}
          />
        </Form.Item>
        <Form.Item name="location" label="所在地">
          <Cascader
            onOpenChange={setChoosing}
            options={areas}
            fieldNames={{ label: language === 'zh' ? 'label' : 'enLabel', value: 'value' }}
            placeholder={hint.select}
          />
        </Form.Item>
        <Button type="primary" htmlType="submit" loading={isSaving}>
          保存
        </Button>
      </Form>
      <AvatarPicker
        open={isPicking}
        shown={shownPicture}
        onClose={() => setPicking(false)}
        onChoose={(chosen) => {
          // Only hands the picture to the hook, and the picker is closed here because it doesn't
          // do so itself.
          setPicture(chosen)
          setPicking(false)
        }}
      />
    </>
  )
}
