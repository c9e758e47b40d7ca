/** Files, folders and the space they take. */
import type { TextParams } from '../textTable';
import { plural } from './plural';

/**
 * Three namespaces of English wording, for file views, disk space and the folder picker. Fixed
 * texts are plain strings; texts with variable parts are functions that take one object of named
 * values and interpolate them. These functions read nothing but their arguments and do no
 * rounding, conversion or number formatting, so amounts must arrive ready to show. Where a counted
 * noun changes form, plural chooses the wording. Key and parameter names are a contract with
 * callers and with the other languages, which are typed by the English table, so a rename reaches
 * both.
 */
export const files = {
  files: {
    searchPlaceholder: 'Search files...',
    detachedHead: 'detached HEAD',
    // Both counts are printed even when zero: 0 staged and 3 unstaged give "0 staged • 3
    // unstaged". No noun follows the numbers, so plural is not needed.
    summary: ({ staged, unstaged }: TextParams<'staged' | 'unstaged'>) =>
      `${staged} staged • ${unstaged} unstaged`,
    notRepo: 'Not a git repository',
    notUnderGit: 'This directory is not under git version control',
    searching: 'Searching files...',
    noFilesFound: 'No files found',
    noFilesInProject: 'No files in project',
    tryDifferentTerm: 'Try a different search term',
    // The count stands in parentheses after a fixed heading, which reads well for one result as
    // for many: 1 gives "Search Results (1)".
    searchResults: ({ count }: TextParams<'count'>) => `Search Results (${count})`,
    projectRoot: 'Project root',
    stagedChanges: ({ count }: TextParams<'count'>) => `Staged Changes (${count})`,
    unstagedChanges: ({ count }: TextParams<'count'>) => `Unstaged Changes (${count})`,
    loadingFile: ({ fileName }: TextParams<'fileName'>) => `Loading ${fileName}...`,
    binaryFile: 'Binary File',
    cannotDisplayBinary: 'Cannot display binary file content',
    previousFile: 'Previous',
    nextFile: 'Next',
    // The index is printed as passed, with nothing added, so it must count from one. The first of
    // five files has to arrive as 1 to read "1 of 5"; a zero-based array index would show "0 of
    // 5".
    pagerPosition: ({ index, count }: TextParams<'index' | 'count'>) => `${index} of ${count}`,
    tapImageToZoom: 'Tap to zoom',
    diff: 'Diff',
    file: 'File',
    fileEmpty: 'File is empty',
    folderEmpty: 'Folder is empty',
    fileKeepsChanging:
      'This file is being written to all the time and cannot be read as a whole. Try again in a moment.',
    noChanges: 'No changes to display',
    fileTooLargeInline:
      'This file is too large to open over the chat connection. Update the desktop app to stream it.',
    fileStreamRequiresUpdate:
      'This machine can no longer send files over the chat connection. Update the desktop app to stream them.',
    fileStreamMediaUnsupported:
      'Video and audio can only stream on the mobile app. Open them there, or download on a desktop device.',
    openInDefaultApp: 'Open in Default App',
    openExternallyHint:
      "Norvo can't preview this file here. Open it with its default app or show it in the folder.",
    streamPreparing: 'Preparing stream…',
    streamCached: 'Playing from local cache',
    streamCacheLoaded: 'Loaded from local cache',
    preview: 'Preview',
    source: 'Source',
    markdownSourceFallback: 'This document is too large for formatted preview. Showing source.',
    emptyFile: 'Empty file',
    streamCachedUnverified: 'Showing local cache (not verified with server)',
    // Only the sign is appended, so percent must be on a scale of 0 to 100 and already rounded: 42
    // gives "Downloading 42%", while a fraction of 0.42 would give "Downloading 0.42%".
    streamDownloading: ({ percent }: TextParams<'percent'>) => `Downloading ${percent}%`,
    streamUnavailable:
      'File streaming is unavailable right now. The chat connection is unaffected; try again later.',
    previewEndsAt: ({ place }: TextParams<'place'>) =>
      `The preview ends at ${place}. Open the file itself to see the rest.`,
    fileTooLargeToPreview: 'This file is too large to preview here. Use Download to open it.',
    // The template supplies the unit, so the limit must be passed in megabytes, not bytes: 50
    // gives "larger than 50 MB". Taking it as a parameter keeps the text in step with whatever
    // limit the caller enforces.
    fileTooLargeToDownload: ({ limitMb }: TextParams<'limitMb'>) =>
      `This file is larger than ${limitMb} MB and cannot be downloaded here. Open it on its computer.`,
    // Rules out the preview as well as the download, unlike fileTooLargeToDownload, and takes its
    // limit in megabytes in the same way.
    fileTooLargeForMobile: ({ limitMb }: TextParams<'limitMb'>) =>
      `This file is larger than ${limitMb} MB and can't be previewed or downloaded on mobile. Open it on your computer.`,
    saveToPhotos: 'Save to Photos',
    saveToFiles: 'Save / Share…',
    savedToPhotos: 'Saved to Photos',
    shareFile: 'Share…',
    videoPlaybackFailed: "Couldn't play this video.",
    videoRetry: 'Retry',
    videoPlaybackFailedHint: 'Download it to play from this phone.',
  },
  storage: {
    // The abbreviation "min" stays the same for one minute and for many, so minutes needs no
    // plural form, only a whole number.
    desktopClaimDriving: ({ who, minutes }: TextParams<'who' | 'minutes'>) =>
      `Session "${who}" is controlling your desktop · ${minutes} min`,
    desktopClaimDrivingApp: ({ who, app }: TextParams<'who' | 'app'>) =>
      `Session "${who}" is operating ${app} in the background`,
    desktopClaimStop: 'Stop',
    // The "s" is attached directly to the number, so seconds must be a bare value: 30 gives "for
    // 30s".
    desktopClaimStopped: ({ seconds }: TextParams<'seconds'>) =>
      `Stopped: agents may not control the desktop for ${seconds}s`,
    diskPressureTitleNotice: 'Disk space is getting low',
    diskPressureTitleUrgent: 'Disk space is low',
    diskPressureTitleCritical: 'Disk space is critically low',
    // No unit is added here, unlike in the megabyte limits above, so free must carry its own: "3
    // GB" on "Data" gives "Only 3 GB left on Data."
    diskPressureBody: ({ free, disk }: TextParams<'free' | 'disk'>) =>
      `Only ${free} left on ${disk}. Clean up now so agents, builds and updates do not fail.`,
    diskPressureVolumes: 'Checked volumes',
    diskPressureAskAi: 'Let AI help me clean up',
    diskPressureOpenStorage: 'Storage settings',
    diskPressureDismiss: 'Later',
    diskPressureRequestSent: 'Cleanup request sent to Wobba',
    diskPressureRequestFailed: 'Could not send the cleanup request',
    diskPressureRequestNotTaken: 'The computer did not take the message. Try again in a moment.',
    diskPressureSimulated: 'Simulated (dev)',
    diskSoftBlockTitle: 'Disk space is critically low',
    // Takes the same two values as diskPressureBody but ends in a question, which the two labels
    // after it answer.
    diskSoftBlockBody: ({ free, disk }: TextParams<'free' | 'disk'>) =>
      `Only ${free} left on ${disk}. A new task may fail while writing files. Clean up first?`,
    diskSoftBlockCleanFirst: 'Clean up first',
    diskSoftBlockContinue: 'Continue anyway',
    screenTitle: 'Storage',
    readError: 'Could not read how much space is used. Try again.',
    cleanupTitle: 'Clean regenerable data',
    // Size is an estimate with its unit included. The list of what is never deleted is a promise
    // made before the user agrees, so it has to be checked whenever the cleanup covers more kinds
    // of data.
    cleanupPrompt: ({ size }: TextParams<'size'>) =>
      `About ${size} of background-run and plugin diagnostic logs will be removed. Sessions, memory, databases, credentials, installed plugins and configuration, workspaces, and user files are never deleted.`,
    cleanupAction: 'Clean safely',
    cleanupComplete: 'Cleanup complete',
    // The deleted amount and the observed gain are separate values because the measured change in
    // free space need not equal what was removed. The failures value is used twice, once printed
    // and once to choose the noun. With "120 MB", "118 MB", 2 and "20 GB" the text is "Deleted 120
    // MB; observed free-space increase 118 MB; 2 items failed. Free space: 20 GB."
    cleanupResult: ({
      deleted,
      observed,
      failures,
      free,
    }: TextParams<'deleted' | 'observed' | 'failures' | 'free'>) =>
      `Deleted ${deleted}; observed free-space increase ${observed}; ${failures} ${plural({ count: failures, singular: 'item', plural: 'items' })} failed. Free space: ${free}.`,
    cleanupError: 'Cleanup failed',
    runtimeBudget: 'Runtime disk budget',
    freeSpace: 'Free space',
    managedData: 'Managed regenerable data',
    plannedCleanup: 'Planned cleanup',
    totalBudget: 'Total cache budget',
    lowDisk: 'Disk space is low. Norvo automatically removes only eligible managed regenerable logs.',
    categories: 'Categories',
    categoryRuns: 'Background run logs',
    categoryRunsDescription:
      'Tool output retained for active and recently completed background runs. Active and unread output remains protected.',
    categoryPluginLogs: 'Plugin diagnostic logs',
    categoryPluginLogsDescription: 'Regenerable host-captured plugin output, retained for up to seven days.',
    categoryOther: 'Other managed logs',
    categoryOtherDescription: 'Regenerable diagnostic data managed by Norvo.',
    protectedCategory: ({ name }: TextParams<'name'>) => `${name} (protected)`,
    // Cleanable is shown as a share of the total, and both need their units: "2 GB" and "500 MB"
    // give "2 GB (500 MB cleanable)".
    categorySize: ({ total, cleanable }: TextParams<'total' | 'cleanable'>) =>
      `${total} (${cleanable} cleanable)`,
    // The verb changes with the noun, "was" against "were", so both forms run up to and including
    // it, and only the ending is shared.
    warningSummary: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'storage item could not be inspected safely and was', plural: 'storage items could not be inspected safely and were' })} excluded from cleanup.`,
    protected: 'protected',
    cleanable: 'cleanable',
    processing: 'Processing…',
    previewThenClean: 'Review preview and clean safely',
    legacyTitle: 'Migrated legacy data',
    legacyDescription:
      'Old copies left behind by a completed migration. Each item is deleted only after Norvo re-verifies that the current session ledger already holds its history.',
    legacyNone: 'No data is left over from a migration. There is nothing to reclaim.',
    legacyTotal: 'Legacy data on disk',
    legacyReclaimable: 'Verified redundant',
    // The possessive depends on the count too, so "its" and "their" belong to the two forms and
    // the shared ending starts at "history".
    legacyProtected: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'item kept: its', plural: 'items kept: their' })} history was not found anywhere else.`,
    categoryLegacyTranscripts: 'Pre-ledger transcripts',
    categoryLegacyTranscriptsDescription:
      'Per-session JSONL transcripts from before the session ledger. Reclaimed only for sessions whose ledger holds at least as much history.',
    categoryLegacyRuntimeStore: 'Legacy session database',
    categoryLegacyRuntimeStoreDescription:
      'The old sessions.db runtime store. Reclaimed only when every row it holds is present in the main database.',
    legacyAction: 'Reclaim verified data',
    legacyConfirmTitle: 'Delete migrated legacy data',
    // Unlike the data in cleanupPrompt, this data cannot be regenerated, so the text states the
    // condition for deletion: the history was verified again in the current store, and unproven
    // items stay.
    legacyConfirmPrompt: ({ size }: TextParams<'size'>) =>
      `About ${size} of old copies will be deleted. This data is not regenerable, so only items whose history was re-verified in the current store are removed; anything unproven is kept.`,
    legacyComplete: 'Reclaim complete',
    // Items kept on purpose and items that failed share the one failures number, so a value above
    // zero does not by itself mean an error. Remaining free space is not reported here, in
    // contrast to cleanupResult.
    legacyResult: ({ deleted, observed, failures }: TextParams<'deleted' | 'observed' | 'failures'>) =>
      `Deleted ${deleted}; observed free-space increase ${observed}; ${failures} ${plural({ count: failures, singular: 'item', plural: 'items' })} kept or failed.`,
    legacyError: 'Reclaim failed',
    deviceSectionTitle: 'This device',
    machineSectionTitle: ({ name }: TextParams<'name'>) => `Computer: ${name}`,
    deviceScanning: 'Scanning this device…',
    deviceCacheTotal: 'Cache',
    deviceCacheHint:
      'Cleaning the cache does not affect anything; images and files are downloaded again when needed.',
    deviceBucketSessionFiles: 'Session files',
    deviceBucketImages: 'Images',
    deviceBucketTemp: 'Temporary files',
    deviceBucketOther: 'Other (system-managed)',
    deviceClearAction: 'Clear cache',
    deviceClearConfirmTitle: 'Clear cache?',
    // Concerns the cache of the device in hand, not the storage of a computer, and names what
    // survives so that the user need not fear being signed out.
    deviceClearConfirmPrompt: ({ size }: TextParams<'size'>) =>
      `About ${size} of cached images, session files and temporary files will be removed from this device. Sessions, settings and your login are kept.`,
    // The closing period comes from the template, so freed is just the amount with its unit: "80
    // MB" gives "Freed 80 MB."
    deviceClearResult: ({ freed }: TextParams<'freed'>) => `Freed ${freed}.`,
    noComputer:
      'No computer is connected yet. Storage on a computer appears here once Norvo is running on it.',
    deviceClearConfirmAction: 'Clear',
    deviceClearError: 'Could not clear the cache',
  },
  directoryPicker: {
    title: 'Select Working Directory',
    loadFailed: 'Failed to load directory',
    currentDirectory: 'Current directory',
    newSubdirectory: 'New subdirectory',
    namePlaceholder: 'e.g. my-project',
    browse: 'Browse directories',
    parentDirectory: 'Parent directory',
    noSubdirectories: 'No subdirectories in this directory',
    useCurrent: 'Use current directory',
  },
};
