/*
 * Adapts the preview of antd's `Image`: its own row of buttons is relabelled, extended and wrapped
 * in `PictureBar`. antd calls `actionsRender` with its bar and the shown picture, whose address,
 * scale and actions go on to `PictureBar`.
 */
import { Children, cloneElement, type ComponentProps, isValidElement, type ReactElement, type ReactNode } from 'react'
import { PictureBar } from './PictureBar'
import { Icon, type IconName } from '../marks/Icon'

/**
 * The keys are the `aria-label`s that antd gives its buttons. A button whose label isn't listed
 * keeps it and gets no tooltip.
 */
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
function nameButtons(bar: ReactElement, ...more: ReactNode[]): ReactNode {
  const { children } = bar.props as { children: ReactNode }
  // Elements can't be changed in place, so each known button is cloned with its new name; anything
  // that isn't an element passes through.
  const named = Children.map(children, (button) => {
    if (!isValidElement<{ 'aria-label'?: string; title?: string }>(button)) return button
    const name = names[button.props['aria-label'] ?? '']
    return name ? cloneElement(button, { 'aria-label': name, title: name }) : button
  })
  // The children given here replace the bar's old ones, so the named buttons must be passed along
  // with the added ones.
  return cloneElement(bar, {}, named, ...more)
}

const drawButton = (icon: IconName, name: string, onClick: () => void, title = name) => (
  <button type="button" className="ant-image-preview-actions-action" aria-label={name} title={title} onClick={onClick}>
    <Icon name={icon} />
  </button>
)

const drawBar = (bar: ReactElement, { image, transform, actions }: ShownPicture, more?: ReactNode) => (
  <PictureBar address={image.url} scale={transform.scale} actions={actions}>
    {nameButtons(bar, drawButton('reload', '重置', actions.onReset, '重置 (0)'), more)}
  </PictureBar>
)

/** For the `preview` of antd's `Image`. */
export const pictureControls = {
  closeIcon: (
    <span role="img" aria-label="关闭" title="关闭" style={{ display: 'grid' }}>
      <Icon name="close" />
    </span>
  ),
  minScale: 0.2,
  actionsRender: (bar: ReactElement, shown: ShownPicture) => drawBar(bar, shown),
}

/** The same with a button that saves the shown picture. */
export const pictureControlsWith = (save: (address: string) => void): typeof pictureControls => ({
  ...pictureControls,
  // The address is that of the picture shown in this render, so saving follows the user from
  // picture to picture.
  actionsRender: (bar, shown) =>
    drawBar(
      bar,
      shown,
      drawButton('download', '下载', () => save(shown.image.url)),
    ),
})

/** What antd tells of it. */
interface ShownPicture {
  image: { url: string }
  transform: { scale: number }
  actions: ComponentProps<typeof PictureBar>['actions']
}
