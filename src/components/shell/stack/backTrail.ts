/**
 * Makes the browser's Back lead to where the user was last. Conversations and the app's main pages replace each other in
 * the router's stack, and open threads and tabs aren't part of it. Without help, none of them would get an entry in the
 * browser's history.
 *
 * The router adds an entry whenever the `history` in a navigator's state has grown. The navigator at the root always
 * shows the same single screen, so its `history` is free to count the user's moves.
 */
import type { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { useOpenIdea } from '@/components/wobba/ideas/openIdea';
import { markOpenThreadHandoff } from '@/components/wobba/openThreadHandoff';
import { useWobbaTabStore, type WobbaTab } from '@/components/wobba/wobbaTabStore';
import { platformName } from '@/platform/runningApp';
import type { OpenThreadRef } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { asJsonObject, textOf } from '@/utils/json';

type Container = ReturnType<typeof useNavigationContainerRef>;
type RootState = ReturnType<Container['getRootState']>;
type Place = {
  machineId: string | null;
  openThread: OpenThreadRef | null;
  tab: WobbaTab;
  ideaId: string | null;
};

/** Null in the phone apps, where the system's back button follows the stack. */
let container: Container | null = null;
/** What was open when the user left, by the number of moves before. The router itself restores the routes. */
const places = new Map<number, Place>();
/** By how much the next navigation changes the number of moves. */
let step: -1 | 0 | 1 = 0;
let isInMove = false;
let isCounting = false;

/** Call this in the home, which lies beneath every screen: the stores that this needs are loaded with it. */
export function useBackTrail(navigation: Container): void {
  useEffect(() => {
    if (platformName() !== 'web') return;
    container = navigation;
    const stop = navigation.addListener('__unsafe_action__', ({ data: { action } }) => {
      if (isCounting) return;
      if (action.type === 'RESET') restorePlace(navigation, action.payload as RootState);
      else if (step && isShownAlready(navigation, action)) step = 0;
      else if (step) count(navigation);
    });
    return () => {
      stop();
      container = null;
    };
  }, [navigation]);
}

/**
 * Runs a move of the user's, from which the browser's Back returns. Moves of the app itself, such as redirects, need
 * none.
 * @param go returns 'none' unless the router navigates, which it may do a little later
 */
export function moveUser<Outcome extends string>(go: () => Outcome): Outcome {
  if (isInMove || !container?.isReady()) return go();
  places.set(movesOf(container.getRootState()), currentPlace());
  isInMove = true;
  step = 1;
  try {
    const outcome = go();
    if (outcome !== 'none') return outcome;
    if (hasPlaceChanged(container)) count(container);
    step = 0;
    return outcome;
  } finally {
    isInMove = false;
  }
}

/** Runs a navigation back to where the user was before the last move, and removes its entry. */
export function takeBackMove(go: () => void): void {
  if (movesOf(container?.getRootState()) > 1) step = -1;
  go();
}

/** Goes back by this many entries of the browser's history first, since the router would only remove the last one. */
export function leaveEntries(entries: number, go: () => void): void {
  if (container && entries > 0) {
    addEventListener('popstate', go, { once: true });
    history.go(-entries);
  } else go();
}

function movesOf(state: RootState | undefined): number {
  return state?.history?.length ?? 1;
}

function currentPlace(): Place {
  const { machineId, openThread } = useWobbaStore.getState();
  return { machineId, openThread, tab: useWobbaTabStore.getState().tab, ideaId: useOpenIdea.getState().id };
}

function hasPlaceChanged(navigation: Container): boolean {
  const before = places.get(movesOf(navigation.getRootState()));
  const { openThread, tab, ideaId } = currentPlace();
  return (
    openThread?.threadId !== before?.openThread?.threadId || tab !== before?.tab || ideaId !== before?.ideaId
  );
}

/** Whether the user has chosen the conversation that a phone's home shows anyway. */
function isShownAlready(
  navigation: Container,
  { type, payload }: { type: string; payload?: object },
): boolean {
  if (type !== 'SET_PARAMS' || !payload || !('params' in payload)) return false;
  const { params }: { params?: object } = navigation.getCurrentRoute() ?? {};
  return sessionOf(payload.params) === sessionOf(params) && !hasPlaceChanged(navigation);
}

function sessionOf(params: unknown): string {
  return textOf(asJsonObject(params).session);
}

/** This must happen together with the navigation, so that the router writes a single entry. */
function count(navigation: Container): void {
  const root = navigation.getRootState();
  isCounting = true;
  navigation.resetRoot({ ...root, history: Array(movesOf(root) + step).fill(null) });
  isCounting = false;
  step = 0;
}

/** When the user goes back or forward, the router resets its state to the one that it had there. */
function restorePlace(navigation: Container, next: RootState): void {
  step = 0;
  const [from, to] = [movesOf(navigation.getRootState()), movesOf(next)];
  // After a reload, the router only knows the addresses of the earlier entries.
  if (from === to || next.stale !== false) return;
  places.set(from, currentPlace());
  const place = places.get(to);
  if (place?.machineId !== useWobbaStore.getState().machineId) return;
  markOpenThreadHandoff(place.openThread);
  useWobbaStore.getState().setOpenThread(place.openThread);
  useWobbaTabStore.getState().setTab(place.tab);
  useOpenIdea.setState({ id: place.ideaId });
}
