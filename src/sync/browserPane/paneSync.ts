/**
 * Keeps the panes of this window in sync with their host, which alone decides about them: it reports each change, and
 * is asked where this window can't know. Until a host has reported, its panes show as closed.
 */
import { elapsedSince } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { withEntry } from '@/utils/mapEntries';
import { isTauri } from '@/utils/tauri';
import { storage } from '../store/storage';
import { dismissedPaneOwners, paneAdmission, paneOpenIntentWrites, panesBeingOpened } from './paneAdmission';
import { logPane, paneHost } from './paneHost';
import {
  beginPaneRead,
  capturePaneRecoveryScope,
  releaseCefPaneRecoveryOwner,
  usePaneAuthorityRecovery,
} from './paneRecovery';
import {
  isPaneAuthorityReady,
  isPaneOnOtherMachine,
  markPaneAuthorityReady,
  paneOwnerScope,
  paneReadyScopes,
} from './paneScopes';
import { type PaneSessionSnapshot, type PaneWorld, readPaneSnapshot } from './paneSnapshot';
import { persistOmniboxTabs, persistPaneState } from './paneStorage';
import {
  changePane,
  defaultSessionPaneState,
  getCefBrowserPaneState,
  type SessionPaneState,
  useCefBrowserPaneStore,
} from './paneStore';
import {
  DOCKED,
  nextTabOrder,
  normalizePanePresentation,
  type PanePresentation,
  type PaneTabFailure,
  type PaneTabRow,
  paneRealFailures,
  pendingTabs,
  projectPaneTab,
  type SuspendedPaneTab,
} from './paneTabs';
import {
  isPresentationRevision,
  type PresentationObservation,
  UNKNOWN_PRESENTATION,
} from './presentationAdmission';

/** How long a tab that the app has requested may take to be confirmed. */
const CEF_PANE_PENDING_TAB_TIMEOUT_MS = 10_000;

/** The conversations that are read after the current task, or are being read for that reason. */
const scheduledReads = new Set<string>();
let newestRead: Promise<boolean> | null = null;

type AuthorityReadOptions = {
  /** The pane closes only if its host doesn't answer. */
  staysOpen?: boolean;
};

/** The state of a pane after a report of its host. It is unknown until the host has been asked itself. */
function admittedPresentation(
  sessionId: string,
  revision: number | undefined,
  paneOpen?: boolean,
  presentation?: PanePresentation,
): PresentationObservation {
  if (!isPaneAuthorityReady(sessionId)) {
    if (revision === undefined) return UNKNOWN_PRESENTATION;
    if (paneOpenIntentWrites.has(sessionId)) {
      paneAdmission.admit(sessionId, revision, paneOpen, presentation);
    } else {
      schedulePaneAuthorityRead(sessionId);
    }
    return UNKNOWN_PRESENTATION;
  }
  const observation = paneAdmission.admit(sessionId, revision, paneOpen, presentation);
  if (observation.dismissed) dismissedPaneOwners.add(sessionId);
  else dismissedPaneOwners.delete(sessionId);
  return observation;
}

/** Applies the host's report on one pane. A report that names no conversation is ignored. */
export function handleCefBrowserPaneTabsSync(value: unknown): void {
  const snapshot = readPaneSnapshot(value);
  if (snapshot) applyPaneSnapshot(snapshot);
}

/** All panes of this computer. Those of other machines stay as they are. */
function handleCefBrowserPaneWorldSync({ activeSessionId, sessions }: PaneWorld): void {
  const { bySessionId: before, width } = getCefBrowserPaneState();
  const now = Date.now();
  const bySessionId = new Map(before);
  for (const snapshot of sessions) {
    const pane = before.get(snapshot.sessionId) ?? defaultSessionPaneState(width);
    bySessionId.set(snapshot.sessionId, projectPane(pane, snapshot, now));
  }
  useCefBrowserPaneStore.setState({ bySessionId });
  getCefBrowserPaneState().applyActiveSessionProjection(activeSessionId);
}

/** Reads all panes once. False when the answer no longer counts; rejects when the host fails. */
export async function hydrateCanonicalCefPaneWorld(): Promise<boolean> {
  const isCurrent = capturePaneRecoveryScope();
  const before = getCefBrowserPaneState().activeSessionId;
  const world = await paneHost.worldState();
  if (!isCurrent()) return false;
  // The user may have opened another conversation while the host answered.
  const { activeSessionId } = getCefBrowserPaneState();
  if (activeSessionId !== before) world.activeSessionId = activeSessionId;
  const { sessions } = storage.getState();
  for (const snapshot of world.sessions) if (sessions.has(snapshot.sessionId)) commitCanonical(snapshot);
  handleCefBrowserPaneWorldSync(world);
  return true;
}

