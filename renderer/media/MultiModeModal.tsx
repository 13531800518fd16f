/*
 * Shows one film or book dialog at a time, driven by the shared atom multiModeModalInfo: null
 * shows nothing, and a value opens the modal with the view that its type picks. The view gets its
 * data as vmProps and a close function that sets the atom back to null. In the other direction, a
 * frame inside reports through HoldsWorkContext whether it holds work, and that flag shapes the
 * modal's props through againstSlips.
 */
import { Modal } from 'antd'
import { useAtom } from 'jotai'
import { lazy, type ReactNode, Suspense, useState } from 'react'
import type { ChatPage } from '../chat'
import { againstSlips } from '../shell/ui/floating/againstSlips'
import { useFocusReturn } from '../shell/ui/floating/useFocusReturn'
import { HoldsWorkContext } from './MediaBox'
import { MediaPageContext } from './mediaPage'
import { multiModeModalInfo, type MultiModeModalInfo } from './state'

/**
 * lazy wants a module with a default export, so the named view is wrapped as one. Its code is
 * fetched when it is first rendered.
 */
const VirtualHumanLiveView = lazy(async () => ({
  default: (await import('./live/VirtualHumanLiveView')).VirtualHumanLiveView,
}))
const VideoLinkView = lazy(async () => ({ default: (await import('./VideoLinkView')).VideoLinkView }))
const VideoEditView = lazy(async () => ({ default: (await import('./editing/VideoEditView')).VideoEditView }))
const TextToVideoView = lazy(async () => ({ default: (await import('./fromText/TextToVideoView')).TextToVideoView }))
const PictureBookView = lazy(async () => ({ default: (await import('./books/PictureBookView')).PictureBookView }))

/**
 * The switch on type also narrows modalInfo to what that view takes. A type without a case here
 * would give undefined, and so an empty dialog.
 */
function viewOf(info: MultiModeModalInfo, onClose: () => void): ReactNode {
  switch (info.type) {
    case 'multi_video':
      return <VirtualHumanLiveView vmProps={info.modalInfo} onClose={onClose} />
    case 'hidream_video':
      return <VideoLinkView vmProps={info.modalInfo} onClose={onClose} />
    case 'picture-book-modal':
      return <PictureBookView vmProps={info.modalInfo} onClose={onClose} />
    case 'video-edit-modal':
      return <VideoEditView vmProps={info.modalInfo} onClose={onClose} />
    case 'video-to-text-modal':
      return <TextToVideoView vmProps={info.modalInfo} onClose={onClose} />
  }
}

/** Films and books over the page; each view draws its own frame. */
export function MultiModeModal({ page }: { page?: ChatPage }) {
  const [info, setInfo] = useAtom(multiModeModalInfo)
  // This outlives a single dialog, because the component stays mounted while info is null. The
  // cleanup in MediaBox sets it back to false.
  const [holdsWork, setHoldsWork] = useState(false)
  useFocusReturn(info !== null)
  // Must stay below the hooks, which have to run in the same order on every render.
  if (!info) return null
  // what ends late must not close the dialog that followed
  const close = (): void => setInfo((shown) => (shown === info ? null : shown))
  return (
    <Modal
      open
      centered
      closable={false}
      title={info.type === 'picture-book-modal' ? '绘本' : '视频'}
      classNames={{ header: 'visually-hidden' }}
      footer={null}
      width="auto"
      wrapClassName="multi-mode-modal"
      styles={{ container: { padding: 0, background: 'none', boxShadow: 'none' } }}
      {...againstSlips(holdsWork)}
      onCancel={close}
    >
      <MediaPageContext value={page}>
        <HoldsWorkContext value={setHoldsWork}>
          <Suspense>{viewOf(info, close)}</Suspense>
        </HoldsWorkContext>
      </MediaPageContext>
    </Modal>
  )
}
