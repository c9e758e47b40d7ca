import { CN_CLOUD_HOST, GLOBAL_CLOUD_HOST } from '../officialHosts';
import type { TextParams } from '../textTable';

export const enAssorted = {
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
    recoverableError: ({ message }: TextParams<'message'>) => `${message}\n\nYou can fix this and try again.`,
    retryNotice: ({ reason, delay, attempt, total }: TextParams<'reason' | 'delay' | 'attempt' | 'total'>) =>
      `The network request failed${reason}. Retrying automatically (${attempt}/${total}) in ${delay}…`,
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
    targetServerLabel: ({ server }: TextParams<'server'>) => `Target server: ${server}`,
    retryAction: 'Retry',
    switchToGlobal: `Switch to Global (${GLOBAL_CLOUD_HOST})`,
    switchToCn: `Switch to China Mainland (${CN_CLOUD_HOST})`,
    rawErrorLabel: 'Technical details',
  },
};
