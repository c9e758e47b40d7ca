/**
 * Opens tapped notifications one at a time, in their order. A tap may have started the app, so each waits for
 * the data that its decision needs. If that doesn't arrive in time, it opens a plain conversation.
 */
import { pushCardId } from '@/attention/cardPush';
import { secretAttentionStore } from '@/attention/secretAttentionStore';
import { landingTargetHasDrawer, requestTaskLanding } from '@/attention/taskLanding';
import { type OpenRequest, setOpenRequestHandler } from '@/components/navigation/openRequest';
import type { StackRouter } from '@/components/navigation/runConversationNav';
import { selectMachineOfConversation } from '@/components/navigation/selectMachineOfConversation';
import { useWobbaTabStore } from '@/components/navigation/wobbaTabStore';
import { machineIdForSession } from '@/sync/ops/envelope';
import { wobbaHomeModeFromState } from '@/sync/personas/homeMode';
import {
  interactHref,
  type PushOpenDecision,
  type PushOpenInput,
  type PushOpenPayload,
  type PushWaitReason,
  parsePushOpenPayload,
  planOpenRequest,
  pushOpenDecision,
  pushSessionHref,
} from '@/sync/personas/pushOpen';
import { refreshWobbas, refreshWobbaThreads } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore, wobbaMachineIdFromState } from '@/sync/personas/wobbaStore';
import { daemonCapabilityStatus } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { WORK_ITEMS_CAPABILITY } from '@/sync/tasks/workItemRecords';
import { notePushTapped } from '@/sync/transcript/jumps/tailRestore';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { trimmedField } from '@/utils/trimmedField';
import { fillCardSlot, type PushTap } from './cardSlot';
import { resolvePushTargetSessionId, runPushOpen } from './runPushOpen';

/**
 * Counts from the moment a tap's turn comes, not from the tap itself, so time spent in the queue
 * doesn't shorten it.
 */
const PUSH_LOOKUP_WAIT_MS = 15_000;
/**
 * The router reports its new location a moment after a navigation, and reports nothing if only a tab or a
 * thread has changed.
 */
const ARRIVAL_WAIT_MS = 500;

/**
 * The part of the input that the router knows. `open` notices a new place by comparing objects, so
 * a changed place must come as a new object.
 */
export type RouterPlace = Pick<PushOpenInput, 'pathname' | 'selectedSession' | 'wide'>;

type Decided = { decision: PushOpenDecision; input: PushOpenInput };

export class PushOpener {
  /**
   * Null before the router is ready and after stopping. No tap is decided meanwhile.
   */
  private place: RouterPlace | null = null;
  /**
   * The end of the chain of taps. If it rejected, the callbacks of the taps behind would be
   * skipped.
   */
  private lastTap: Promise<void> = Promise.resolve();
  /**
   * The checks of the `until` calls that have no result yet.
   */
  private readonly waiting = new Set<() => void>();

  constructor(private readonly stack: StackRouter) {}

  /** Returns the function that stops it. Taps that are still waiting then never open. */
  start(): () => void {
    const stops = [
      storage.subscribe(this.lookAgain),
      useWobbaStore.subscribe(this.lookAgain),
      setOpenRequestHandler((request) => this.openRequest(request)),
    ];
    return () => {
      // Without a place `decide` finds nothing, even when its time is up, so the waiting tap keeps
      // the ones behind it from opening too.
      this.place = null;
      for (const stop of stops) stop();
    };
  }

  /** Null while the router can't navigate yet. */
  setPlace(place: RouterPlace | null): void {
    this.place = place;
    this.lookAgain();
  }

