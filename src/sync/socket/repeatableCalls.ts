/**
 * What may be sent again though the machine may have run it. Everything that isn't named here is sent once, so that a new
 * operation is safe before anybody has thought of it.
 */
import type { RpcParams } from './localHost';
import { operationName } from './rpcAnswers';

const READS = `
  __rpc.hello a2a-discover browser-viewer-endpoint card-capabilities card-get card-list check-host-plugin-auth-status
  check-subscription device-tool-pending device-trust-pair-status device-trust-pending diagnostics-progress
  discover-models disk-cleanup-candidates disk-cleanup-preview enterprise-skills-status export-profiles get-agent
  get-goal get-host-plugin-page get-local-host-info get-local-usage get-machine-snapshot get-market-config
  get-model-config get-orchestration-flow get-run-logs get-scheduled-task get-session get-session-mcp-servers
  get-session-messages get-skill getDirectoryTree hydrate-transcript-entries idea-list
  inbox-connector-delete-preflight inbox-connector-templates inbox-rooms inbox-source-sessions inbox-source-status
  inbox-subscription-list legacy-data-preview list-agents list-archived-sessions list-decision-backends
  list-hook-points list-host-plugin-recommendations list-host-plugins list-mcp-servers list-migration-targets
  list-profiles list-project-archives list-scheduled-tasks list-search-backends list-session-artifacts list-sessions
  list-skills list-subagents list-work-items list-workdir-worktrees list_available_vendors listDirectory
  live-contact-history live-contacts market-search probe_vendor_connection queue-list readAttachment readFile
  remote-control-status ripgrep search-sessions secret-prompt-list session-attachment-stream-open session-file-stat
  session-file-stream-open session-get-directory-tree session-list-directory session-read-attachment
  session-read-file skillhub-featured skillhub-search subscription-status test-search-backend user-question-list
  wobba-list wobba-threads wobba-work-items wobba-work-items-page workspace-git-file-diff workspace-list
  workspace-read workspace-stat`;

/** They bring about a state that a second call finds, or carry an id by which the machine knows them again. */
const HARMLESS_CHANGES = `
  attachment-begin-upload desktop-claim-estop device-connector-sync
  device-tool-result diag-report-client-ring diagnostics-cancel live-call-hangup live-call-start mark-notification-read
  public-page-close queue-message reconnect-session refresh-proxy-profiles remote-control-stop
  secret-prompt-begin secret-prompt-preflight send-message-local set-session-live-subscriptions
  set-session-read start-plugin-page-bridge stop-plugin-page-bridge wobba-open`;

/** Operations of plugins that only read, by the plugin's id. */
const PLUGIN_READS = new Map([
  ['agent-secrets', namesIn('list status')],
  [
    'norvo.memory',
    namesIn('activity capabilities dream_mark_seen dream_proposals dream_status list read search topics'),
  ],
  ['email', namesIn('read-message')],
]);

export const REPEATABLE = namesIn(READS + HARMLESS_CHANGES);

export function isRepeatable(method: string, { pluginId, method: called }: RpcParams): boolean {
  const operation = operationName(method);
  if (operation !== 'plugin-rpc') return REPEATABLE.has(operation);
  return called === 'platform.plugin.getState' || !!PLUGIN_READS.get(String(pluginId))?.has(String(called));
}

function namesIn(text: string): ReadonlySet<string> {
  return new Set(text.trim().split(/\s+/));
}
