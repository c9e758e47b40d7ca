/** The connectors that can be mounted in a conversation, and the text that the user confirms. */
import { sourcePlatformName } from '@/sync/inbox/connectorNames';
import type {
  ConnectorTemplate,
  InboxSourceSession,
  InboxSourceStatus,
  InboxSubscription,
} from '@/sync/ops/inboxSources';
import { t } from '@/text';

export type SourceCandidate = {
  source: string;
  displayName: string;
  platformLabel: string;
  state: string;
  /** The conversation that would lose the connector. */
  boundSessionId?: string;
  boundSessionName?: string;
};

export type InboxSources = {
  statuses: readonly InboxSourceStatus[];
  sessions: readonly InboxSourceSession[];
  subscriptions: readonly InboxSubscription[];
  templates: readonly ConnectorTemplate[];
};

export function sourceMountCandidates(
  inbox: InboxSources,
  here: {
    sessionId: string;
    /** The connectors in the conversation's record, which may be older than the machine's answer. */
    mountedSources: readonly string[];
    language: string;
    nameOfSession(sessionId: string): string | undefined;
  },
): SourceCandidate[] {
  return inbox.statuses
    .flatMap(({ source, state }) => {
      const mount = inbox.sessions.find((session) => session.source === source);
      if (here.mountedSources.includes(source) || mount?.sessionId === here.sessionId) return [];
      const subscription = inbox.subscriptions.find(({ id }) => id === source);
      const candidate: SourceCandidate = {
        source,
        displayName: subscription?.displayName?.trim() || mount?.displayName?.trim() || source,
        platformLabel: sourcePlatformName(source, inbox, here.language),
        state,
        boundSessionId: mount?.sessionId,
        boundSessionName: mount && here.nameOfSession(mount.sessionId),
      };
      return [{ candidate, createdAt: subscription?.createdAt ?? 0 }];
    })
    .sort(
      (a, b) =>
        Number(!!a.candidate.boundSessionId) - Number(!!b.candidate.boundSessionId) ||
        b.createdAt - a.createdAt ||
        a.candidate.displayName.localeCompare(b.candidate.displayName),
    )
    .map(({ candidate }) => candidate);
}

export function mountConfirmationText(candidate: SourceCandidate, hasWidePermissions: boolean): string {
  const { displayName, boundSessionId, boundSessionName } = candidate;
  return [
    t('inbox.mountConfirmBody'),
    hasWidePermissions && t('inbox.mountConfirmPermissionWarn'),
    boundSessionId &&
      t('inbox.mountConfirmMoveWarn', { name: displayName, session: boundSessionName ?? displayName }),
  ]
    .filter(Boolean)
    .join('\n\n');
}
