import { Children, cloneElement, type ComponentProps, isValidElement, type ReactElement, type ReactNode } from 'react'
import { PictureBar } from './PictureBar'
import { Icon } from '../marks/Icon'

const names: Record<string, string> = {
  prev: '上一张',
  next: '下一张',
  flipY: '垂直翻转',
  flipX: '水平翻转',
  rotateLeft: '向左旋转',
  rotateRight: '向右旋转',
  zoomOut: '缩小',
  zoomIn: '放大',
}

/** antd calls its buttons "flipY" and shows no tooltips. */
function nameButtons(bar: ReactElement): ReactNode {
  const { children } = bar.props as { children: ReactNode }
  return cloneElement(
    bar,
    {},
    Children.map(children, (button) => {
      if (!isValidElement<{ 'aria-label'?: string; title?: string }>(button)) return button
      const name = names[button.props['aria-label'] ?? '']
      return name ? cloneElement(button, { 'aria-label': name, title: name }) : button
    }),
  )
}

/** For the `preview` of antd's `Image`. */
export const pictureControls = {
  closeIcon: (
    <span role="img" aria-label="关闭" title="关闭" style={{ display: 'grid' }}>
      <Icon name="close" />
    </span>
  ),
  minScale: 0.2,
  actionsRender: (bar: ReactElement, { image, transform, actions }: ShownPicture) => (
    <PictureBar address={image.url} scale={transform.scale} actions={actions}>
      {nameButtons(bar)}
    </PictureBar>
  ),
}

/** What antd tells of it. */
interface ShownPicture {
  image: { url: string }
  transform: { scale: number }
  actions: ComponentProps<typeof PictureBar>['actions']
}
