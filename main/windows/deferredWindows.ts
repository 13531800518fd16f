/**
 * The windows and global shortcuts that are set up once the main window has loaded. None of them exists yet: these are
 * the operations that start-up and tray call.
 */

/** Creates the quick window and the floating ball and registers the global shortcuts. */
export async function setupWindows(): Promise<void> {}

/** Shows or hides the quick window, while somebody is signed in. */
export function toggleQuickClient(): void {}

export function startScreenCapture(_entry: 'menu' | 'shortcut'): void {}
