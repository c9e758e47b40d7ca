/** Machines, their permissions and their diagnostics. */
import { PRODUCT_NAME } from '@/config/branding';
import type { TextParams } from '../textTable';
import { plural } from './plural';

/**
 * Wording for signing in a device, managing machines and hosted sites, collecting diagnostics and
 * moving a session. Fixed texts that name the product take PRODUCT_NAME from the branding module
 * when this module loads; the functions receive everything else from their caller. Most functions
 * paste values in unchanged, so the caller supplies units, joined lists and error details. A few
 * texts are fragments meant to sit beside others, and their leading spaces and separators are part
 * of the format.
 */
export const machines = {
  deviceApproval: {
    confirmTitle: 'Sign in on this device?',
    confirmMessage: `The computer or device that shows this code will be signed in to your ${PRODUCT_NAME} account. Only scan codes on your own computer.`,
    confirm: 'Confirm sign-in',
    cancel: 'Cancel',
    approvedTitle: 'Confirmed',
    approvedMessage: 'The computer finishes signing in by itself.',
    handoffTitle: 'This phone is already signed in',
    // Entry is quoted as something to choose on the other phone, so it should match the label
    // shown there exactly, in the same language.
    handoffMessage: ({ entry }: TextParams<'entry'>) =>
      `This code is for a phone that is not signed in. On that phone, choose “${entry}”.`,
    unknownTitle: 'Unknown QR code',
    unknownMessage: `Scan the ${PRODUCT_NAME} QR code on the device.`,
  },
  machine: {
    deviceSettings: 'Device settings',
    softwareUpdate: 'Software update',
    upgradeToNewVersion: 'Update to the new version',
    upgradingRemotely: 'Updating…',
    // Both versions are printed as given, with no "v" added: "1.2.0" and "1.3.0" give "1.2.0 →
    // 1.3.0". A version that is not known needs a substitute from the caller, for which
    // unknownVersion has the wording.
    upgradeVersionSubtitle: ({ current, available }: TextParams<'current' | 'available'>) =>
      `${current} → ${available}`,
    // Extends the arrow form of upgradeVersionSubtitle with the channel, so that a candidate
    // version can be told from an ordinary one before the update is started.
    upgradeOnChannel: ({ current, available, channel }: TextParams<'current' | 'available' | 'channel'>) =>
      `${current} → ${available} (candidate channel ${channel})`,
    unknownVersion: 'unknown',
    upgradeConfirmTitle: 'Update this machine?',
    // The two line breaks put the consequence in a paragraph of its own. The warning matters
    // because the restart interrupts conversations running on that machine, and the user has to
    // learn this before confirming.
    upgradeConfirmMessage: ({ current, available }: TextParams<'current' | 'available'>) =>
      `It is updated from ${current} to ${available}.\n\n${PRODUCT_NAME} restarts on it by itself, which interrupts the conversations that are running there.`,
    startUpgrade: 'Update',
    upgradeOfflineTitle: 'Cannot update',
    upgradeOfflineMessage: 'The machine is offline. Try again once it is back.',
    upgradeDispatchFailed: 'Could not start the update',
    launchNewSessionInDirectory: 'Start a conversation in a folder',
    offlineUnableToSpawn: 'Cannot start conversations while the machine is offline',
    offlineHelp: `• Make sure that the computer is online.\n• Check that the ${PRODUCT_NAME} desktop app is running on it.\n• Try restarting the app.`,
    recentSessions: 'Recent conversations',
    diagnostics: 'Diagnostics',
    showDiagnostics: 'Show diagnostics',
    hideDiagnostics: 'Hide diagnostics',
    status: 'Status',
    lastKnownPid: 'Last known process ID',
    lastKnownHttpPort: 'Last known HTTP port',
    startedAt: 'Started',
    cliVersion: 'Version of the background service',
    hostStateVersion: 'Version of its status record',
    host: 'Host name',
    machineId: 'Machine ID',
    username: 'User name',
    homeDirectory: 'Home folder',
    platform: 'Platform',
    architecture: 'Architecture',
    lastSeen: 'Last seen',
    never: 'Never',
    metadataVersion: 'Version of its description',
    deleteMachine: 'Delete machine',
    deleteMachineConfirm:
      'The machine is removed from your account. What is stored on it stays there. You cannot undo this.',
  },
  machineLauncher: {
    showLess: 'Show less',
    // The noun is fixed as "paths", so the wording suits counts above one: 12 gives "Show all (12
    // paths)".
    showAll: ({ count }: TextParams<'count'>) => `Show all (${count} paths)`,
    // Item is quoted because it can be any path or name, while section is the visible title of the
    // list and is read as part of the sentence.
    removeFavoriteMessage: ({ item, section }: TextParams<'item' | 'section'>) =>
      `Remove "${item}" from ${section}?`,
  },
  site: {
    site: 'Site',
    machine: 'Machine',
    displayNameHint: 'The display name only affects the machine list. The site address stays.',
    machineInfoUnsupported: 'Upgrade the server to see and rename the machine here.',
    agentNotBound: 'Relink the agent to see and rename the machine here.',
    maintenance: 'Maintenance',
    maintenanceHint:
      'Ask the agent of the site for everyday maintenance. These controls reach the machine even when the agent does not answer.',
    checkStatus: 'Check status',
    restartServices: 'Restart services',
    backendApp: 'Backend application',
    webService: 'Web service',
    allServices: 'All services',
    forceRebootHost: 'Force a reboot',
    // Operation is a label that was already translated, placed after a colon so that its grammar
    // does not have to fit a sentence. The same holds for operationFailed.
    operationResult: ({ operation }: TextParams<'operation'>) => `Result: ${operation}`,
    executing: 'Running…',
    succeeded: 'Succeeded',
    // The parameter is typed by hand because the code may be absent. Comparing with null and
    // undefined, instead of testing for truthiness, keeps an exit code of 0 visible: 0 gives
    // "Failed (exit code 0)", 137 gives "Failed (exit code 137)", and a missing code gives just
    // "Failed".
    failedWithExitCode: ({ code }: { code?: string | number | null }) =>
      `Failed${code === null || code === undefined ? '' : ` (exit code ${code})`}`,
    resultUnknown: 'The result could not be confirmed. Use “Check status”.',
    renameMachine: 'Rename machine',
    renameHint: 'Only its name in the machine lists changes. The site address stays.',
    renameFailed: 'Could not rename the machine',
    restartTarget: ({ target }: TextParams<'target'>) => `Restart: ${target}`,
    // Target ends its sentence, and the period follows it directly, so it must not bring one
    // along. The reassurance about content and data applies to restarting services; rebootWarning
    // describes the heavier step.
    restartWarning: ({ target }: TextParams<'target'>) =>
      `Restart on the machine of the site: ${target}. The service is briefly unavailable. Content and data are not affected.`,
    restart: 'Restart',
    statusCheck: 'Status check',
    operationFailed: ({ operation }: TextParams<'operation'>) => `Failed: ${operation}`,
    rebootHost: 'Reboot the whole machine',
    rebootWarning:
      'Running backend applications stop, and recovery usually takes 1–2 minutes. Do this only when restarting the services has failed and the agent does not answer.',
    forceReboot: 'Reboot',
    rebootRequested: 'Reboot requested',
    rebootRequestedHint:
      'The machine is restarting and is usually back within 1–2 minutes. Use “Check status” to make sure.',
    rebootFailed: 'Could not reboot the machine',
  },
  hostedRegions: {
    permanent: 'Region cannot be changed after purchase.',
    // Platforms is one string, not an array, so several names must be joined before the call. The
    // listSeparator entry of this namespace provides " / " for such lists.
    supportedEverywhere: ({ platforms }: TextParams<'platforms'>) =>
      `Supported in every region: ${platforms}.`,
    // The counterpart for platforms that some regions lack. Both values are joined texts: "A / B"
    // and "C" give "A / B: only in C."
    supportedOnlyIn: ({ platforms, regions }: TextParams<'platforms' | 'regions'>) =>
      `${platforms}: only in ${regions}.`,
    platformSupportUnknown:
      "Platform support differs by region; check each region's description before buying.",
    listSeparator: ' / ',
  },
  desktopPermissions: {
    // The error is appended untranslated and unshortened, so its language and length are whatever
    // the caller passes. This also goes for permissionError.
    cliError: ({ error }: TextParams<'error'>) => `CLI install error: ${error}`,
    permissionError: ({ error }: TextParams<'error'>) => `Permission check failed: ${error}`,
  },
  diagnostics: {
    logs: 'Runtime logs',
    logsHint: 'Redacted logs of the background service and the app',
    incidents: 'Incident snapshots',
    incidentsHint: 'Snapshots that were kept when errors occurred',
    conversation: 'This conversation',
    conversationHint: 'Its history, to help reproduce the problem',
    state: 'Configuration and state',
    stateHint: 'Settings without secrets, version and environment',
    crashReports: 'Crash reports',
    crashReportsHint: "The system's crash logs",
    redactPii: 'Hide personal information',
    redactPiiHint: 'Email addresses, phone numbers, user names and the like',
    notesPlaceholder: 'Optional: what were you doing, and what did you expect?',
    privacyNotice:
      'Secrets and credentials are always removed. Uploads are end-to-end encrypted, readable only by the developers and deleted after 30 days.',
    saveLocally: 'Save locally',
    uploadToDevelopers: 'Upload',
    saving: 'Saving the bundle',
    uploading: 'Uploading to the developers',
    preparing: 'Preparing…',
    generating: 'Creating the bundle…',
    localWorkflow: 'Collect logs → Redact → Pack → Done',
    uploadWorkflow: 'Collect logs → Redact → Pack → Encrypt → Upload → Done',
    // No space stands before progress, so a caller that has a figure must include one: " 3/7"
    // gives "Collect logs 3/7". An empty string leaves the bare step name; undefined would be
    // printed as a word. The redact and pack steps work the same way.
    collectProgress: ({ progress }: TextParams<'progress'>) => `Collect logs${progress}`,
    redactProgress: ({ progress }: TextParams<'progress'>) => `Redact${progress}`,
    packProgress: ({ progress }: TextParams<'progress'>) => `Pack${progress}`,
    encrypt: 'Encrypt',
    upload: 'Upload',
    // Unlike the three steps before it, this one formats its own figures. Both values are
    // megabytes without a unit: 4 and 10 give "Upload (4/10 MB sent)".
    uploadProgress: ({ done, total }: TextParams<'done' | 'total'>) => `Upload (${done}/${total} MB sent)`,
    done: 'Done',
    failed: 'Failed',
    cancelled: 'Cancelled',
    exportFailed: 'Could not create the bundle',
    saved: 'Bundle saved',
    uploaded: 'Uploaded to the developers',
    ticket: 'Ticket number',
    localFile: 'File on the computer',
    // Size is finished text with its unit, while files must be a real number because plural
    // chooses the noun by it. Redactions has no noun and needs no second form: "3 MB", 5 and 12
    // give "3 MB · 5 files · 12 redacted".
    bundleSummary: ({ size, files, redactions }: { size: string; files: number; redactions: number }) =>
      `${size} · ${files} ${plural({ count: files, singular: 'file', plural: 'files' })} · ${redactions} redacted`,
    // Starts with a separator because it is a suffix for a line such as bundleSummary: a count of
    // 2 adds " · 2 files truncated". With a count of 0 it would still print, so leaving it out is
    // up to the caller.
    truncatedFiles: ({ count }: { count: number }) =>
      ` · ${count} ${plural({ count, singular: 'file', plural: 'files' })} truncated`,
    uploadSignInRequired:
      'Sign in to upload. The bundle is saved locally, and you can send it to the developers yourself.',
    uploadUnavailable:
      'This server does not accept uploads. The bundle is saved locally, and you can send it yourself.',
    // The error stands in parentheses inside the sentence, so a short reason without a final
    // period fits best. The rest tells the user that the bundle survives a failed upload and can
    // still be sent by hand.
    uploadFailed: ({ error }: TextParams<'error'>) =>
      `The upload failed (${error}). The bundle is saved locally, and you can send it yourself.`,
  },
  migration: {
    move: 'Move',
    noTargets: 'No migration targets available',
    noTargetsHint:
      'Migration requires a site host or another online machine on your account. Create a site or bring the target machine online.',
    trustWarning:
      'After migration, this session runs on the target machine and may read or write its files and site content. Only continue if you trust the target.',
  },
};
