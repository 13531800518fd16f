/*
 * Maps the icon keys of skills to the icons of the user interface. `imgList` holds the choices
 * offered for the user's own skills, and its pairs are merged into `pictures`, so a new choice
 * needs no second entry.
 */
import { Icon, type IconName } from '../../shell/ui/marks/Icon'

/** Those that the user can choose from, with their names. */
export const imgList = [
  ['bagIcon', 'work', '公文包'],
  ['houseIcon', 'house', '房子'],
  ['bookIcon', 'book', '书本'],
  ['localIcon', 'place', '位置'],
  ['cameraIcon', 'camera', '相机'],
  ['settingIcon', 'settings', '齿轮'],
  ['safeIcon', 'shield', '盾牌'],
  ['textIcon', 'text', '文字'],
  ['playIcon', 'play', '播放'],
  ['shareIcon', 'share', '分享'],
] as const satisfies [string, IconName, string][]

/**
 * Keys must be written with underscores: 'selectwords-copy' is looked up as 'selectwords_copy' and
 * gives 'copy'. A key without an entry, such as 'defaultIcon', gives 'skills'.
 */
const pictures: Readonly<Record<string, IconName>> = {
  selectwords_translate: 'translate',
  selectwords_collect: 'memory',
  selectwords_copy: 'copy',
  selectwords_read: 'voice',
  selectwords_ppt: 'monitor',
  selectwords_wechat: 'chat',
  selectwords_books: 'book',
  selectwords_summary: 'text',
  selectwords_todo: 'check',
  selectwords_abbreviation: 'leaveFullWidth',
  selectwords_expand: 'fullWidth',
  ...Object.fromEntries(imgList.map(([key, picture]) => [key, picture])),
}

/** Keys are written with hyphens or underscores. */
export const SkillIcon = ({ name, size = 20 }: { name: string; size?: number }) => (
  <Icon name={pictures[name.replaceAll('-', '_')] ?? 'skills'} size={size} />
)
