/** The cost of a card event, and of loading a machine's cards again, when there are many cards. */
import { type DecisionCard, parseDecisionCard } from '@/attention/decisionCard';
import { mergeDecisionSnapshot } from '@/attention/decisionMerge';
import { badgeOf, selectConversationDecisionView } from '@/attention/decisionViews';
import { growthLine, LINEAR_GROWTH, type Measurement, medianMs } from './measure';

const ROUNDS = 51;
const PERSONAS = 30;

/**
 * Parsing can yield null, which the filter removes. Personas take turns, so of 2,000 cards w0 to
 * w19 have 67 each and the other ten have 66.
 */
const cardsOf = (machineId: string, count: number): DecisionCard[] =>
  Array.from({ length: count }, (_, n) =>
    parseDecisionCard({
      id: `${machineId}-${n}`,
      sourceMachineId: machineId,
      sessionId: `s${n % 100}`,
      wobbaId: `w${n % PERSONAS}`,
      createdAtMs: n,
      facts: [{ kind: 'permission', value: { tool: 'Bash', input: { command: `echo ${n}` } } }],
    }),
  ).filter((card) => card !== null);

function mergeMs(snapshotSize: number, currentSize: number): Promise<number> {
  // The list mixes two machines: for 2,000 of 5,000, the reloaded m1 has 2,000 cards and m2 the
  // other 3,000.
  const current = [...cardsOf('m1', snapshotSize), ...cardsOf('m2', currentSize - snapshotSize)];
  // Built separately, so these cards equal those of m1 in the list but are other objects, as after
  // a real reload.
  const snapshot = cardsOf('m1', snapshotSize);
  return medianMs(ROUNDS, () => mergeDecisionSnapshot(current, snapshot, 'm1', current));
}

function badgesMs(count: number): Promise<number> {
  const cards = cardsOf('m1', count);
  return medianMs(ROUNDS, () => {
    // A new list each time, as after an event.
    const changed = [...cards];
    // All thirty personas select from the same new list, so work tied to the list's identity can
    // be shared within a round but not between rounds.
    for (let n = 0; n < PERSONAS; n++) {
      badgeOf(selectConversationDecisionView(changed, `w${n}`, undefined, 0), 0, true);
    }
  });
}

export const measurements: Measurement[] = [
  {
    name: 'reload of 2,000 cards into 5,000',
    wanted: LINEAR_GROWTH,
    run: async () => {
      const time = await mergeMs(2_000, 5_000);
      // The reloaded machine keeps its share of two fifths at the fourfold size.
      return [`${time.toFixed(2)} ms`, growthLine(time, await mergeMs(8_000, 20_000))];
    },
  },
  {
    name: 'badges of 30 personas over 2,000 cards',
    wanted: LINEAR_GROWTH,
    run: async () => {
      const time = await badgesMs(2_000);
      return [`${time.toFixed(2)} ms`, growthLine(time, await badgesMs(8_000))];
    },
  },
];
