/** Every message between host and pages, a file a feature. See README.md for how to add one. */
import type { AppearancePushes, AppearanceRequests, AppearanceSyncRequests } from './appearance'
import type { CaptureNotices, CapturePushes } from './capture'
import type { ClientNotices, ClientRequests } from './client'
import type { DownloadPushes, DownloadRequests } from './downloads'
import type { FeatureWindowPushes, FeatureWindowRequests } from './featureWindows'
import type { FloatingBallNotices, FloatingBallPushes, FloatingBallRequests } from './floatingBall'
import type { MenuPanelNotices, MenuPanelPushes, MenuPanelRequests } from './menuPanels'
import type { NavigationNotices, NavigationPushes, NavigationRequests } from './navigation'
import type { NetworkPushes, NetworkRequests } from './network'
import type { PreferencesPushes, PreferencesRequests } from './preferences'
import type { QuickAskNotices, QuickAskPushes } from './quickAsk'
import type { QuickToolNotices, QuickToolPushes } from './quickTools'
import type { SessionNotices, SessionPushes, SessionRequests } from './session'
import type { ShortcutNotices, ShortcutPushes, ShortcutRequests } from './shortcuts'
import type { SidePanelPushes, SidePanelRequests } from './sidePanel'
import type { SpeechNotices, SpeechPushes } from './speech'
import type { StatisticsNotices, StatisticsPushes, StatisticsRequests } from './statistics'
import type { StorePushes, StoreRequests } from './store'
import type { TabNotices, TabPushes, TabRequests } from './tabs'
import type { TextSelectionNotices, TextSelectionPushes, TextSelectionRequests } from './textSelection'
import type { TypedTextNotices, TypedTextPushes, TypedTextRequests } from './typedTexts'
import type { UpdateNotices, UpdatePushes } from './update'
import type { UploadNotices, UploadPushes, UploadRequests } from './uploads'
import type { WindowNotices, WindowPushes, WindowRequests } from './window'
import type { WorkbenchNotices, WorkbenchPushes, WorkbenchRequests } from './workbench'

/** A page asks, the host answers. */
export interface Requests
  extends
    AppearanceRequests,
    ClientRequests,
    DownloadRequests,
    FeatureWindowRequests,
    FloatingBallRequests,
    MenuPanelRequests,
    NavigationRequests,
    NetworkRequests,
    PreferencesRequests,
    SessionRequests,
    ShortcutRequests,
    SidePanelRequests,
    StatisticsRequests,
    StoreRequests,
    TabRequests,
    TextSelectionRequests,
    TypedTextRequests,
    UploadRequests,
    WindowRequests,
    WorkbenchRequests {}

/** A page asks and waits; only the bridge scripts do this, while they load. */
export interface SyncRequests extends AppearanceSyncRequests {}

/** A page tells the host. */
export interface Notices
  extends
    CaptureNotices,
    ClientNotices,
    FloatingBallNotices,
    MenuPanelNotices,
    NavigationNotices,
    QuickAskNotices,
    QuickToolNotices,
    SessionNotices,
    ShortcutNotices,
    SpeechNotices,
    StatisticsNotices,
    TabNotices,
    TextSelectionNotices,
    TypedTextNotices,
    UpdateNotices,
    UploadNotices,
    WindowNotices,
    WorkbenchNotices {}

/** The host tells a page. */
export interface Pushes
  extends
    AppearancePushes,
    CapturePushes,
    DownloadPushes,
    FeatureWindowPushes,
    FloatingBallPushes,
    MenuPanelPushes,
    NavigationPushes,
    NetworkPushes,
    PreferencesPushes,
    QuickAskPushes,
    QuickToolPushes,
    SessionPushes,
    ShortcutPushes,
    SidePanelPushes,
    SpeechPushes,
    StatisticsPushes,
    StorePushes,
    TabPushes,
    TextSelectionPushes,
    TypedTextPushes,
    UpdatePushes,
    UploadPushes,
    WindowPushes,
    WorkbenchPushes {}

/**
 * Draws the parameters out of a message's signature as a tuple and keeps their labels and optional
 * marks. For "navigate:address" that is [tabId: number, address: string], and for
 * "download:history" it is [most?: number], so a function that spreads this type can be called
 * with one number or with none. A message without parameters gives the empty tuple, and passing it
 * a value doesn't compile. Anything that isn't a function gives never. It works on the signature
 * and not on the name, so it serves requests, notices and pushes alike.
 */
export type Arguments<F> = F extends (...args: infer A) => unknown ? A : never
/**
 * Draws out what a message returns: string for "client:version", void for notices and pushes. The
 * result is the bare answer, and the bridge types wrap it in a promise themselves. The parameters
 * are matched as never[] because parameters are compared in reverse under strict function types:
 * never fits every parameter, so every signature matches. With unknown[] a signature that requires
 * a string, such as that of "download:pause", would fail the test and its answer would become
 * never.
 */
export type Answer<F> = F extends (...args: never[]) => infer R ? R : never
