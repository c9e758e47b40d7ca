import { modelV4En } from '../modelSettings/english';
import type { TextParams } from '../textTable';
import { plural } from './plural';

export const enSessions = {
  i18nSession: {
    terminalPermissions:
      'Permission prompts show only in the terminal that controls this session. Reset it or send a message to take control back.',
    connectingAgent: 'Connecting to the local agent…',
    addMachine: 'Add a computer for your agent',
    machineExplanation: ({ product }: TextParams<'product'>) =>
      `Your phone is the controller. The ${product} agent needs a computer or an always-on cloud host.`,
    installComputer: ({ product }: TextParams<'product'>) =>
      `Install ${product} on a computer and sign in with the same account. Then come back and refresh to start a conversation.`,
    buyHostHint:
      'Buy a hosted machine: it installs and connects by itself, and you can start once it is ready.',
    createHostHint:
      'Create a hosted machine: it installs and connects by itself, and you can start once it is ready.',
    buyHost: 'Buy a hosted machine',
    createHost: 'Create a hosted machine',
    refreshConnected: 'Connected? Refresh',
    refreshing: 'Refreshing…',
    refreshTitle: 'Refresh failed',
    machineRefreshFailed: 'Your computers could not be refreshed. Check your connection and try again.',
    computerOffline: 'Your computer is offline',
    computerOfflineSignIn: ({ product }: TextParams<'product'>) =>
      `Open ${product} on your computer and sign in with the same account. This page connects by itself once the computer is online.`,
    migrationCleanup: ({ detail }: TextParams<'detail'>) =>
      `The target machine took over, but local session cleanup is unconfirmed. Do not repeat migration.${detail ? `\n${detail}` : ''}`,
    images: ({ count }: TextParams<'count'>) =>
      `${count} ${plural({ count, singular: 'image', plural: 'images' })}`,
    decisionKind: ({ multiple }: { multiple: boolean }) =>
      `Decision · ${multiple ? 'Multiple choices' : 'Single choice'} / Free answer`,
    selectAll: 'Select all',
    reactMessage: 'React',
    openFailed: 'Could not open the file',
    loadTimeout: 'Timed out. Tap to retry',
    imageUnavailable: 'Image unavailable',
    failedLoad: 'Could not load',
    copyFailed: 'Could not copy',
    copyMessage: 'Copy message',
    copyReply: 'Copy reply',
    editMessage: 'Edit message',
    editResend: 'Edit and resend',
    send: 'Send',
    resend: 'Resend',
    reply: 'Reply',
    call: 'Call',
    callInstructions: 'Asked for during a call',
    failedBackground: 'Open the failed background conversation',
    reportUnavailable: 'Cannot report this issue',
    machineMissing: 'This conversation has no computer to collect a report from.',
    thinking: 'Thinking',
    forkHere: 'Fork from here',
    newFromHere: 'New chat from here',
    reportIssue: 'Report issue',
    actionFailed: ({ action }: TextParams<'action'>) => `${action} failed`,
    fromShare: 'Shared from another app',
    reactionsA11y: ({ list }: TextParams<'list'>) => `Reactions: ${list}`,
    back: 'Back',
    sidebar: 'Side pane',
    chooseMachine: 'Choose computer',
    connecting: 'Connecting…',
    unreachable: 'Cannot reach this conversation',
    reconnectHint:
      'Make sure its computer is on and online. The conversation opens by itself once it is back.',
  },
  modelV4: modelV4En,
};