/**
 * Asks the desktop host about one conversation's pane. True when its answer was applied: a newer request, also about
 * another pane, replaces the one under way.
 */
export async function reconcileCefPaneAuthority(
  sessionId: string | null | undefined,
  { staysOpen = false }: AuthorityReadOptions = {},
): Promise<boolean> {
  if (!sessionId || !isTauri()) return false;
  const read = readPaneAuthority(sessionId, staysOpen);
  newestRead = read;
  try {
    return await read;
  } finally {
    if (newestRead === read) newestRead = null;
  }
}

async function readPaneAuthority(sessionId: string, staysOpen: boolean): Promise<boolean> {
  const observed = paneAdmission.read(sessionId);
  const closeUnknown = () => {
    if (!panesBeingOpened.has(sessionId)) closeUnknownPaneProjection(sessionId);
  };
  if (!observed && !staysOpen) closeUnknown();
  const isCurrent = beginPaneRead(sessionId);
  try {
    const { sessions } = await paneHost.worldState();
    if (!isCurrent()) return false;
    const snapshot = sessions.find((pane) => pane.sessionId === sessionId);
    if (!snapshot || !isPresentationRevision(snapshot.presentationRevision)) {
      throw new Error('canonical owner snapshot unavailable');
    }
    // The host's own answer replaces what was only reported until now, even with a lower revision.
    if (!isPaneAuthorityReady(sessionId) && paneAdmission.read(sessionId) === observed) {
      paneAdmission.invalidate(sessionId);
    }
    commitCanonical(snapshot);
    applyPaneSnapshot(snapshot);
    usePaneAuthorityRecovery.setState({ status: 'reconciled', message: 'authority-reconciled' });
    return true;
  } catch (error) {
    if (isCurrent()) {
      usePaneAuthorityRecovery.setState({ status: 'unavailable', message: errorText(error) });
      if (staysOpen) closeUnknown();
    }
    return false;
  }
}

/** Reads the pane after the current task; several reasons make one read. */
function schedulePaneAuthorityRead(sessionId: string): void {
  if (paneOpenIntentWrites.has(sessionId) || scheduledReads.has(sessionId)) return;
  if (isPaneOnOtherMachine(sessionId)) return;
  scheduledReads.add(sessionId);
  queueMicrotask(async () => {
    // A second read would replace the one under way, which may be that of the pane on screen.
    while (newestRead) await newestRead;
    await reconcileCefPaneAuthority(sessionId);
    scheduledReads.delete(sessionId);
  });
}

/**
 * All that is known of the panes may be wrong now. They close until their host has reported again, except for the
 * `kept` one.
 */
export function forgetPaneAuthority(kept?: string | null): void {
  const sessionIds = [...getCefBrowserPaneState().bySessionId.keys()];
  for (const sessionId of sessionIds) {
    releaseCefPaneRecoveryOwner(sessionId);
    paneReadyScopes.delete(paneOwnerScope(sessionId));
    paneAdmission.invalidate(sessionId);
  }
  closeUnknownPaneProjections(sessionIds.filter((id) => id !== kept && !panesBeingOpened.has(id)));
}

/** The pane on screen is read at once, the others when they are shown. */
export function restartPaneAuthority(options: AuthorityReadOptions = {}): void {
  const { activeSessionId } = getCefBrowserPaneState();
  forgetPaneAuthority(options.staysOpen ? activeSessionId : null);
  void reconcileCefPaneAuthority(activeSessionId, options);
}

export function closeUnknownPaneProjection(sessionId: string): void {
  closeUnknownPaneProjections([sessionId]);
}

/** It is no longer known whether these panes are open. Their stored records stay. */
function closeUnknownPaneProjections(sessionIds: Iterable<string>): void {
  const state = getCefBrowserPaneState();
  const closed = new Map<string, SessionPaneState>();
  let hidesActive = false;
  for (const sessionId of sessionIds) {
    const pane = state.bySessionId.get(sessionId);
    if (pane && (pane.open || pane.presentation?.mode !== 'docked')) {
      closed.set(sessionId, { ...pane, open: false, presentation: DOCKED });
    }
    hidesActive ||= state.open && sessionId === state.activeSessionId;
  }
  if (closed.size === 0 && !hidesActive) return;
  useCefBrowserPaneStore.setState({
    open: state.open && !hidesActive,
    bySessionId: new Map([...state.bySessionId, ...closed]),
  });
}

