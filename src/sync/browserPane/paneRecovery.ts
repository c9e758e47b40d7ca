/**
 * Tells whoever waits for the answer of a pane's host whether it still counts. It doesn't after a change of the
 * account, of a conversation's machine or of the host's connection, nor once a newer request was sent.
 */
import { create } from 'zustand';
import { storage } from '../store/storage';
import { paneAdmission } from './paneAdmission';
import { isSamePaneAuthority, type PaneOwners, paneReadyScopes } from './paneScopes';
import { setPaneRemovalStep } from './paneStore';

type PaneAuthorityRecovery = {
  /** The conversation of the last request. */
  owner: string | null;
  status: 'idle' | 'reading' | 'reconciled' | 'unavailable';
  /** A code, or the text of a failure. */
  message: string | null;
};

const AT_REST: PaneAuthorityRecovery = { owner: null, status: 'idle', message: null };

export const usePaneAuthorityRecovery = create<PaneAuthorityRecovery>()(() => AT_REST);

/** How often the work on a conversation's pane was cancelled. */
const releases = new Map<string, number>();
let generation = 0;
let sequence = 0;
let watch: { owners: PaneOwners; stop: () => void } | null = null;

setPaneRemovalStep(releaseCefPaneRecoveryOwner);

/** Gives the guard for work on one conversation's pane, or on all of them. */
export function capturePaneRecoveryScope(sessionId = ''): () => boolean {
  watchPaneAuthority();
  const captured = { generation, releases: releases.get(sessionId) };
  return () => captured.generation === generation && captured.releases === releases.get(sessionId);
}

/** Makes every guard that was captured until now fail. */
export function raisePaneAuthorityGeneration(): void {
  generation += 1;
}

/** It moves whenever a read of any pane starts or is cancelled. */
export function paneRecoverySequence(): number {
  return sequence;
}

/** The returned check is false as soon as another read has started, of whichever pane. */
export function beginPaneRead(sessionId: string): () => boolean {
  const isInScope = capturePaneRecoveryScope(sessionId);
  const started = ++sequence;
  usePaneAuthorityRecovery.setState({ owner: sessionId, status: 'reading', message: null });
  return () => started === sequence && isInScope();
}

/** Drops the read of this conversation's pane, if it is the one under way. */
function cancelPaneRecovery(sessionId: string): void {
  const { owner, status } = usePaneAuthorityRecovery.getState();
  if (owner !== sessionId || status !== 'reading') return;
  sequence += 1;
  usePaneAuthorityRecovery.setState({ status: 'idle', message: 'scope-changed' });
}

export function releaseCefPaneRecoveryOwner(sessionId: string): void {
  releases.set(sessionId, (releases.get(sessionId) ?? 0) + 1);
  cancelPaneRecovery(sessionId);
}

export function disposeCefPaneRecovery(): void {
  watch?.stop();
  watch = null;
  forgetEverything();
  sequence += 1;
  usePaneAuthorityRecovery.setState(AT_REST);
}

/** Runs from the first guard on. */
function watchPaneAuthority(): void {
  watch ??= { owners: storage.getState(), stop: storage.subscribe(followAuthority) };
}

function followAuthority(now: PaneOwners): void {
  if (!watch) return;
  const isSame = isSamePaneAuthority(watch.owners, now);
  watch.owners = now;
  if (isSame) return;
  forgetEverything();
  const { owner } = usePaneAuthorityRecovery.getState();
  if (owner) cancelPaneRecovery(owner);
}

function forgetEverything(): void {
  raisePaneAuthorityGeneration();
  paneReadyScopes.clear();
  paneAdmission.clear();
}
