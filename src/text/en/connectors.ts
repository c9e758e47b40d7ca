/** Sources of incoming messages. */
import type { TextParams } from '../textTable';
import { plural } from './plural';

/** How an agent has the user choose the conversation to which a new connector delivers. */
const CHOOSE_MOUNT = `Once it receives it needs a conversation to deliver to, since a connector without one rejects its messages, but which one is for me to decide. If I have said so in this request already, do that. Otherwise ask me once with a choice card (tool \`decision\`, mode: choice) that offers, in this order: 1) “A new Wobba only for this connector (recommended)” → \`norvo-host-cli inbox bind <sourceId> --new-wobba --name <displayName>\`; 2) “This conversation” → \`norvo-host-cli inbox bind <sourceId>\`; 3) “Another conversation” → ask me which one, then \`norvo-host-cli inbox bind <sourceId> <sessionId>\`. Never choose for me, and do not list or choose other conversations on your own.`;

export const connectors = {
  connectors: {
    title: 'Connectors',
    tabConnectors: 'Connectors',
    tabMounted: 'Mounted',
    recommended: 'Recommended',
    connectedHeader: ({ count }: TextParams<'count'>) => `Connected · ${count}`,
    allAvailable: 'All connectors',
    searchPlaceholder: 'Search connectors',
    noMatch: 'No connector matches',
    empty: 'Nothing to connect yet',
    categoryAll: 'All',
    catIphone: 'iPhone',
    catProductivity: 'Productivity',
    catCommunication: 'Messaging',
    catData: 'Data',
    catDev: 'Development',
    catLife: 'Everyday life',
    catOther: 'Other',
    abilityUse: 'Usable',
    abilityReceive: 'Receives messages',
    stateAttention: 'Needs attention',
    statePaused: 'Paused',
    stateConnected: 'Connected',
    stateAvailable: 'Not connected',
    stateComingSoon: 'Coming soon',
    stateUnavailable: 'Not available on this device',
    allowed: 'Allowed',
    stateNotAllowed: 'Not allowed',
    stateDenied: 'Denied',
    openSettings: 'Open settings',
    unverified: 'Unverified',
    connect: 'Connect',
    advanced: 'Advanced settings',
    directoryNote: 'From a public directory. Norvo has not tested it yet.',
    directoryConnectPrompt: 'Connect with a Wobba',
    extensionsHint: 'Messaging platforms and MCP services are now found under Connectors.',
    typeLabel: ({ platform }: TextParams<'platform'>) => `${platform} connector`,
    iphoneFooter:
      'You can withdraw any permission in the settings of your phone at any time. A Wobba reads only when you ask, and asks before it writes.',
    usableTitle: 'What a Wobba can do:',
    usableFooter:
      'Look-ups run at once. Whatever adds or changes data follows the permission mode of the conversation.',
    iphoneNeedsPhone:
      'Open Norvo on your iPhone to manage this. Only there can the system ask for your permission.',
    calendarName: 'Calendar',
    calendarDesc: 'See and add events',
    remindersName: 'Reminders',
    remindersDesc: 'See, add and complete reminders',
    contactsName: 'Contacts',
    contactsDesc: 'Find people',
    locationName: 'Location',
    locationDesc: 'Know where you are when you ask',
    alarmsName: 'Alarms',
    alarmsDesc: 'Create, see and cancel alarms and timers',
    homeName: 'Home',
    homeDesc: 'See and switch your lights and plugs',
    healthName: 'Apple Health',
    healthDesc: 'Read steps and sleep from Apple Health, never write',
    toolCalendarRead: 'See events',
    toolCalendarWrite: 'Add an event',
    toolRemindersRead: 'See reminders',
    toolRemindersCreate: 'Add a reminder',
    toolRemindersComplete: 'Complete a reminder',
    toolContactsSearch: 'Search contacts',
    toolLocationCurrent: 'Get your current location, only while the app is open',
    toolAlarmsList: 'See the alarms and timers set by Norvo',
    toolAlarmsSet: 'Create an alarm or timer',
    toolAlarmsCancel: 'Cancel an alarm or timer',
    toolHomeList: 'See home accessories and their state',
    toolHomeSet: 'Switch lights and plugs and set brightness, never locks or doors',
    toolHealthSteps: 'Read steps',
    toolHealthSleep: 'Read sleep',
    healthAskedByAgent: 'The agent needs to read Apple Health data to answer your question.',
    healthSheetBody:
      'Norvo reads your steps and sleep only to answer questions that you ask the agent. It writes nothing to Apple Health and sends nothing for advertising.',
    healthSheetReads: 'Reads: steps, sleep',
    healthSheetDetail:
      'The data goes only to the agent on your own computer. Our servers do not collect it. It is read only when you ask, never in the background.',
    healthSheetStatus: 'Status',
    healthStateAsked: 'Access was requested. You change it item by item on your iPhone.',
    healthManageHint:
      'In iOS Settings > Privacy & Security > Health > Norvo, you can switch steps and sleep on or off.',
    healthStateUnavailable: 'Apple Health is not available on this device.',
    healthStateNotAsked: 'Not authorized',
    healthNotNow: 'Not now',
    healthAuthorize: 'Authorize',
    healthManage: 'Manage',
  },
  inbox: {
    headerSourcesTitle: 'Mounted connectors',
    headerMountAction: 'Mount a connector…',
    headerSourcesEmpty: 'No connector is mounted in this conversation',
    emptyTitle: 'Your inbox is empty',
    emptyDescription: 'Connect with friends to start sharing conversations.',
    updates: 'Updates',
    roomsTab: 'Mounted conversations',
    sourceSessionLink: 'Mounted in a conversation →',
    sourceUnbind: 'Unmount from this conversation',
    sourceUnbindConfirmTitle: ({ name }: TextParams<'name'>) => `Unmount “${name}”?`,
    sourceUnbindConfirmBody:
      'This conversation stops receiving messages from this connector. It keeps listening, but rejects new messages until it is mounted in a conversation again.',
    sourceUnbindAction: 'Unmount',
    mountPickerTitle: 'Mount a connector in this conversation',
    mountPickerEmpty: 'There is no connector to mount. Add one on the Connectors page first.',
    mountPickerUnmountedGroup: 'Ready to mount',
    mountPickerMountedElsewhereGroup: 'Mounted elsewhere: choosing one moves it',
    mountPickerBoundHint: ({ session }: TextParams<'session'>) => `mounted in “${session}”`,
    mountConfirmTitle: ({ name }: TextParams<'name'>) => `Mount “${name}” in this conversation?`,
    mountConfirmBody: 'Its messages will arrive in this conversation and start the agent by themselves.',
    mountConfirmMoveWarn: ({ name, session }: TextParams<'name' | 'session'>) =>
      `“${name}” is mounted in “${session}” now. That conversation will receive no new messages from it.`,
    mountConfirmPermissionWarn:
      '⚠️ This conversation runs with wide permissions. Untrusted messages from outside will drive an agent that can run commands. Consider narrowing the permissions first.',
    mountAction: 'Mount',
    mountFailed: 'Could not mount the connector',
    stillMounted: ({ name }: TextParams<'name'>) =>
      `Messages from “${name}” still arrive in this conversation. Try again.`,
    mountDone: ({ name }: TextParams<'name'>) =>
      `“${name}” is mounted. Its messages now arrive in this conversation.`,
    seeAll: 'See all',
    sourcesTitle: 'Message sources',
    manageSources: 'Manage message sources',
    sourcesSubtitleSimple:
      'Each connector plugin controls its own connection. Direct messages and mentions of the bot arrive at once in the conversation in which the connector is mounted, and each group has a lasting thread of its own under it.',
    availableSources: 'Message sources',
    customSources: 'Other connected sources',
    subscriptionsEmpty: 'No custom subscriptions yet',
    addSubscription: 'Add custom subscription',
    mountedEmpty: 'No connector is mounted yet',
    mountedEmptyHint:
      'A connector delivers only to the conversation in which it is mounted. Until then it rejects what comes in. Mount one from the Connectors control of a conversation, or let the agent mount it while it sets it up.',
    mountedSummary: ({ count, platforms }: TextParams<'count' | 'platforms'>) =>
      `${count} ${plural({ count, singular: 'connector', plural: 'connectors' })} · ${platforms}`,
    mountedSummaryCount: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'connector', plural: 'connectors' })}`,
    mountedExpand: 'Show',
    mountedCollapse: 'Hide',
    unmountAllConfirmTitle: ({ source }: TextParams<'source'>) =>
      `Unmount “${source}” from this conversation?`,
    unmountManyConfirmTitle: ({ count, conversation }: TextParams<'count' | 'conversation'>) =>
      `Unmount ${count} connectors from “${conversation}”?`,
    unmountAllConfirmBody:
      'The conversation and its history stay. The connectors keep listening, but reject new messages until they are mounted again.',
    unmountAllAction: 'Unmount all',
    detailStatusTitle: 'Status',
    detailReception: 'Reception',
    detailStopReceiving: 'Stop receiving',
    detailMountTitle: 'Mounted conversation',
    detailMountFooter:
      'Messages reach only the conversation in which this connector is mounted. Without one they are rejected.',
    detailMountedOn: 'Conversation',
    detailOpenConversation: 'Open',
    detailUnmountedHint: 'Not mounted: what comes in is rejected',
    detailGroupTitle: 'Group messages',
    detailGroupReceive: 'Receives',
    detailPermissionTitle: 'Permissions',
    detailPermissionMode: 'Permission mode',
    detailPermissionFooter:
      'What the agent may do with these messages depends on the permission mode of the conversation. Change it there.',
    detailManageTitle: 'Manage',
    sourceActionResume: 'Resume receiving',
    sourceActionDiagnose: 'Ask the agent',
    sourceActionMount: 'Mount…',
    sourceActionConnect: 'Connect',
    sourceActionOpen: 'Open conversation',
    groupAllTitle: 'All messages',
    groupAllOn: 'On',
    groupAllOff: 'Only @ and DMs',
    groupAllHint:
      'With “All messages”, a small model reads each one first. Only what needs you wakes the agent, useful news is kept as context, and side talk is ignored.',
    groupAllPromptTitle: 'Also receive group messages that do not @mention the bot?',
    groupAllToday: ({ received, woken, noted }: TextParams<'received' | 'woken' | 'noted'>) =>
      `Today: ${received} received · ${woken} woke the agent · ${noted} kept`,
    groupAllNoModel:
      'The decision model is not available, so groups are answered only when they mention the agent. Set it in Settings › Decision model.',
    migrateVaultStillLocked:
      'The vault is still locked. Check the passphrase that you typed in the terminal, and try again.',
    migrateNoCredential:
      'The vault has no bot credential for this source. Connect it again, then move the conversation.',
    migrateWorkspaceMismatch:
      'This conversation works in a folder of its own, but only the workspace of the source moves along: its project prompt and private memory would stay behind. Mount the connector in a conversation that works in the workspace of the source, or move those files there first.',
    sourceStatusUnmountedShort: 'Not mounted',
    sourceStatusListening: 'Listening',
    sourceStatusReconnecting: 'Reconnecting',
    sourceStatusPaused: 'Stopped',
    sourceStatusNotEnabled: 'Not enabled',
    sourceStatusConnecting: 'Connecting',
    sourceStatusNotInstalled: 'Not installed',
    sourceStatusNotConnected: 'Not signed in',
    sourceStatusChecking: 'Checking',
    sourceStatusAwaitingFirstMessage: 'Listening, but not mounted: messages are rejected',
    sourceNextPollHint: ({ minutes }: TextParams<'minutes'>) =>
      minutes === 0 ? 'Asks for news now' : `Asks for news in about ${minutes} min`,
    sourceUnboundRejected: ({ count, time }: TextParams<'count' | 'time'>) =>
      `${count} ${plural({ count, singular: 'message', plural: 'messages' })} not delivered, because it is not mounted · last ${time}`,
    sourceActionResumeShort: 'Resume',
    tabAvailable: 'Available',
    tabConnected: 'Connected',
    searchConnectors: 'Search connectors',
    searchNoMatch: 'No connector matches',
    connectedEmpty: 'No connectors yet. Connect one under “Available”.',
    groupPlatforms: 'Platforms',
    groupOtherSources: 'Other sources',
    connectAction: 'Connect',
    addCustomOption: 'Another source',
    addCustomOptionHint: 'Not listed? An agent sets it up with you',
    addSourceSimpleHint:
      'Once the connector is active, the agent asks where to put it: a new Wobba, this conversation or another one. You can move it later from the Connectors control of any conversation.',
    addSourcePickerTitle: 'Choose a messaging platform',
    addSourcePickerHint:
      'Choose a platform. The agent then shows the bots that its command-line tool on the computer already manages, and you choose which one to connect.',
    addAccountOptionHint: ({ label }: TextParams<'label'>) => `Add ${label}`,
    addConnectorAccountHint: ({ platform }: TextParams<'platform'>) => `Connect your ${platform} account`,
    addConnectorBotHint: ({ platform }: TextParams<'platform'>) => `Choose or create a ${platform} bot`,
    disconnectConfirmTitle: 'Stop receiving?',
    disconnectConfirmMessage: ({ name }: TextParams<'name'>) =>
      `No more messages arrive from “${name}”. The connector, its conversation and the history stay, and you can resume it later.`,
    disconnect: 'Disconnect',
    disconnectFailed: 'Could not stop receiving. Refresh and try again.',
    resumeFailed: 'Could not resume receiving. Refresh and try again.',
    unmountAllFailed: 'Could not unmount',
    groupAllFailed: 'Could not change which group messages arrive',
    connectorRenameTitle: 'Rename connector',
    connectorRenameMessage: ({ source, externalId }: TextParams<'source' | 'externalId'>) =>
      `Choose a display name. The connector ID (${source}) and the bot ID (${externalId}) stay.`,
    connectorRenamePlaceholder: 'Display name of the connector',
    connectorRenameEmpty: 'The display name cannot be empty.',
    connectorRenameFailed: 'Could not rename the connector',
    connectorRenameCloudBlockedTitle: 'This connector belongs to another machine',
    connectorRenameCloudBlockedBody:
      'It was moved to a site host and listens there. Rename it on that machine.',
    connectorDeleteConfirmTitle: ({ name }: TextParams<'name'>) =>
      `Delete the connector profile “${name}” for good?`,
    connectorDeleteConfirmBody: ({
      platform,
      source,
      externalId,
      listener,
      session,
      credential,
    }: TextParams<'platform' | 'source' | 'externalId' | 'listener' | 'session' | 'credential'>) =>
      `Platform: ${platform}
