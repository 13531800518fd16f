/*
 * Shows the account's phone number, which can't be changed here, and takes the code that goes with
 * it. The fields are checked on submitting, and only valid values reach `onFinish`. Deleting is up
 * to the owner, who reports through `isBusy` how long it takes.
 */
import { Button, Form, Input, Select } from 'antd'
import { sendVerifyCode } from './deletionApi'
import { VerifyCodeButton } from '../captcha'
import css from '../dialogs.module.css'
import { countrys } from './countries'

/**
 * The values are the names under which `onFinish` gets the fields. 'verifyCode' must match what
 * the owner reads; the number and the country code are passed along as well.
 */
const FORM_FIELDS = { MOBLIE: 'mobile', COUNTRY_CODE: 'countryCode', VERIFY_CODE: 'verifyCode' } as const

/**
 * Regions can share a dial code, so the region serves as the key. The value carries the plus sign:
 * 86 becomes '+86', which is what the form's initial value has to match.
 */
const dialCodes = countrys.countryList.map(([, dialCode, label, region]) => ({
  key: region,
  value: `+${dialCode}`,
  label: `(+${dialCode})${label}`,
}))

interface Props {
  /** The phone number that gets the code. */
  account: string
  isBusy: boolean
  onCancel: () => void
  onFinish: (values: { verifyCode: string }) => void
}

/** Asks for the code that proves that the account's owner wants to delete it. */
export function VerifyForm({ account, isBusy, onCancel, onFinish }: Props) {
  // A field of its own inside the prefix of the number's input; `noStyle` keeps it from bringing
  // its own layout. The closed select shows the bare value, such as '+86', not the long label.
  const countryCode = (
    <Form.Item name={FORM_FIELDS.COUNTRY_CODE} noStyle>
      <Select
        disabled
        aria-label="国家和地区代码"
        variant="borderless"
        size="small"
        suffixIcon={null}
        options={dialCodes}
        labelRender={({ value }) => value}
      />
    </Form.Item>
  )
  // With this trigger no fault appears while the user is still typing. An empty code and one such
  // as '12 4' are each turned down with their own message.
  return (
    <Form
      validateTrigger="onSubmit"
      initialValues={{ [FORM_FIELDS.COUNTRY_CODE]: '+86', [FORM_FIELDS.MOBLIE]: account }}
      onFinish={onFinish}
    >
      <Form.Item name={FORM_FIELDS.MOBLIE} className={css.phone}>
        <Input disabled aria-label="手机号" maxLength={25} placeholder="请输入您的手机号" prefix={countryCode} />
      </Form.Item>
      <Form.Item
        name={FORM_FIELDS.VERIFY_CODE}
        rules={[
          { required: true, message: '请输入验证码' },
          { pattern: /^[0-9]+$/, message: '验证码格式不正确' },
        ]}
      >
        <Input
          autoFocus
          aria-label="验证码"
          autoComplete="one-time-code"
          maxLength={8}
          placeholder="请输入验证码"
          suffix={<VerifyCodeButton type="link" size="small" onSendVerifyCode={sendVerifyCode} />}
        />
      </Form.Item>
      <div className={css.buttons}>
        <Button onClick={onCancel}>取消</Button>
        <Button type="primary" danger htmlType="submit" loading={isBusy} disabled={isBusy}>
          确认注销
        </Button>
      </div>
    </Form>
  )
}
