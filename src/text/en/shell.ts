/** The frame around every screen: its start, banners, updates and commands. */
import { PRODUCT_NAME } from '@/config/branding';
import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { TextParams } from '../textTable';

export const shell = {
  startupDiagnostic: {
    startFailed: ({ error }: TextParams<'error'>) => `The app did not start completely: ${error}`,
    daemonFailedTitle: 'The local background service could not be started',
    daemonKindBinaryNotFound:
      "The service's program file was not found. Reinstalling the app usually fixes this.",
    daemonKindSpawnFailed:
      'The operating system refused to start the background process. Check its permissions and your antivirus.',
    daemonKindSocketTimeout: 'The service started, but its IPC channel did not respond in time.',
    daemonKindTimeout: 'Connecting to the local background service is taking longer than expected.',
    daemonLogPathLabel: ({ path }: TextParams<'path'>) => `Log file: ${path}`,
    daemonRetryButton: 'Restart the local service',
    daemonRetryingButton: 'Restarting…',
    proxyRefusedTitle: 'Connection through the system proxy failed',
    proxyRefusedHint: ({ server }: TextParams<'server'>) =>
      `Could not reach ${server} through the local proxy. Your proxy or VPN app may have closed while the system proxy is still on. Reopen it, or turn the system proxy off, then try again.`,
    serverUnreachableTitle: ({ server }: TextParams<'server'>) => `Cannot connect to ${server}`,
    serverTimeoutHint: ({ server }: TextParams<'server'>) =>
      `The connection to ${server} timed out. Check your network or proxy, or switch the service region.`,
    serverNetworkHint: ({ server }: TextParams<'server'>) =>
      `No network connection to ${server} could be made. Check your internet connection or proxy, or switch the service region.`,
    /** Where there is no other region to switch to. */
    checkNetworkHint: 'Check your internet connection or proxy.',
    targetServerLabel: ({ server }: TextParams<'server'>) => `Target server: ${server}`,
    retryAction: 'Retry',
    switchToGlobal: `Switch to Global (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Switch to China Mainland (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Technical details',
  },
  foreignDaemon: {
    title: "The background service in use is not this app's own",
    body: 'Another Norvo background process (started outside this app) is serving this window, so built-in plugins and fixes may not match this version.',
    pid: 'Process',
    exe: 'Path',
    version: 'Version',
    expectedExe: 'Expected path',
    restart: "Restart as this app's background service",
    restarting: 'Restarting…',
    restartFailed: 'Could not restart the background service',
    reasonExe: 'Different program file',
    reasonCommit: 'Different build',
    reasonPlugins: 'Built-in plugins missing',
    restartNote:
      'This stops that process. If it was started by your own launchd/systemd/script, that job may start it again.',
  },
  updateBanner: {
    updateAvailable: 'Update available',
    pressToApply: 'Press to apply the update.',
    whatsNew: "What's new",
    seeLatest: 'See the latest updates and improvements',
    nativeUpdateAvailable: 'App update available',
    tapToUpdateAppStore: 'Continue to the App Store to install it.',
    tapToUpdatePlayStore: 'Continue to the Play Store to install it.',
    desktopUpdateAvailable: 'Desktop update available',
    desktopUpdateSubtitle: ({ version }: TextParams<'version'>) =>
      version ? `Version ${version} is ready to install` : 'A new desktop version is ready to install',
    downloadingGeneric: 'Downloading the update…',
    downloading: ({ progress }: TextParams<'progress'>) => `Downloading... ${progress}%`,
    readyToRestart: 'Downloaded. Restart to install.',
    confirmUpdate: 'Install',
    restartNow: 'Restart now',
    forceNativeTitle: 'Update required',
    forceNativeBody: ({ version }: TextParams<'version'>) =>
      `This version is no longer supported. ${version ? `Install version ${version} or later` : 'Update'} to continue.`,
    forceNativeAction: 'Update now',
    forceOtaTitle: 'Important update ready',
    forceOtaBody: 'An important update was downloaded. Restart to apply it and continue.',
    forceOtaAction: 'Restart now',
    forceOtaDownloading: 'Downloading an important update…',
    forceRetry: 'Retry',
    desktopInstallBlockedTitle: `Move ${PRODUCT_NAME} to Applications to get updates`,
    desktopInstallBlockedBody: `${PRODUCT_NAME} is running from a place where it cannot update itself. Quit ${PRODUCT_NAME}, drag it into the Applications folder and open it from there.`,
    desktopInstallDetails: 'Details',
    desktopInstallReasonMountedVolume: 'Running from the mounted disk image (DMG)',
    desktopInstallReasonAppTranslocation:
      'Running from a temporary location assigned by macOS (App Translocation)',
    desktopInstallReasonReadOnlyVolume: 'Running from a read-only volume',
    desktopInstallReasonExternalVolume: 'Running from an external drive',
    desktopInstallReasonNotWritable: `The folder that holds ${PRODUCT_NAME} is not writable`,
    desktopRemoteUpgradeBlocked: `Cannot update from here. On that machine, move ${PRODUCT_NAME} to the Applications folder and open it again.`,
    desktopUpdateNotApplied: 'Update not applied',
    desktopUpdateNotAppliedBody: ({ expected, actual }: TextParams<'expected' | 'actual'>) =>
      `Tried to update to ${expected}, but ${PRODUCT_NAME} restarted on ${actual}.`,
    desktopUpdateNotAppliedReason: ({ reason }: TextParams<'reason'>) => `Reason: ${reason}`,
    desktopUpdateRetry: 'Retry',
  },
  changelog: {
    version: ({ version }: TextParams<'version'>) => `Version ${version}`,
    noEntriesAvailable: 'No release notes yet',
  },
  commandPalette: {
    placeholder: 'Type a command or search...',
    newSession: 'New Session',
    newSessionHint: 'Start a new chat session',
    sessions: 'Sessions',
    allSessions: 'View All Sessions',
    allSessionsHint: 'Browse your chat history',
    settingsHint: 'Configure your preferences',
    navigation: 'Navigation',
    accountHint: 'Manage your account',
    connectDevice: 'Connect Device',
    connectDeviceHint: 'Connect a new device via web',
    switchSession: 'Switch to session',
    recentSessions: 'Recent Sessions',
    signOutHint: 'Sign out of your account',
    system: 'System',
    developerMenu: 'Developer Menu',
    developerHint: 'Access developer tools',
    developer: 'Developer',
    sessionName: ({ id }: TextParams<'id'>) => `Session ${id}`,
    general: 'General',
    results: 'Results',
  },
  shortcuts: {
    screenTitle: 'Keyboard Shortcuts',
    entrySubtitle: 'View and customize keyboard shortcuts',
    footer: 'Some shortcuts can be turned on or off. ⌘ shows as Ctrl on Windows and Linux.',
    unavailableTitle: 'No keyboard shortcuts on this device',
    unavailableFooter: 'Keyboard shortcuts are available in the web and desktop app.',
    categories: { composer: 'Composer', session: 'Session', navigation: 'Navigation' },
    items: {
      enterToSend: {
        title: 'Send message',
        description: 'Press Enter to send. When off, Enter inserts a newline and ⌘+Enter sends.',
      },
      steerSend: {
        title: 'Steer into running turn',
        description: 'Steer the composer first. With an empty composer, steer queued messages in FIFO order.',
      },
      cyclePermissionMode: {
        title: 'Cycle permission mode',
        description:
          'Switch between permission modes (default, plan, accept edits, …) without leaving the composer.',
      },
      abortTurn: { title: 'Stop the agent', description: 'Abort the running turn.' },
      commandPalette: { title: 'Command palette', description: 'Open the quick command palette.' },
    },
  },
  sidebar: { sessionsTitle: PRODUCT_NAME, accountOf: ({ name }: TextParams<'name'>) => `Account: ${name}` },
  review: {
    enjoyingApp: 'Are you enjoying the app?',
    feedbackPrompt: 'We would love to hear what you think.',
    yesILoveIt: 'Yes, I love it',
    notReally: 'Not really',
  },
  demo: {
    banner: 'Demo mode. Sign in to unlock all features.',
    subtitle: 'A demo of your AI agent',
    emptyDescription: 'Send a message to see how Norvo works.',
    inputPlaceholder: 'Ask me anything...',
    modeLabel: 'Demo',
  },
};
