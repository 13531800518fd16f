/*
 * Shows a column of sections beside the content of the chosen one, which is either a file list
 * narrowed by kind or a component of its own. The chosen section, the search text and the file
 * list live in the panel, so they last while the user moves between sections. While it is active
 * the panel claims the previews for the space and reports the width of its navigation. New uploads
 * can move the user back to the list of all files.
 */
import { useAtomValue } from 'jotai'
import { type ComponentType, useEffect, useRef, useState } from 'react'
import { bringPreviewsForward, FilePreviewLayout, useElementWidth } from '../preview'
import type { IconName } from '../shell/ui/marks/Icon'
import { NavigationEntry, SideNavigation } from '../shell/ui/page/SideNavigation'
import { personalUploadFilesAtom, type SpaceKind } from '../uploads'
import { HostBookmarks } from './bookmarks/HostBookmarks'
import { Favorites } from './favorites/Favorites'
import { SpaceFiles } from './files/SpaceFiles'
import { isFitting } from './files/fileList'
import { createFileList } from './files/useSpaceFiles'
import css from './space.module.css'

interface FileSpacePanelProps {
  active: boolean
  /** Told the width of the navigation column, 0 while inactive. */
  onNavigationWidthChange?: (width: number) => void
  /** A page of its own, which also has the bookmarks. */
  isPage?: boolean
}

/**
 * Content wins over kind: a section with Content shows no file list, and one with neither shows
 * files of every kind.
 */
interface Section {
  title: string
  icon: IconName
  kind?: SpaceKind
  /** In place of files. */
  Content?: ComponentType<{ title: string; active: boolean }>
}

/**
 * The first entry has to stay the one without kind and Content, because position 0 is where the
 * panel starts and where it returns to when new files would be out of sight.
 */
const sections: readonly Section[] = [
  { title: '全部文件', icon: 'space' },
  { title: '文档', icon: 'file', kind: 'DOCUMENT' },
  { title: '视频', icon: 'play', kind: 'IMAGE' },
  { title: '音频', icon: 'voice', kind: 'AUDIO' },
  { title: '图片', icon: 'picture', kind: 'OCR' },
  { title: '收藏夹-对话', icon: 'star', Content: Favorites },
]
/**
 * The addition comes last, so that a position means the same section in both lists.
 */
const sectionsOfPage: readonly Section[] = [...sections, { title: '书签', icon: 'memory', Content: HostBookmarks }]

/** In pixels; the style sheet knows it, too. */
const MOST_NAVIGATION = 220

/** The user's files and kept answers, with previews beside them. */
export function FileSpacePanel({ active, onNavigationWidthChange, isPage = false }: FileSpacePanelProps) {
  const [chosen, setChosen] = useState(0)
  // Kept here and not in the file list's component, which is unmounted while a section with
  // Content is shown.
  const [search, setSearch] = useState('')
  // outlasts a look at the kept answers
  const [files] = useState(createFileList)
  const navigation = useRef<HTMLElement>(null)
  const navigationWidth = useElementWidth(navigation)
  // beside a file it may lie above the list, and is no column
  const width = active && navigationWidth <= MOST_NAVIGATION ? navigationWidth : 0
  // Also reports 0 for a navigation wider than the limit: 180 is passed on as 180, 600 as 0.
  useEffect(() => onNavigationWidthChange?.(width), [width, onNavigationWidthChange])
  // The cleanup runs when the panel turns inactive and when it is unmounted, so the previews go
  // back to the conversation in both cases.
  useEffect(() => {
    if (!active) return
    bringPreviewsForward('space')
    return () => bringPreviewsForward('conversation')
  }, [active])

  const shown = isPage ? sectionsOfPage : sections
  // The position comes from the entries of this same list or is 0, which is why it is taken to
  // exist.
  const { title, kind, Content } = shown[chosen]!

  // what comes is seen, whatever was looked for before
  const uploads = useAtomValue(personalUploadFilesAtom)
  // Starts at the present count, so uploads from before the panel was mounted move nothing.
  const [seen, setSeen] = useState(uploads.length)
  // State is set while rendering, so React renders again before anything stale is painted. Setting
  // the count first makes this condition false on the next pass; without it the rendering would
  // loop.
  if (uploads.length !== seen) {
    setSeen(uploads.length)
    const query = { kind, keyWord: search.trim() }
    // New files are taken to be at the end. From 2 to 4 uploads, the slice holds the last two, and
    // one that doesn't fit the kind and search is enough to go to all files. From 4 to 1 the slice
    // is empty and only the count is adjusted.
    if (uploads.slice(seen).some((file) => Content || !isFitting(file, query))) {
      setChosen(0)
      setSearch('')
    }
  }
  return (
    <FilePreviewLayout conversationKey="space" place="space" hasOwnHeader={isPage}>
      {() => (
        <div className={css.place}>
          <div className={css.space}>
            <SideNavigation ref={navigation} label="空间分类">
              {shown.map((section, index) => (
                <NavigationEntry
                  key={section.title}
                  icon={section.icon}
                  title={section.title}
                  isCurrent={index === chosen}
                  onOpen={() => setChosen(index)}
                />
              ))}
            </SideNavigation>
            <section aria-label={title}>
              <div className={css.column}>
                {Content ? (
                  <Content title={title} active={active} />
                ) : (
                  <SpaceFiles
                    list={files}
                    search={search}
                    onSearch={setSearch}
                    title={title}
                    kind={kind}
                    active={active}
                  />
                )}
              </div>
            </section>
          </div>
        </div>
      )}
    </FilePreviewLayout>
  )
}
