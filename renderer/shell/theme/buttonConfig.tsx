import { LoadingOutlined } from '@ant-design/icons'

/** For the `button` of antd's `ConfigProvider`. */
export const buttonConfig = {
  autoInsertSpace: false,
  // antd's own spinner leaves by a transition: after a very short wait that never ends, and the spinner stays
  loadingIcon: <LoadingOutlined />,
}
