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
import { onHistoryMove, takeOverEntry } from '@/components/ui/layer/historyMoves';
import { watchAppState } from '@/platform/appState';
import { platformName } from '@/platform/runningApp';
import { readTabMemory, writeTabMemory } from '@/platform/tabMemory';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { asJsonObject, parseJson, textOf } from '@/utils/json';
import { useOpenIdea } from './openIdea';
import { markOpenThreadHandoff } from './openThreadHandoff';
import { selectMachineOfConversation } from './selectMachineOfConversation';
import { useWobbaTabStore, wobbaTabsFor } from './wobbaTabStore';

type Container = ReturnType<typeof useNavigationContainerRef>;
type RootState = ReturnType<Container['getRootState']>;
/** What is open beside the route. The texts are empty where nothing is. */
type Place = Record<'machineId' | 'wobbaId' | 'threadId' | 'tab' | 'ideaId', string>;

const KEY = 'norvo-back-trail';
/** A tab's memory is small, and nobody goes back further after a reload. */
const KEPT_PLACES_MAX = 100;

/** Null in the phone apps, where the system's back button follows the stack. */
let container: Container | null = null;
/** The places in which the user has left entries of the browser's history, by their ids. The router itself restores the routes. */
let places = new Map<string, Place>();
/** By how much the next navigation changes the number of moves, or "keep" if its entry replaces the current one. */
let step: -1 | 0 | 1 | 'keep' = 0;
let placeBeforeMove: Place | null = null;
let isInMove = false;
let isCounting = false;
/** Whether the router is about to follow the user's Back or Forward. */
let isReturning = false;

/** Call this in the home, which lies beneath every screen: the stores that this needs are loaded with it. */
export function useBackTrail(navigation: Container): void {
  useEffect(() => {
    if (platformName() !== 'web') return;
    container = navigation;
    places = keptPlaces();
    // When the app itself goes back, it decides what to show there.
    const forget = () => {
      if (!isReturning) places.delete(currentEntry());
    };
    addEventListener('popstate', forget);
    const ends = [
      () => removeEventListener('popstate', forget),
      restoreEarlyMove(),
      navigation.addListener('__unsafe_action__', ({ data: { action } }) => {
        if (isCounting) return;
        if (isReturning) restorePlace();
        else if (step && isShownAlready(navigation, action)) step = 0;
        else if (step) count(navigation);
      }),
      onHistoryMove((left) => {
        places.set(left, currentPlace());
        isReturning = true;
        step = 0;
      }),
      watchAppState((isActive) => {
        if (!isActive) keepPlaces();
      }),
    ];
    return () => {
      for (const end of ends) end();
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
  placeBeforeMove = currentPlace();
  places.set(currentEntry(), placeBeforeMove);
  isInMove = true;
  isReturning = false;
  step = 1;
  try {
    const outcome = go();
    if (outcome !== 'none') return outcome;
    if (hasPlaceChanged()) count(container);
    step = 0;
    return outcome;
  } finally {
    isInMove = false;
  }
}

/**
 * Runs a navigation that shows the same page in another layout, and leaves no trace in the browser's history.
 * @param go like that of `moveUser`
 */
export function keepEntry<Outcome extends string>(go: () => Outcome): Outcome {
  if (container?.isReady()) step = 'keep';
  const outcome = go();
  if (outcome === 'none') step = 0;
  return outcome;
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

/** The router's id for it. */
function currentEntry(): string {
  return textOf(asJsonObject(history.state).id);
}

/** Puts the current entry last, by which the next load knows where the user was. */
function keepPlaces(): void {
  const entry = currentEntry();
  const others = [...places].filter(([id]) => id !== entry);
  const kept = [...others, [entry, currentPlace()] as const].slice(-KEPT_PLACES_MAX);
  writeTabMemory(KEY, JSON.stringify(Object.fromEntries(kept)));
}

/** The user may have gone to another entry while the page loaded. */
function restoreEarlyMove(): () => void {
  const isWhereItWas = [...places.keys()].at(-1) === currentEntry();
  if (isWhereItWas) {
    places.delete(currentEntry());
    return () => {};
  }
  const restore = ({ machineId }: { machineId: string | null }) => {
    if (!machineId) return;
    stop();
    restorePlace();
  };
  const stop = useWobbaStore.subscribe(restore);
  restore(useWobbaStore.getState());
  return stop;
}

function keptPlaces(): Map<string, Place> {
  const kept = Object.entries(asJsonObject(parseJson(readTabMemory(KEY))));
  return new Map(kept.map(([entry, place]) => [entry, placeOf(asJsonObject(place))]));
}

function currentPlace(): Place {
  const { machineId, openThread } = useWobbaStore.getState();
  return placeOf({
    machineId,
    ...openThread,
    tab: useWobbaTabStore.getState().tab,
    ideaId: useOpenIdea.getState().id,
  });
}

function placeOf({ machineId, wobbaId, threadId, tab, ideaId }: Record<string, unknown>): Place {
  return {
    machineId: textOf(machineId),
    wobbaId: textOf(wobbaId),
    threadId: textOf(threadId),
    tab: textOf(tab),
    ideaId: textOf(ideaId),
  };
}

function hasPlaceChanged(): boolean {
  const { machineId, threadId, tab, ideaId } = currentPlace();
  const before = placeBeforeMove;
  return (
    machineId !== before?.machineId ||
    threadId !== before.threadId ||
    tab !== before.tab ||
    ideaId !== before.ideaId
  );
}

/** Whether the user has chosen the conversation that a phone's home shows anyway. */
function isShownAlready(
  navigation: Container,
  { type, payload }: { type: string; payload?: object },
): boolean {
  if (type !== 'SET_PARAMS' || !payload || !('params' in payload)) return false;
  const { params }: { params?: object } = navigation.getCurrentRoute() ?? {};
  return sessionOf(payload.params) === sessionOf(params) && !hasPlaceChanged();
}

function sessionOf(params: unknown): string {
  return textOf(asJsonObject(params).session);
}

/** This must happen together with the navigation, so that the router writes a single entry. */
function count(navigation: Container): void {
  const root = navigation.getRootState();
  // The router would add or remove an entry along with a screen of its stack. For a move, it always adds one.
  const change = step === 'keep' ? Number(takeOverEntry()) : step;
  step = 0;
  if (!change) return;
  isCounting = true;
  navigation.resetRoot({ ...root, history: Array(movesOf(root) + change).fill(null) });
  isCounting = false;
}

/** This must happen together with the router's own step, so that nothing else is mounted in between. */
function restorePlace(): void {
  isReturning = false;
  const entry = currentEntry();
  const place = places.get(entry);
  // From now on, the place may change without a move.
  places.delete(entry);
  if (!place) return;
  const { machineId, wobbaId, threadId } = place;
  const isChosen = () => machineId === useWobbaStore.getState().machineId;
  if (!isChosen()) selectMachineOfConversation(machineId);
  // The account may no longer have it.
  if (!isChosen()) return;
  const openThread = threadId ? { wobbaId, threadId } : null;
  markOpenThreadHandoff(openThread);
  useWobbaStore.getState().setOpenThread(openThread);
  useWobbaTabStore.getState().setTab(wobbaTabsFor(false).find((tab) => tab === place.tab) ?? 'home');
  useOpenIdea.setState({ id: place.ideaId || null });
}