Connector ID: ${source}
Bot ID: ${externalId}
${listener}
${session}
${credential}

Deleting stops listening on this machine, unmounts the conversation and removes the credential reference of this connector. The conversation and its history stay. The value in the vault stays too, so that no shared or recoverable credential is lost. The bot at the provider is not deleted.`,
    connectorDeleteListenerState: ({ state }: TextParams<'state'>) => `Listener on this machine: ${state}`,
    connectorDeleteSessionBound: ({ session }: TextParams<'session'>) =>
      `Mounted conversation: ${session} (it is not deleted)`,
    connectorDeleteSessionUnbound: 'Mounted conversation: none',
    connectorDeleteCredentialConfigured: 'Credential: set up (its value stays in the vault)',
    connectorDeleteCredentialMissing: 'Credential: not set up',
    connectorDeleteAction: 'Delete connector profile',
    connectorDeleteFailed: 'Could not delete the connector profile',
    connectorDeleteCloudBlockedTitle: 'This connector belongs to another machine',
    connectorDeleteCloudBlockedBody: ({ status }: TextParams<'status'>) =>
      `It was moved to a site host and listens there (${status}). Delete it on that machine instead of removing the profile that is kept here.`,
    connectorDeleteDoneTitle: 'Connector profile deleted',
    connectorDeleteDoneBody: ({ platform, externalId }: TextParams<'platform' | 'externalId'>) =>
      `The profile on this machine is gone, but the bot at ${platform} still exists (external ID: ${externalId}). Shall an agent check exactly this bot and help you stop or delete it? You see its task before you send it.`,
    connectorDeleteBotCleanupAction: 'Ask the agent',

    // What agents are asked to do, in the words of the user who sends it. They fill in what stands in angle brackets.
    addAccountAgentPrompt: ({
      templateId,
      pluginId,
      skill,
    }: TextParams<'templateId' | 'pluginId' | 'skill'>) =>
      [
        `Add a bot connector of the template “${templateId}” (owner of the template: ${pluginId}).`,
        `Activate the general norvo-inbox skill first, then the platform skill ${skill}.`,
        'List, read-only, every user or profile and every bot that the locally signed-in command-line tool of the platform manages, with the name and the stable external ID of each bot, and let me choose one. Never take the first or the current bot by default. Ask me to confirm before you create a new bot.',
        'Store the complete credential bundle of the chosen bot only through the private importer of the platform skill, under a vault key of this instance. Never read or split credentials by hand, and never let their plain text reach the chat, command arguments, logs or ordinary tool output.',
        `Then create or reuse the instance with \`norvo-host-cli inbox subscribe --plugin ${pluginId} --template ${templateId} --account <lower-case-label-without-secrets> --external-id <stableBotId> --credential-key <vaultKeyFromTheImporter> --id <stableSourceId> --name <displayName>\`, and prove with \`norvo-host-cli inbox status\` that this exact source ID is receiving.`,
        CHOOSE_MOUNT,
        'Confirm bound=true with `norvo-host-cli inbox rooms <sourceId>`.',
        'Then tell me in plain words where it is mounted: my own direct messages arrive in that conversation, while each group and each direct message from other people gets a lasting thread under it. To move it later, I mount it from the Connectors control of the other conversation, and it is unmounted here by itself.',
      ].join(' '),

    addSourceAgentPrompt: [
      'Connect a new source of messages.',
      'First look for a connector template that is set up for an account. If there is one, go this way: the platform skill lists the instances → I choose one → its credentials are imported privately → you create the connector instance, and stop there.',
      CHOOSE_MOUNT,
      'Never create a static source where a template exists. Consider a light source of our own only when no template supports the protocol.',
    ].join(' '),

    connectAgentPrompt: ({ name, id, sourceId, skill }: TextParams<'name' | 'id' | 'sourceId' | 'skill'>) =>
      [
        `Diagnose the existing message source “${name}” (plugin ID: ${id}, exact source ID: ${sourceId}).`,
        `Activate the ${skill} skill first. Do not create a bot, do not take a template ID for an instance ID, and leave the installed files of the plugin alone.`,
        'Inspect this exact source and `norvo-host-cli inbox status`. If it has to be brought back, run `norvo-host-cli inbox resume` for this exact source ID only, and confirm that it ends up receiving.',
      ].join(' '),

    /** `nameInCommand` is the name as a shell takes it between double quotes. */
    mountAskAgentPrompt: ({
      name,
      nameInCommand,
      sourceId,
    }: TextParams<'name' | 'nameInCommand' | 'sourceId'>) =>
      [
        `The connector “${name}” is mounted in no conversation yet, so its messages are being rejected.`,
        'Activate the norvo-inbox skill, then ask me where to mount it with a choice card (tool `decision`, mode: choice) that offers, in this order:',
        `1) “A new Wobba only for this connector (recommended)” → \`norvo-host-cli inbox bind ${sourceId} --new-wobba --name "${nameInCommand}"\`;`,
        `2) “This conversation” → \`norvo-host-cli inbox bind ${sourceId}\`;`,
        `3) “Another conversation” → ask me which one, then \`norvo-host-cli inbox bind ${sourceId} <sessionId>\`.`,
        'Never choose for me.',
        `Afterwards confirm bound=true with \`norvo-host-cli inbox rooms ${sourceId}\`, and tell me in one sentence where it is mounted and how its messages will arrive.`,
      ].join(' '),

    connectorDeleteBotAgentPrompt: ({
      platform,
      source,
      externalId,
      displayName,
    }: TextParams<'platform' | 'source' | 'externalId' | 'displayName'>) =>
      [
        'I have deleted only the local profile of a connector. Now judge whether its bot at the provider should be taken offline or deleted for good.',
        `Platform: ${platform}; former connector ID: ${source}; stable external ID of the bot: ${externalId}; display name: ${displayName}.`,
        `Activate the norvo-inbox skill and the platform skill ${platform}.`,
        'List the bots of the platform again, read-only, and match this exact stable external ID. Never use the current, the default or the first bot, and never read or show credentials.',
        'Explain whether the platform can stop, unpublish or delete the bot, and what each of these means. Let me choose, and ask me to confirm once more before you change anything at the provider.',
        'If you cannot prove that a bot is exactly this one, stop and report it without touching another.',
      ].join(' '),
  },
  connectorMigration: {
    moveToSite: 'Move to site',
    noSites: 'No sites available',
    noSitesHint:
      'A connector needs your own site host to run 24/7. Create a site under Sites; its Agent installs automatically, then you can move this connector and its conversation there.',
    selectHost: 'Select site host',
    trustWarning:
      'After moving, this conversation can read and write the host’s files and site content. Make sure you trust every connected group and contact.',
    deliveryAndBillingHint:
      'Receiving pauses for a few seconds; the platform retains messages and delivers them later. The move costs nothing extra because the site is already billed monthly.',
    deliveryGap: 'Receiving pauses for a few seconds; the platform retains messages and delivers them later.',
    title: ({ name }: TextParams<'name'>) => `Move “${name}” to a site`,
    summary: ({ count, size }: TextParams<'count' | 'size'>) =>
      `Move ${count} ${plural({ count, singular: 'message', plural: 'messages' })} (${size}). A full backup remains on this machine; only receiving stops.`,
    hostCapacity: ({ memory, used, capacity }: TextParams<'memory' | 'used' | 'capacity'>) =>
      `${memory} GiB · ${used}/${capacity} connector conversations`,
    capacityWarning: ({ memory, capacity, used }: TextParams<'memory' | 'capacity' | 'used'>) =>
      `This host (${memory} GiB RAM) is recommended for up to ${capacity} connector conversations; it currently hosts ${used}. Adding more may slow responses.`,
  },
};
