/*
 * Lists the applications that are barred from the toolbar and lets the user allow them again. The
 * list is read once from the host's store and then replaced by each push from the host; with no
 * entries the section is not rendered.
 */
import { Button } from 'antd'
import { useEffect, useState } from 'react'
import type { ForbiddenAppEntry } from '../../../shared/channels/textSelection'
import { soundRecords } from '../../../shared/soundRecords'
import { ask, onPush, tell } from '../../shell/host'
import { Row, RowGroup } from '../../shell/ui/rows/Row'
import { Section } from '../../shell/ui/page/Section'

/** The applications in which the toolbar stays away. */
export function ForbiddenApps() {
  const [apps, setApps] = useState<ForbiddenAppEntry[]>([])
  useEffect(() => {
    // A push is newer than the stored list, so an answer that arrives after one is dropped. The
    // cleanup sets this too, so a late answer is ignored after unmounting.
    let isOvertaken = false
    const end = onPush('selection:forbidden-apps', (list) => {
      isOvertaken = true
      setApps(list)
    })
    ask('store:get', 'exitAppKey', []).then(
      (list) => {
        if (!isOvertaken) setApps(soundRecords<ForbiddenAppEntry>(list, { name: 'string', imgUrl: 'string' }))
      },
      (error: unknown) => console.warn('The applications could not be read', error),
    )
    return () => {
      isOvertaken = true
      end()
    }
  }, [])

  const allow = (position: number): void => {
    // `toSpliced` returns a copy, so the state array is not changed in place. The host is told the
    // position, not the name.
    setApps(apps.toSpliced(position, 1))
    tell('selection:allow-app', position)
  }
  if (apps.length === 0) return null
  return (
    <Section title="禁用的应用">
      <RowGroup>
        {apps.map(({ name, imgUrl }, position) => (
          <Row
            key={name}
            icon={<img src={imgUrl} alt="" />}
            title={name}
            end={<Button onClick={() => allow(position)}>撤销禁用</Button>}
          />
        ))}
      </RowGroup>
    </Section>
  )
}
