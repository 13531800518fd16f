import { LoadingOutlined } from '@ant-design/icons'
import { Icon } from '../ui/marks/Icon'

const unfold = {
  suffix: <Icon name="unfold" size={16} />,
  styles: { suffix: { color: 'var(--ui-text-secondary)' } },
}
const counted = { styles: { count: { fontSize: 'var(--ui-font-size-small)' } } }

/** What antd's controls get besides the theme, for its `ConfigProvider`. */
export const controlConfig = {
  button: {
    autoInsertSpace: false,
    // antd's own spinner leaves by a transition: after a very short wait that never ends, and the spinner stays
    loadingIcon: <LoadingOutlined />,
  },
  modal: {
    closeIcon: <Icon name="close" size={16} />,
    styles: { header: { marginBottom: 'var(--ui-space-3)' }, footer: { marginTop: 'var(--ui-space-5)' } },
  },
  popover: {
    styles: {
      container: {
        boxShadow: '0 0 0 1px var(--ui-border), var(--ui-shadow)',
        // antd gives it that of tooltips
        fontSize: 'var(--ui-font-size)',
      },
    },
  },
  select: unfold,
  cascader: {
    ...unfold,
    expandIcon: (
      <span style={{ display: 'grid' }}>
        <Icon name="chevron" size={16} />
      </span>
    ),
  },
  input: counted,
  textArea: counted,
  datePicker: { ...unfold, suffix: <Icon name="calendar" size={16} /> },
}
