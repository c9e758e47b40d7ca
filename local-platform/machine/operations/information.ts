/*
 * Tells clients what this machine is and can do: its version, capabilities, host details and its
 * single vendor. The capabilities in the greeting depend on the features that the user has
 * switched off and on whether the setup keeps tasks. Switching a feature writes the same stored
 * list that the greeting reads and then announces the change.
 */
import { z } from 'zod';
import type { ControlOutcome } from '../agentSetup';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/** The features that the oldest daemons lack. Clients check for each before they use it. */
const CAPABILITIES = [
  'transcript-view-sync.v2',
  'transcript-cursor.v1',
  'session-message-anchor.v1',
  'session-plan-snapshot-v1',
  'session-search.v1',
  'session-artifacts-v1',
  'session-unread',
  'message-reply.v1',
  'message-reactions.v1',
  'attachment-upload',
  'session-file-read-cold-v1',
  'session-file-stream-v1',
  'session-file-stream-bounded-v1',
  'session-attachment-stream-cold-v1',
  'goal-control',
  'plugin-owner-session-scope-v1',
  'public-page-broker-v1',
  'public-page-result-permissions-v1',
  'diagnostics-progress.v1',
  'wobba.v1',
  'wobba.delete.v1',
  'wobba.work-items.v1',
  'wobba.work-items.v2',
  'wobba.task.v1',
  'wobba.task.remove.v1',
  'conversation.start-fresh.v1',
  'decision-models-v1',
  'media-video-v1',
  'media-references-v1',
  'secret-reveal-v1',
  'live',
  'live.wobba.v1',
  'remote-control.native.v1',
];

/** The features that the user can switch off. */
const FEATURES = ['live'];
/**
 * Stores the names that are off, so an empty store means that everything is on.
 */
const FEATURES_OFF_KEY = 'machine/features-off';

const OWN_VENDOR = 'norvo';

/**
 * Describes the vendor for a given outcome. Model and permission mode share that outcome, so both
 * can be set or neither can; the other capabilities are fixed.
 */
const vendorWith = (outcome: ControlOutcome) => ({
  name: OWN_VENDOR,
  available: true,
  installed: true,
  loggedIn: null,
  capabilities: {
    setModel: outcome !== 'unsupported',
    setPermissionMode: outcome !== 'unsupported',
    setSandboxPolicy: true,
    abort: true,
    compact: true,
    runtimeControls: { model: { outcome, reason: null }, permissionMode: { outcome, reason: null } },
  },
  status: { installState: 'installed', authState: 'notRequired' },
});

export const informationOperations = ({
  store,
  identity,
  clock,
  setup,
  events,
}: MachineParts): Operations => ({
  '__rpc.hello': operation(NO_PARAMS, () => {
    const off = store.get<string[]>(FEATURES_OFF_KEY) ?? [];
    // A capability belongs to the feature named before its first dot. With 'live' off, both 'live'
    // and 'live.wobba.v1' disappear, while 'wobba.v1' stays. If the setup keeps no tasks, both
    // versions of 'wobba.work-items' are left out too.
    return {
      daemon_version: identity.version,
      capabilities: CAPABILITIES.filter(
        (name) =>
          !off.includes(name.split('.')[0] ?? name) &&
          (setup.keepsTasks || !name.startsWith('wobba.work-items')),
      ),
    };
  }),

  'feature-flags-set': operation(
    z.object({ feature: z.enum(FEATURES), enabled: z.boolean() }),
    ({ feature, enabled }) => {
      // The feature is removed first and added again only if it is to be off, so switching it off
      // twice leaves one entry.
      const others = (store.get<string[]>(FEATURES_OFF_KEY) ?? []).filter((name) => name !== feature);
      store.set(FEATURES_OFF_KEY, enabled ? others : [...others, feature]);
      // Comes after the write, so anyone who asks again on this event gets the new list.
      events.featuresChanged();
      return { success: true };
    },
  ),

  'get-local-host-info': operation(NO_PARAMS, () => identity.hostInfo()),

  /** This machine has its own models and no marketplace. It only stores these defaults. */
  'apply-server-market-defaults': operation(
    z.object({ origin: z.string(), envelope: z.looseObject({ signature: z.string() }) }),
    ({ origin, envelope }) => {
      // One envelope is kept for each origin, and a later one replaces it.
      store.set(`machine/server-defaults/${origin}`, envelope);
      return { success: true };
    },
  ),

  list_available_vendors: operation(NO_PARAMS, () => ({ vendors: [vendorWith(setup.controls)] })),

  probe_vendor_connection: operation(z.object({ vendor: z.string() }), ({ vendor }) =>
    vendor === OWN_VENDOR
      ? { success: true, connection: { state: 'connected', checkedAtUnixMs: clock.now(), latencyMs: 1 } }
      : { success: false, error: `${vendor} is not installed on this machine` },
  ),
});
