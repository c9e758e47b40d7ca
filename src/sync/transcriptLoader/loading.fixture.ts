/** Session "a" of machine "m", which keeps a real transcript and answers when the test wants. */
import { expect, vi } from 'vitest';
import { readTranscript, transcriptReadSchema } from '../../../local-platform/machine/operations/transcript';
import { memoryStore } from '../../../local-platform/machine/testMachine';
import { readyConversation } from '../../../local-platform/machine/transcript/readyConversation';
import {
  agentRecord,
  type StreamItem,
  type TranscriptRow,
} from '../../../local-platform/machine/transcript/rows';
import { Transcript } from '../../../local-platform/machine/transcript/transcript';
import { apiSocket } from '../apiSocket';
import type { RpcParams } from '../socket/localHost';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { OpenPageProjector } from '../transcript/records/openPageProjector';
import { applyAppendedPersistedSessionMessage } from '../transcript/records/replayPersistedRows';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { residentTranscript } from './pagePlan';
import { readTranscriptRows } from './transcriptAnswers';
import { createTranscriptLoading } from './transcriptLoading';

/**
 * With these capabilities a transcript is read by windows; tests pass others to take the other
 * ways of reading.
 */
export const WINDOWS = ['transcript-view-sync.v2', 'transcript-cursor.v1'];

const NOW = Date.UTC(2030, 0, 1);

export type OpenLoading = ReturnType<typeof openLoading>;

export function openLoading({ capabilities = WINDOWS, rows = 0, refreshSessions = async () => {} } = {}) {
  // The store outlives a test, so it is put back to its first state as a whole; the session and
  // the machine's capabilities must then be in it before anything loads.
  storage.setState(storage.getInitialState(), true);
  const store = storage.getState();
  store.applySessions([sessionRow()]);
  store.applyDaemonInfo('m', { version: '1', capabilities });

  const transcript = new Transcript(memoryStore(), 'a', rows > 0 ? readyConversation('a', rows, NOW) : null);
  const requests = requestsByHand<[method: string, params: RpcParams], unknown>();
  const machine = { answersAtOnce: true, requests, transcript };
  const answerTo = (method: string, params: RpcParams): unknown => {
    const request = transcriptReadSchema.parse(params);
    const isHydration = method === 'hydrate-transcript-entries';
    // A hydration that names another epoch gets no messages, only the mismatch. One that names
    // none counts as matching.
    const epochMismatch = isHydration && (request.expectedEpoch ?? transcript.epoch) !== transcript.epoch;
    const answer = epochMismatch ? { messages: [] } : readTranscript(transcript, request);
    // The trip through JSON drops undefined fields, as a real wire would, and gives the loader
    // copies that later changes to the transcript cannot reach.
    return JSON.parse(
      JSON.stringify({ ledgerEpoch: transcript.epoch, ...answer, epochMismatch, success: true }),
    );
  };
  const ask = vi.spyOn(apiSocket, 'machineRPC');
  // An earlier test may have left its calls on the same spy; without the reset `calls()` would
  // include them.
  ask.mockReset();
  // The flag is read at each call: requests that already wait stay in the queue when it is
  // switched back, and later ones are answered at once.
  ask.mockImplementation(async (_, method, params) =>
    machine.answersAtOnce ? answerTo(method, params) : requests.ask(method, params),
  );

  const say = (id: string) => transcript.append({ id, role: 'user', text: id }, NOW);
  const work = (id: string, item: StreamItem) =>
    transcript.append({ id, role: 'assistant', text: agentRecord(item) }, NOW);
  let turnCount = 0;
  // Lets `span()` work on a transcript whose head is 0: the empty string is what an empty window
  // looks for, which gives [0, -1].
  let whole = { head: 0, rows: [''] };
  const loading = createTranscriptLoading({
    upsertSessionMessages: (id, records) => void store.upsertSessionMessages(id, records),
    optimisticDelivery: {
      onUpsert: () => {},
      projectSubmissions: () => {},
    },
    invalidatePendingQueue: () => {},
    sessionsSync: { invalidate: () => {}, invalidateAndAwait: refreshSessions },
  });

  return {
    loading,
    machine,
    transcript,
    /** Every call to the machine so far. */
    calls: () => ask.mock.calls.map(([, method, params]) => ({ method, params })),
    /** The machine answers the oldest request that waits, with the current content of its transcript. */
    async answer(change: object = {}) {
      // A field of `change` replaces the same one in the answer even when it is undefined, since
      // it is spread last and after the trip through JSON.
      const { args, answer } = requests.next();
      answer({ ...Object(answerTo(...args)), ...change });
      await settled();
    },
    async fail() {
      requests.next().fail();
      await settled();
    },
    /** From now on the machine answers when the test says so. */
    hold() {
      machine.answersAtOnce = false;
    },
    say,
    work,
    /** Writes turns of "question n" and "answer n", each with four rows that make no message. */
    turns: (count: number): TranscriptRow[] =>
      Array.from({ length: count }, () => ++turnCount).flatMap((turn) =>
        [
          say(`question ${turn}`),
          work(`started ${turn}`, { type: 'task_started', id: `turn ${turn}` }),
          work(`answer ${turn}`, { type: 'message', message: `answer ${turn}` }),
          work(`usage ${turn}`, { type: 'token_count' }),
          work(`idea ${turn}`, { type: 'prompt-suggestion', suggestions: [] }),
          work(`complete ${turn}`, { type: 'task_complete', id: `turn ${turn}` }),
        ].flatMap((row) => row ?? []),
      ),
    /** The rows arrive as the socket brings them. */
    push(rows: readonly TranscriptRow[]) {
      for (const row of rows) {
        applyAppendedPersistedSessionMessage('a', row, store.upsertSessionMessages);
      }
    },
    shown: () => residentTranscript('a'),
    texts: () => residentTranscript('a').messages.map(({ realID }) => realID),
    /** Where the window begins and ends in the whole transcript. It must show all that lies between. */
    span(): [first: number, last: number] {
      // The whole transcript is projected again only when its head has moved, which spares the
      // loops that page through 2000 rows.
      if (whole.head !== transcript.headSeq) whole = wholeTranscript(transcript);
      const window = residentTranscript('a').messages.map(describe);
      // A first message that the whole does not contain gives -1, and the comparison then fails.
      // For a window of 3 that begins at 10, entries 10 to 12 must match and [10, 12] is returned.
      const first = whole.rows.indexOf(window[0] ?? '');
      expect(window).toEqual(whole.rows.slice(first, first + window.length));
      return [first, first + window.length - 1];
    },
  };
}

function wholeTranscript(transcript: Transcript): { head: number; rows: string[] } {
  const rows = Array.from({ length: transcript.count }, (_, index) => transcript.at(index)).reverse();
  // One projection of all rows in a single piece is the measure for windows that were put together
  // from pages.
  const { display } = new OpenPageProjector().final(readTranscriptRows(rows));
  return { head: transcript.headSeq, rows: display.map(describe) };
}

function describe(message: DisplayMessage): string {
  // The state is included because a tool call whose result got lost between two pages would still
  // have the right id.
  return message.kind === 'tool-call' ? `${message.id} ${message.tool.state}` : message.id;
}