  /** Handles the data of a tapped notification. */
  readonly tap = (data: unknown): void => {
    const payload = parsePushOpenPayload(data);
    // Data without a conversation may still name a card. Its lookup starts now, and the promise
    // takes the card's place in the queue.
    if (!payload) {
      if (!trimmedField(data, 'cardId')) return;
      // This wait has no limit of its own. `fillCardSlot` races it against 10 seconds, so the
      // queue goes on even if the data never gets ready.
      const machinesKnown = this.until(() => storage.getState().isDataReady);
      this.enqueue(fillCardSlot(data, machinesKnown));
      return;
    }
    // What follows happens at the time of the tap. Only the navigation waits for its turn.
    const { sessionId, machineId, type } = payload;
    const cardId = pushCardId(data);
    const promptId = trimmedField(data, 'secretPromptId');
    frontendLog(`[pushOpen] tap session=${sessionId} type=${type ?? '-'}`);
    notePushTapped(sessionId);
    if (promptId) secretAttentionStore.getState().requestFocus({ machineId, requestId: cardId, promptId });
    selectMachineOfConversation(machineId);
    this.enqueue({ payload, cardId });
  };

  /**
   * A request with a conversation queues like a tap. One that has just a page of its own is pushed
   * at once, past the queue.
   */
  private openRequest(request: OpenRequest): void {
    const plan = planOpenRequest(request);
    if (plan.land) {
      notePushTapped(plan.land.sessionId);
      this.enqueue({ payload: plan.land, cardId: request.requestId });
    } else if (plan.interactHref) {
      this.stack.push(plan.interactHref);
    }
  }

  /**
   * Lookups of several cards may run side by side, but their results open in the order of the
   * taps. A null result gives up its turn.
   */
  private enqueue(coming: PushTap | Promise<PushTap | null>): void {
    this.lastTap = this.lastTap.then(async () => {
      const tap = await coming;
      if (tap) await this.open(tap);
    });
  }

  private async open(tap: PushTap): Promise<void> {
    const { sessionId } = tap.payload;
    const { decision, input } = await this.decide(tap.payload);
    const { pathname, tab, selectedSession, wide } = input;
    // Must be read before navigating. If the router reported its new place during the navigation,
    // that place would pass for the old one, and the wait below would last its full 500 ms.
    const placeBefore = this.place;
    frontendLog(
      `[pushOpen] decision args sid=${sessionId} pathname=${pathname} tab=${tab} selectedSession=${JSON.stringify(selectedSession)} wide=${wide} -> ${decision.kind}`,
    );
    attempt('navigate', () => runPushOpen(decision, this.stack, wide, pathname, sessionId));
    this.landCard(tap, decision);
    // The next tap must be judged by the new location. By the old one, a conversation that was just left
    // would count as visible.
    if (decision.kind !== 'noop') {
      await this.until((timedOut) => timedOut || this.place !== placeBefore, ARRIVAL_WAIT_MS);
    }
  }

  /**
   * Tries again on every change until the decision is no longer to wait. Missing data is requested
   * on the way, and a failed request or the time limit turns the wait into a plain conversation.
   */
  private decide(tapped: PushOpenPayload): Promise<Decided> {
    // Belongs to one tap. An entry of any state prevents a second request for the same data, so a
    // failed one isn't repeated, while the next tap starts afresh.
    const lookups = new Map<PushWaitReason, 'running' | 'done' | 'failed'>();
    const lookUp = async (reason: 'wobbas' | 'threads', machineId: string) => {
      lookups.set(reason, 'running');
      lookups.set(reason, (await fetchMissing(reason, machineId)) ? 'done' : 'failed');
      // A failed request may leave the stores unchanged, and then nothing else would cause another
      // look before the time is up.
      this.lookAgain();
    };

    return this.until((timedOut): Decided | false => {
      // Comes before the time limit, because nothing can open without a place. If the router gets
      // ready after 20 seconds, the next look has a place and `timedOut` is still true, so a
      // decision that would wait opens the conversation at once.
      if (!this.place) return false;
      // Looked up on each try, since the session may reach the store while the tap is waiting.
      const machineId = tapped.machineId ?? machineIdForSession(tapped.sessionId);
      const payload = { ...tapped, machineId };
      const input = {
        ...this.place,
        ...readStores(),
        payload,
        wobbasLoaded: lookups.get('wobbas') === 'done',
        threadsLoaded: lookups.get('threads') === 'done',
      };
      const decision = pushOpenDecision(input);
      if (decision.kind !== 'wait') return { decision, input };

      const { reason } = decision;
      const failed = lookups.get(reason) === 'failed';
      // The regular decision was tried first, so data that is there when the time runs out still
      // counts.
      if (failed || timedOut) {
        frontendLog(
          `[pushOpen] lookup ${failed ? 'failed' : 'timed out'} (${reason}); opening as a session`,
          'warn',
        );
        return { decision: { kind: 'session', href: pushSessionHref(payload) }, input };
      }
      // There is no request for the home mode here: its answer has to arrive through a store. The
      // other lookups run beside this check and call `lookAgain` when they end.
      if (reason !== 'home-mode' && !lookups.has(reason)) void lookUp(reason, input.wobbaMachineId);
      return false;
    }, PUSH_LOOKUP_WAIT_MS);
  }

