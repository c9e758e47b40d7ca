/** The slowest search for a conversation's route: fifteen ancestors, each searched among all threads. */
import { conversationNavigation } from '@/components/navigation/conversationNavigation';
import { mergeSessionRow } from '@/sync/store/mergeSessionRow';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 101;
/**
 * Its main thread has an id that none of the generated threads has.
 */
const WOBBA = { id: 'wobba', name: 'Wobba', isDefault: true, mainThreadId: 'main' };

function decisionMs(sessionCount: number, threadCount: number): Promise<number> {
  // Each session names the next one as its parent, so s0 begins a chain that doesn't run out
  // within fifteen steps.
  const sessions = Array.from({ length: sessionCount }, (_, n) =>
    mergeSessionRow(undefined, sessionRow({ id: `s${n}`, parentSessionId: `s${n + 1}` })),
  );
  // Thread ids and aliases never equal a session id such as s3, so no search can end early with a
  // match.
  const threads = Array.from({ length: threadCount }, (_, n) => ({
    threadId: `t${n}`,
    aliasIds: [`alias${n}`],
    status: 'done' as const,
    title: '',
  }));
  const context = {
    wide: true,
    pathname: '/',
    wobbaMode: true,
    wobbas: [WOBBA],
    rootWobbaId: null,
    threadsByWobba: new Map([[WOBBA.id, threads]]),
    sessionsById: new Map(sessions.map((session) => [session.id, session])),
    otherMachine: false,
  };
  // Starts at the bottom of the chain, with the lists and maps built beforehand and so not
  // measured.
  return medianMs(ROUNDS, () => conversationNavigation('s0', context));
}

export const measurements: Measurement[] = [
  {
    name: 'route of a conversation, 5,000 sessions and 500 threads',
    wanted: LINEAR_GROWTH,
    run: async () => {
      const time = await decisionMs(5_000, 500);
      // Sessions and threads both grow fourfold, to show how the time follows the size of the
      // data.
      const fourfold = await decisionMs(20_000, 2_000);
      return [`${time.toFixed(2)} ms`, growthLine(time, fourfold)];
    },
  },
];
