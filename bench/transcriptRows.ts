/**
 * A made-up transcript as a machine would send it, with the newest row first. The same length always gives the same
 * rows.
 */
import type { PersistedRow } from '@/sync/transcript/records/persistedRows';

const RESULT_MIN_LENGTH = 2000;
const RESULT_MAX_LENGTH = 20_000;
/** The number of records between two messages of the user. */
const TURN_LENGTH = 40;

/**
 * Writes the rows with the oldest first, so that `seq` and the time rise with the position, and
 * turns them round at the end. The count is also the seed, so another length gives other contents
 * and not just more rows.
 */
export function transcriptRows(count: number): PersistedRow[] {
  const random = randomNumbers(count);
  const rows: PersistedRow[] = [];
  const add = (role: PersistedRow['role'], text: string) => {
    const seq = rows.length;
    rows.push({ id: `row-${seq}`, seq, createdAt: 1_700_000_000_000 + seq * 1000, role, text });
  };
  const addItem = (data: object) =>
    add('assistant', JSON.stringify({ role: 'agent', content: { type: 'acp', provider: 'norvo', data } }));
  // The id is taken before the row is added, so its number equals the row's `seq`. Results use the
  // returned id to refer to their call.
  const addCall = (name: string, input: object, place: object = {}) => {
    const callId = `call-${rows.length}`;
    addItem({ type: 'tool-call', id: callId, callId, name, input, uuid: callId, ...place });
    return callId;
  };
  const addResult = (callId: string, place: object = {}) => {
    // A draw of 0.5 gives 2000 + 9000 = 11,000 characters. The upper limit itself is never
    // reached.
    const length = RESULT_MIN_LENGTH + Math.floor(random() * (RESULT_MAX_LENGTH - RESULT_MIN_LENGTH));
    addItem({ type: 'tool-result', id: `${callId}-result`, callId, output: prose(length), ...place });
  };

  while (rows.length < count) {
    // The user's message counts towards the turn. For 100 rows, the turns aim to end at 40, 80 and
    // 100.
    const turnEnd = Math.min(count, rows.length + TURN_LENGTH);
    add('user', prose(200));
    while (rows.length < turnEnd) {
      const dice = random();
      // The thresholds add up: a quarter messages, a fifth thinking, half file reads and the
      // remaining twentieth subtasks.
      if (dice < 0.25) addItem({ type: 'message', message: prose(600) });
      else if (dice < 0.45) addItem({ type: 'thinking', text: prose(900) });
      else if (dice < 0.95) addResult(addCall('Read', { file_path: `/home/ada/notes/${rows.length}.md` }));
      else {
        // A subtask adds ten rows: its call, four pairs of call and result inside it, and its own
        // result. It can therefore run up to nine rows past the end of the turn.
        const task = addCall('Task', { prompt: `Look into ${rows.length}` });
        const place = { isSidechain: true, parentToolUseId: task };
        for (let step = 0; step < 4; step++) {
          addResult(addCall('Grep', { pattern: 'needle' }, place), { ...place, uuid: `${task}-${step}` });
        }
        addResult(task);
      }
    }
  }
  // The last step may have added too many rows. The cut can leave a call without its result.
  return rows.slice(0, count).reverse();
}

/**
 * JSON has to escape the quotes, the tab and the line break, so parsing the agent's rows includes
 * undoing escapes.
 */
const SENTENCE = 'The quick agent reads a "file",\tfinds what it looked for and says so in plain words.\n';

function prose(length: number): string {
  return SENTENCE.repeat(Math.ceil(length / SENTENCE.length)).slice(0, length);
}

/** Pseudo-random numbers from 0 to 1 that depend only on the seed. */
function randomNumbers(seed: number): () => number {
  let state = seed;
  return () => {
    // The product stays below 2 ** 53 for any state under 2 ** 32, so no digits are lost. With the
    // seed 1000, the first number is about 0.62.
    state = (state * 1_664_525 + 1_013_904_223) % 2 ** 32;
    return state / 2 ** 32;
  };
}