/** Applies the pane of another machine's conversation, as that machine reports it through the server. */
export function ingestRelayedPaneReadModel(
  model: unknown,
  machineId: string,
  guard: { current(): boolean },
): void {
  const snapshot = readPaneSnapshot(model);
  const { sessions, localMachineId } = storage.getState();
  if (!snapshot || !guard.current() || machineId === localMachineId) return;
  const { sessionId, presentationRevision, paneOpen, presentation } = snapshot;
  if (sessions.get(sessionId)?.metadata?.machineId !== machineId) return;

  const observation = paneAdmission.admit(sessionId, presentationRevision, paneOpen, presentation);
  applyPaneSnapshot(snapshot);
  // Only the pane's own entry changes: this window can't show the browser of another machine.
  useCefBrowserPaneStore.setState(({ bySessionId }) => {
    const pane = bySessionId.get(sessionId);
    if (!pane) return {};
    const shown = {
      ...pane,
      open: observation.open,
      presentation: observation.presentation ?? pane.presentation,
    };
    return { bySessionId: withEntry(bySessionId, sessionId, shown) };
  });
}

/** Applies the host's own answer about its pane: from now on its reports count. */
function commitCanonical({
  sessionId,
  presentationRevision: revision,
  paneOpen,
  presentation,
}: PaneSessionSnapshot): void {
  if (!isPresentationRevision(revision)) return;
  markPaneAuthorityReady(sessionId);
  const dismissed = paneOpen === false;
  paneAdmission.commit(sessionId, { revision, open: paneOpen ?? false, presentation, dismissed });
}

export function applyPaneSnapshot(snapshot: PaneSessionSnapshot): void {
  const { sessionId, tabs } = snapshot;
  logPane(`tabs-sync replace session=${sessionId} tabs=${tabs.length}`);
  changePane(sessionId, (pane) => projectPane(pane, snapshot, Date.now()));
  const state = getCefBrowserPaneState();
  persistPaneState(state);
  persistOmniboxTabs(state.bySessionId.get(sessionId)?.tabs ?? []);
}

function projectPane(pane: SessionPaneState, snapshot: PaneSessionSnapshot, now: number): SessionPaneState {
  const { sessionId, presentationRevision, paneOpen } = snapshot;
  const admitted = admittedPresentation(sessionId, presentationRevision, paneOpen, snapshot.presentation);
  const open = admitted.open || panesBeingOpened.has(sessionId);
  const tabs = snapshot.tabs.map(projectPaneTab).sort((a, b) => a.order - b.order);
  return reducePaneTabsSnapshot(
    pane,
    { ...snapshot, tabs, paneOpen: open, presentation: admitted.presentation },
    now,
  );
}

/** A pane as its host reports it. */
type PaneTabsSnapshot = {
  /** In the order of the tab bar. */
  tabs?: readonly PaneTabRow[];
  activeTabId?: string | null;
  closedTabIds?: readonly string[];
  failed?: readonly PaneTabFailure[];
  /** Without a list, the known ones stay. */
  suspended?: readonly SuspendedPaneTab[];
  paneOpen?: boolean;
  presentation?: PanePresentation;
};

export function reducePaneTabsSnapshot(
  pane: SessionPaneState,
  snapshot: PaneTabsSnapshot,
  now: number,
): SessionPaneState {
  const confirmed = snapshot.tabs ?? [];
  const firstPendingOrder = nextTabOrder(confirmed);
  const pending = pendingTabs(pane.tabs)
    .filter(
      (row) =>
        elapsedSince(row.pendingSince ?? now, now) < CEF_PANE_PENDING_TAB_TIMEOUT_MS &&
        !confirmed.some((other) => panePendingRowMatchesConfirmed(row, other)),
    )
    .map((row, index) => ({ ...row, order: firstPendingOrder + index }));

  return {
    ...pane,
    tabs: [...confirmed, ...pending],
    activeTabId: pickPaneActiveTabId(snapshot.activeTabId, pane.activeTabId, confirmed, pending),
    closedTabIds: snapshot.closedTabIds ?? [],
    failed: paneRealFailures(snapshot.failed),
    suspended: snapshot.suspended ?? pane.suspended,
    open: snapshot.paneOpen ?? pane.open,
    presentation: normalizePanePresentation(snapshot.presentation) ?? pane.presentation,
  };
}

function panePendingRowMatchesConfirmed(pending: PaneTabRow, confirmed: PaneTabRow): boolean {
  return (['tabId', 'targetId', 'requestId'] as const).some(
    (id) => !!pending[id] && pending[id] === confirmed[id],
  );
}

function pickPaneActiveTabId(
  reported: string | null | undefined,
  previous: string | undefined,
  confirmed: readonly PaneTabRow[],
  pending: readonly PaneTabRow[],
): string | undefined {
  const active =
    confirmed.find(({ tabId }) => tabId === reported) ??
    pending.find(({ tabId }) => tabId === previous) ??
    confirmed[0] ??
    pending[0];
  return active?.tabId;
}
