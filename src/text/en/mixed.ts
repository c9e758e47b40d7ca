/** Namespaces whose keys serve several screens. A new text goes to its subject instead. */
import type { TextParams } from '../textTable';

/**
 * Short labels, prompts and error texts, grouped in namespaces that callers address by key. The
 * home table spreads this object among others, so a namespace of the same name in a table spread
 * later would replace the whole one here, not merge with it. The same key may occur in two
 * namespaces, as "memory" does, because each has its own path.
 */
export const mixed = {
  i18nMerge: {
    memory: 'Memory',
    profile: ({ name }: TextParams<'name'>) => `Profile of ${name}`,
    resend: 'Resend',
    resendConfirm:
      'This message and everything after it in the conversation will be removed, and the message then sent again. Continue?',
    resendFailed: 'Could not resend',
    resendNotAccepted: 'The computer did not take the message.',
    resendUnavailable: 'Cannot resend',
    missingMachine: 'It is not known which computer this conversation runs on.',
    noCommands: 'No commands found',
  },
  i18nFinal: {
    configJson: 'The server configuration is not valid JSON',
    configModels:
      'The public model catalog is invalid. Only public model fields are allowed, without credentials or private endpoints.',
    themeColor: 'A theme color must be a #hex or rgb()/rgba() color',
    themeAppearance: 'A theme needs at least a light or a dark appearance',
    topUpTitle: 'Top up',
    appStoreTopUp: 'Buy credit through the App Store',
    memory: 'Memory',
    // The blank line separates the specific message from the general advice, so message should be
    // a complete sentence.
    recoverableError: ({ message }: TextParams<'message'>) => `${message}\n\nYou can fix this and try again.`,
    // Reason follows "failed" without a space, so it brings its own or is empty. Delay includes
    // its unit, in the form that retrySeconds and retryMilliseconds produce. With " (timeout)", "5
    // seconds", 2 and 4 the text ends "failed (timeout). Retrying automatically (2/4) in 5
    // seconds…".
    retryNotice: ({ reason, delay, attempt, total }: TextParams<'reason' | 'delay' | 'attempt' | 'total'>) =>
      `The network request failed${reason}. Retrying automatically (${attempt}/${total}) in ${delay}…`,
    // The unit is fixed in the plural, and value is not converted, so the caller chooses between
    // this and retryMilliseconds.
    retrySeconds: ({ value }: TextParams<'value'>) => `${value} seconds`,
    retryMilliseconds: ({ value }: TextParams<'value'>) => `${value} milliseconds`,
    settingFailed: 'The setting could not be saved.',
    logsFailed: ({ error }: TextParams<'error'>) => `The logs could not be fetched: ${error}`,
    imageSessionMissing: 'The conversation with this image was not found.',
    imageMessageMissing: 'The message with this image was not found.',
    imageAttachmentFailed: 'The image could not be read.',
    historicalYou: 'you',
    home: 'Home',
    continuousBrowsing: 'Continuous browsing',
    notifications: 'Notifications',
    migration: 'Move to another computer',
    workspace: 'Workspace',
    moreActions: 'More actions',
    accountDetails: 'Details',
    localMode: 'Local mode',
    account: 'Account',
  },
  i18nOther: {
    daemonNotReady: 'The local background service is not ready yet. Try again in a moment.',
    machineUnbound: 'This conversation has no computer that can be reached.',
    imageTimeout: 'The image took too long to load.',
    expand: 'Show more',
    collapse: 'Show less',
  },
};
