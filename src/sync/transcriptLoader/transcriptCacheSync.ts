/**
 * Shows a transcript's last known messages until its machine answers, and stores them on the device for the next time.
 */
import { captureAccount } from '@/sync/server/captureAccount';
import { errorText } from '@/utils/errorText';
import { inLedgerOrder } from '@/utils/ledgerOrder';
import { RecentMap } from '@/utils/RecentMap';
import { frontendLog } from '@/utils/tauri';
import { idleTask, whenIdle } from '@/utils/whenIdle';
import { loadMobileProjection, saveMobileProjection } from '../cache/displayProjections';
import { saveCache, touchCache } from '../cache/messageCache';
import { firstPaintFromCache, type MessageCacheEntry } from '../cache/messageCacheEntry';
import type { SyncMembers } from '../engine/syncMembers';
import { machineIdForSession } from '../ops/envelope';
import { storage } from '../store/storage';
import type { PersistedRow } from '../transcript/records/persistedRows';
import { persistedSessionArtifact } from '../transcript/records/recordReaders';
import { normalizePersistedSessionMessages } from '../transcript/records/replayPersistedRows';
import { TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE } from '../transcript/transcriptLimits';
import { readPlanSnapshot, readTranscriptRows } from './transcriptAnswers';

/** The rows of a busy turn are written together. */
const APPENDED_WRITE_DELAY_MS = 2000;
const KEPT_PAGES = 8;

/** `ownsCommit` returns whether the rows may still be written. */
type CachedPage = { offset: number; hasOlderMessages: boolean; ownsCommit: () => boolean };

type NewestPage = { rows: readonly PersistedRow[]; appended: PersistedRow[]; window: CachedPage };

export class TranscriptCacheSync {
  private readonly newestPages = new RecentMap<string, NewestPage>(KEPT_PAGES);

  constructor(private readonly sync: Pick<SyncMembers, 'optimisticDelivery'>) {}

  applyCachedSessionMessages(sessionId: string, entry: MessageCacheEntry): void {
    const { messages, hasOlderMessages } = firstPaintFromCache(entry);
    const records = normalizePersistedSessionMessages(
      sessionId,
      readTranscriptRows(messages),
      // The cached rows are old: a turn that ran then may have ended.
      { inputOrder: 'oldest-first', fromHistory: true },
    );
    this.sync.optimisticDelivery.onUpsert(sessionId, records);

    const store = storage.getState();
    const projection = loadMobileProjection(machineIdForSession(sessionId) ?? '', sessionId);
    const hasPlan = store.sessionMessages.get(sessionId)?.reducerState.latestTodos !== undefined;
    store.applySessionMessagesLocal(sessionId, records, hasOlderMessages, {
      source: 'cache',
      plan: hasPlan ? undefined : readPlanSnapshot(projection?.plan),
    });
    // A transcript that was evicted from memory has lost the bubbles of messages on their way, and its machine may be
    // away for long.
    const submissions = storage.getState().sessionSubmissions.get(sessionId);
    if (submissions) this.sync.optimisticDelivery.projectSubmissions(sessionId, submissions);
    const artifacts = (projection?.artifacts ?? []).flatMap(
      (artifact) => persistedSessionArtifact(sessionId, { artifact }) ?? [],
    );
    if (artifacts.length > 0 && !storage.getState().sessionArtifacts.get(sessionId)?.length) {
      store.applySessionArtifacts(sessionId, artifacts);
    }
  }

  persistWhenIdle(sessionId: string, rows: readonly PersistedRow[], page: CachedPage): void {
    const isSameAccount = captureAccount();
    const ownsCommit = () => isSameAccount() && page.ownsCommit();
    this.keepNewestPage(sessionId, rows, { ...page, ownsCommit });
  }

  private keepNewestPage(sessionId: string, rows: readonly PersistedRow[], window: CachedPage): void {
    this.newestPages.set(sessionId, { rows, appended: [], window });
    idleTask(() => void this.persistSessionMessagesCache(sessionId, rows, window));
  }

  /** Rows that came after the newest page: without them the device's history would end where that page did. */
  persistAppended(sessionId: string, rows: readonly PersistedRow[]): void {
    const page = this.newestPages.get(sessionId);
    if (!page) return;
    const isWaiting = page.appended.length > 0;
    page.appended.push(...rows);
    if (isWaiting) return;
    setTimeout(() => {
      // A page that was loaded meanwhile contains them.
      if (this.newestPages.get(sessionId) !== page) return;
      const byId = new Map([...page.rows, ...page.appended].map((row) => [row.id, row]));
      const newest = [...byId.values()].sort(inLedgerOrder);
      const kept = newest.slice(-TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE);
      const hasOlderMessages = page.window.hasOlderMessages || kept.length < newest.length;
      this.keepNewestPage(sessionId, kept, { ...page.window, hasOlderMessages });
    }, APPENDED_WRITE_DELAY_MS);
  }

  /** Never rejects. */
  async persistSessionMessagesCache(
    sessionId: string,
    rows: readonly PersistedRow[],
    { offset, hasOlderMessages, ownsCommit }: CachedPage,
  ): Promise<void> {
    if (!ownsCommit()) return;
    const machineId = machineIdForSession(sessionId) ?? '';
    const { sessionMessages, sessionArtifacts } = storage.getState();
    const projection = {
      plan: sessionMessages.get(sessionId)?.reducerState.latestTodos ?? null,
      artifacts: [...(sessionArtifacts.get(sessionId) ?? [])],
    };
    const maxSeq = offset + rows.length;
    try {
      await saveCache(sessionId, rows, { machineId, maxSeq, hasOlderMessages, ownsCommit });
      if (ownsCommit()) saveMobileProjection(machineId, sessionId, projection);
    } catch (error) {
      frontendLog(`💬 persistSessionMessagesCache failed for ${sessionId}: ${errorText(error)}`, 'warn');
    }
  }

  /** What was shown last leaves the cache last. */
  touchCacheWhenIdle(sessionId: string, machineId: string): void {
    const isSameAccount = captureAccount();
    const touch = () => {
      // An entry that can't be touched only counts as older than it is.
      if (isSameAccount()) touchCache(sessionId, machineId).catch(() => {});
    };
    whenIdle(touch, { key: `cache-touch:${sessionId}` });
  }
}
