import { expect, test } from 'vitest';
import { createBridgeGate, judgeWithLateGesture } from './bridgeGate';

const NONCE = 'a'.repeat(16);
const send = (text = 'Hi') => ({ __norvoWidget: NONCE, type: 'send', text });

function touchedGate(nonce = NONCE) {
  const gate = createBridgeGate(nonce);
  gate.noteGesture(0);
  return gate;
}
const outcome = (gate: ReturnType<typeof createBridgeGate>, message: unknown, now = 0, fromFrame = true) => {
  const verdict = gate.judge(message, fromFrame, now);
  return verdict.ok ? 'ok' : verdict.reason;
};

test('the first problem determines the refusal', () => {
  const gate = touchedGate();
  const cases: [expected: string, message: unknown, now?: number, fromFrame?: boolean][] = [
    ['foreign-source', 'no JSON', 0, false],
    ['bad-envelope', 'no JSON'],
    ['bad-envelope', [send()]],
    ['bad-nonce', { ...send(), __norvoWidget: 'b'.repeat(16) }],
    ['not-a-submission', { ...send(), type: 'resize' }],
    ['no-gesture', send(' '), 1501],
    ['no-gesture', send(), -1],
    ['invalid-payload', send(' ')],
    ['ok', JSON.stringify(send()), 1500],
  ];
  for (const [expected, ...given] of cases) {
    expect(outcome(gate, ...given), JSON.stringify(given)).toBe(expected);
  }
  const weak = 'a'.repeat(15);
  expect(outcome(touchedGate(weak), { ...send(), __norvoWidget: weak })).toBe('bad-nonce');
});

test('answers need a second between them, and only twenty are ever sent', () => {
  const gate = touchedGate();
  expect(outcome(gate, send())).toBe('ok');
  expect(outcome(gate, send(), 999)).toBe('rate-limited');
  expect(outcome(gate, send(), 1000)).toBe('ok');
  expect([gate.takeTurn(1999), gate.takeTurn(2000)]).toEqual([false, true]);
  expect(outcome(gate, send(), 2999)).toBe('no-gesture');
  gate.noteGesture(2999);
  expect(outcome(gate, send(), 2999)).toBe('rate-limited');
  for (let sent = 0; sent < 20; sent++) gate.commit();
  expect(outcome(gate, send(), 3000)).toBe('budget-exhausted');
});

test('a message is judged again when its touch is reported late', () => {
  const gate = createBridgeGate(NONCE);
  const verdicts: boolean[] = [];
  const later: (() => void)[] = [];
  let now = 0;
  const judge = () =>
    judgeWithLateGesture(
      gate,
      send(),
      true,
      () => now,
      (action) => later.push(action),
      ({ ok }) => verdicts.push(ok),
    );
  judge();
  expect(verdicts).toEqual([]);
  now = 300;
  later.pop()?.();
  expect(verdicts).toEqual([false]);

  judge();
  gate.noteGesture(400);
  now = 600;
  later.pop()?.();
  expect(verdicts).toEqual([false, true]);
  expect(later).toEqual([]);
});
