import { Modal } from 'antd'
import { useAtomValue } from 'jotai'
import { lazy, Suspense } from 'react'
import { changeMultiModeModalInfo, multiModeModalInfo, type MultiModeModalInfo } from './state'

const VirtualHumanLiveView = lazy(async () => ({
  default: (await import('./live/VirtualHumanLiveView')).VirtualHumanLiveView,
}))
const VideoLinkView = lazy(async () => ({ default: (await import('./VideoLinkView')).VideoLinkView }))

const close = (): void => changeMultiModeModalInfo(null)

function viewOf(info: MultiModeModalInfo) {
  switch (info.type) {
    case 'multi_video':
    case 'video':
    case 'multi_video_edited':
      return <VirtualHumanLiveView vmProps={info.modalInfo} onClose={close} />
    case 'hidream_video':
      return <VideoLinkView vmProps={info.modalInfo} onClose={close} />
  }
}

/** Films and books over the page; each view draws its own frame. */
export function MultiModeModal() {
  const info = useAtomValue(multiModeModalInfo)
  return (
    info && (
      <Modal
        open
        centered
        closable={false}
        footer={null}
        width="auto"
        wrapClassName="multi-mode-modal"
        styles={{ container: { padding: 0, background: 'none', boxShadow: 'none' } }}
        onCancel={close}
      >
        <Suspense>{viewOf(info)}</Suspense>
      </Modal>
    )
  )
}
