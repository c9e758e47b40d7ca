/** Finds a conversation of which only the id is known: first on this device, then on the user's machines. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { watchAppState } from '@/platform/appState';
import { loadRecentSession, rememberRecentSession } from '@/sync/cache/recentSessions';
import { holdExplicitSession } from '@/sync/engine/sessionPruning';
import { onAnyMachineReturn } from '@/sync/machines/machineReturns';
import { readSessionRow } from '@/sync/ops/sessionRow';
import type { MissingSessionView } from '@/sync/sessionExistence';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { storage } from '@/sync/store/storage';
import type { Session } from '@/sync/store/types';
import { routeMachineFilter } from '../routeMachineFilter';
import { askMachines } from './askMachines';
import { type SessionSearch, searchForSession } from './searchForSession';

/** `view` is only valid while `session` is null. If the route names a machine, only that machine is searched. */
export function useMissingSessionResolver(
  sessionId: string,
  session: Session | null,
): { view: MissingSessionView; retry: () => void } {
  const routeMachineId = routeMachineFilter(useLocalSearchParams());
  const isSearching = useIsDataReady() && !session;
  // Lets `retry` reach the search that runs now. It is null while none runs, and `retry` then does
  // nothing.
  const search = useRef<SessionSearch | null>(null);
  /** The result, with the session to which it belongs. */
  const [found, setFound] = useState<{ sessionId: string; view: MissingSessionView } | null>(null);

  // A layout effect runs before the screen is painted, so a cached row can be in the store by
  // then. The function that `holdExplicitSession` returns is the cleanup, called when the id
  // changes or the component unmounts.
  useLayoutEffect(() => {
    const { sessions, applySessions } = storage.getState();
    // The cache is read only if the store lacks the id, so an older copy can't replace a row that
    // is already there.
    const cached = sessions.has(sessionId) ? null : loadRecentSession(sessionId);
    const row = cached && readSessionRow(cached, cached.metadata?.machineId ?? '');
    if (row) applySessions([row]);
    return holdExplicitSession(sessionId);
  }, [sessionId]);

  // A string such as "1700:3", so the effect below runs when one of the two numbers changes and
  // not for each new session object.
  const version = session && `${session.updatedAt}:${session.metadataVersion}`;
  useEffect(() => {
    const current = version && storage.getState().sessions.get(sessionId);
    if (current) rememberRecentSession(current);
  }, [sessionId, version]);

  // Once the session is in the store, `isSearching` turns false and the cleanup ends the search.
  useEffect(() => {
    if (!isSearching) return;
    const running = searchForSession(
      () => askMachines(sessionId, routeMachineId),
      (view) => setFound({ sessionId, view }),
    );
    search.current = running;
    const stops = [onAnyMachineReturn(running.wake), watchAppState((active) => active && running.wake())];
    // The listeners go first, so that none can wake a search that has ended. Clearing the result
    // makes a later search for the same id begin with "resolving".
    return () => {
      for (const stop of stops) stop();
      running.end();
      search.current = null;
      setFound(null);
    };
  }, [isSearching, sessionId, routeMachineId]);

  // In the first render after the id changes, `found` still belongs to the former session and must
  // not be shown.
  return {
    view: found?.sessionId === sessionId ? found.view : 'resolving',
    retry: () => search.current?.restart(),
  };
}