  /**
   * Does nothing unless the tap names both a card and a machine. It passes the tapped conversation
   * and the one on screen, which can differ: a tap on an alias may show the persona's current
   * thread.
   */
  private landCard({ payload: { sessionId, machineId }, cardId }: PushTap, decision: PushOpenDecision): void {
    const href = interactHref(machineId, cardId);
    if (!href || !machineId || !cardId) return;
    const workItems = daemonCapabilityStatus(storage.getState(), machineId, WORK_ITEMS_CAPABILITY);
    requestTaskLanding(
      { sessionIds: [sessionId, resolvePushTargetSessionId(decision, sessionId)], machineId, cardId },
      () => attempt('open card', () => this.stack.push(href)),
      { targetHasDrawer: landingTargetHasDrawer(decision, workItems === 'supported') },
    );
  }

  /** Calls `find` now, after every change and when the time is up, until it returns a result. */
  private until<Found>(find: (timedOut: boolean) => Found | false, limitMs?: number): Promise<Found> {
    return new Promise((resolve) => {
      let timedOut = false;
      const look = () => {
        const found = find(timedOut);
        // Only `false` means "not yet". Any other value ends the wait.
        if (found === false) return;
        this.waiting.delete(look);
        clearTimeout(timer);
        resolve(found);
      };
      const timeUp = () => {
        timedOut = true;
        look();
      };
      // Must stand before the first `look()`: that call may succeed at once and then reads
      // `timer`, which would throw if it weren't initialised yet.
      const timer = limitMs === undefined ? undefined : setTimeout(timeUp, limitMs);
      this.waiting.add(look);
      look();
    });
  }

  private readonly lookAgain = (): void => {
    // A check that succeeds removes itself during this loop, which a `Set` allows without skipping
    // others.
    for (const look of this.waiting) look();
  };
}

/**
 * Read anew for each try, so a decision uses the state of that moment and not that of the tap.
 */
function readStores() {
  const state = storage.getState();
  const { wobbas, threadsByWobba, openThread } = useWobbaStore.getState();
  return {
    homeMode: wobbaHomeModeFromState(state),
    wobbaMachineId: wobbaMachineIdFromState(state),
    sessionsById: state.sessions,
    wobbas,
    threadsByWobba,
    openThread,
    tab: useWobbaTabStore.getState().tab,
  };
}

/** Returns false if the request failed. */
async function fetchMissing(what: 'wobbas' | 'threads', machineId: string): Promise<boolean> {
  try {
    // The threads are requested for the personas now in the store, so the list must have been
    // loaded before. One failed request makes the whole lookup fail, and an empty list succeeds at
    // once.
    if (what === 'wobbas') await refreshWobbas(machineId);
    else
      await Promise.all(useWobbaStore.getState().wobbas.map(({ id }) => refreshWobbaThreads(machineId, id)));
    return true;
  } catch (error) {
    const operation = what === 'wobbas' ? 'wobba-list' : 'wobba-threads';
    frontendLog(`[pushOpen] ${operation} failed: ${errorText(error)}`, 'warn');
    return false;
  }
}

/** An error of the router must not block the next taps. */
function attempt(step: string, run: () => void): void {
  try {
    run();
  } catch (error) {
    frontendLog(`[pushOpen] ${step} failed: ${errorText(error)}`, 'warn');
  }
}
