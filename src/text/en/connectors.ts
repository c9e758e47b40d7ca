/** Sources of incoming messages. */
import type { TextParams } from '../textTable';

export const connectors = {
  connectors: { catIphone: 'iPhone' },
  inbox: {
    headerSourcesTitle: 'Mounted connectors',
    headerMountAction: 'Mount a connector…',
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
      `Move ${count} messages (${size}). A full backup remains on this machine; only receiving stops.`,
    hostCapacity: ({ memory, used, capacity }: TextParams<'memory' | 'used' | 'capacity'>) =>
      `${memory} GiB · ${used}/${capacity} connector conversations`,
    capacityWarning: ({ memory, capacity, used }: TextParams<'memory' | 'capacity' | 'used'>) =>
      `This host (${memory} GiB RAM) is recommended for up to ${capacity} connector conversations; it currently hosts ${used}. Adding more may slow responses.`,
  },
};
