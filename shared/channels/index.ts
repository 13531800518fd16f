/** Every message between host and pages, a file a feature. See README.md for how to add one. */
import type { AppearancePushes, AppearanceRequests, AppearanceSyncRequests } from './appearance'
import type { ClientNotices, ClientRequests } from './client'
import type { FeatureWindowPushes, FeatureWindowRequests } from './featureWindows'
import type { NavigationNotices, NavigationPushes, NavigationRequests } from './navigation'
import type { PreferencesPushes, PreferencesRequests } from './preferences'
import type { SessionNotices, SessionPushes, SessionRequests } from './session'
import type { SidePanelPushes, SidePanelRequests } from './sidePanel'
import type { SpeechNotices, SpeechPushes } from './speech'
import type { StatisticsNotices, StatisticsPushes, StatisticsRequests } from './statistics'
import type { StoreRequests } from './store'
import type { TabNotices, TabPushes, TabRequests } from './tabs'
import type { UpdateNotices, UpdatePushes } from './update'
import type { WindowNotices, WindowRequests } from './window'
import type { WorkbenchNotices, WorkbenchPushes, WorkbenchRequests } from './workbench'

/** A page asks, the host answers. */
export interface Requests
  extends
    AppearanceRequests,
    ClientRequests,
    FeatureWindowRequests,
    NavigationRequests,
    PreferencesRequests,
    SessionRequests,
    SidePanelRequests,
    StatisticsRequests,
    StoreRequests,
    TabRequests,
    WindowRequests,
    WorkbenchRequests {}

/** A page asks and waits; only the bridge scripts do this, while they load. */
export interface SyncRequests extends AppearanceSyncRequests {}

/** A page tells the host. */
export interface Notices
  extends
    ClientNotices,
    NavigationNotices,
    SessionNotices,
    SpeechNotices,
    StatisticsNotices,
    TabNotices,
    UpdateNotices,
    WindowNotices,
    WorkbenchNotices {}

/** The host tells a page. */
export interface Pushes
  extends
    AppearancePushes,
    FeatureWindowPushes,
    NavigationPushes,
    PreferencesPushes,
    SessionPushes,
    SidePanelPushes,
    SpeechPushes,
    StatisticsPushes,
    TabPushes,
    UpdatePushes,
    WorkbenchPushes {}

export type Arguments<F> = F extends (...args: infer A) => unknown ? A : never
export type Answer<F> = F extends (...args: never[]) => infer R ? R : never
