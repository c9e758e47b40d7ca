/** Features that the oldest daemons lack. One is available only on machines whose daemon lists its capability. */
import { storage } from '../store/storage';

/**
 * The texts are compared whole with those the daemon lists, so a changed spelling here turns the
 * feature off. Versions have no order: a daemon that lists only "wobba.work-items.v2" does not
 * pass a check for "wobba.work-items.v1".
 */
export type DaemonCapability =
  | 'wobba.v1'
  | 'wobba.adopt.v1'
  | 'wobba.settings.v1'
  | 'wobba.delete.v1'
  | 'wobba.task.v1'
  | 'wobba.task.remove.v1'
  | 'wobba.work-items.v1'
  | 'wobba.work-items.v2'
  | 'live'
  | 'remote-control.native.v1'
  | 'device-connectors.v1'
  | 'diagnostics-progress.v1'
  | 'conversation.start-fresh.v1'
  | 'message-reply.v1'
  | 'message-reactions.v1'
  | 'goal-control'
  | 'attachment-upload'
  | 'secret-reveal-v1'
  | 'session-search.v1'
  | 'session-unread'
  | 'session-file-stream-v1'
  | 'session-file-stream-bounded-v1'
  | 'session-file-read-cold-v1'
  | 'session-attachment-stream-cold-v1'
  | 'session-artifacts-v1'
  | 'session-plan-snapshot-v1'
  | 'session-message-anchor.v1'
  | 'session-migration'
  | 'transcript-cursor.v1'
  | 'transcript-view-sync.v2'
  | 'plugin-owner-session-scope-v1'
  | 'public-page-broker-v1'
  | 'public-page-result-permissions-v1'
  | 'project-archive.v1'
  | 'model-usage-v1'
  | 'dispatch-tiers-v1'
  | 'decision-models-v1';

/**
 * These constants keep their literal types, so passing one that is missing from `DaemonCapability`
 * to `machineHasCapability` is a type error.
 */
export const FILE_STREAM_CAPABILITY = 'session-file-stream-v1';
export const SESSION_SEARCH_CAPABILITY = 'session-search.v1';
export const WOBBA_CAPABILITY = 'wobba.v1';
export const WOBBA_ADOPT_CAPABILITY = 'wobba.adopt.v1';
export const WOBBA_SETTINGS_CAPABILITY = 'wobba.settings.v1';
export const MODEL_USAGE_CAPABILITY = 'model-usage-v1';
export const DISPATCH_TIERS_CAPABILITY = 'dispatch-tiers-v1';
export const DECISION_MODELS_CAPABILITY = 'decision-models-v1';

/** For code outside components. False also while the machine's daemon has not answered yet. */
export function machineHasCapability(
  machineId: string | null | undefined,
  capability: DaemonCapability,
): boolean {
  // Reads the store once, without subscribing. A component that used this would not render again
  // when the daemon's answer arrives.
  const daemon = storage.getState().daemonInfoByMachine.get(machineId ?? '');
  // A machine without an entry and a daemon with an empty list both give false, so callers can't
  // tell "not known yet" from "not supported".
  return daemon?.capabilities.includes(capability) ?? false;
}
