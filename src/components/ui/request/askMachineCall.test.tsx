// @vitest-environment happy-dom
import { act, createElement } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Modal } from '@/modal';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { askMachineCall, type CallOrigin, type MachineCall } from './askMachineCall';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ bottom: 0 }) }));

const page = document.body.appendChild(document.createElement('main'));

vi.spyOn(Modal, 'show').mockImplementation(({ component, props, onClosed }) => {
  const root = createRoot(page.appendChild(document.createElement('section')));
  const onClose = () => {
    root.unmount();
    page.replaceChildren();
    onClosed?.();
  };
  root.render(createElement(component, { ...props, onClose }));
  return 'dialog';
});
afterEach(noteAccountChange);

const call = (changes: Partial<MachineCall> = {}): MachineCall => ({
  machineId: 'm',
  sessionId: 's',
  name: 'transfer',
  values: { amount: 12 },
  ...changes,
});

/** What became of the calls so far: undefined for those that still wait. */
async function outcomes(...calls: [MachineCall, CallOrigin][]) {
  const results: (boolean | undefined)[] = calls.map(() => undefined);
  await act(async () => {
    calls.forEach(([wanted, from], index) => {
      void askMachineCall(wanted, from).then((isAllowed) => {
        results[index] = isAllowed;
      });
    });
  });
  return results;
}

const press = (name: string) =>
  act(async () => {
    const button = [...page.querySelectorAll('button, [role=button]')].find(
      ({ textContent }) => textContent === name,
    );
    if (!(button instanceof HTMLElement)) return expect.fail(`nothing is called ${name}`);
    button.click();
  });
const AGAIN = 'Yes, do not ask again';

test('the question names the computer, what runs there, and every value', async () => {
  const values = { to: 'DE\u202e1', note: '', amount: 9000, list: [1], absent: undefined };
  const results = await outcomes([call({ pluginId: 'bank', values }), { isOutside: true }]);
  expect(page.textContent).toMatch(
    /from outside the app.*Computerm.*Pluginbank.*Actiontransfer.*toDE\ufffd1note""amount9000list\[\s*1\s*\]No/s,
  );
  expect(page.textContent).not.toContain(AGAIN);
  await press('No');
  expect(results).toEqual([false]);
});

const other = { values: { amount: 9000 } };

test.each<[string, Partial<MachineCall>, CallOrigin, [Partial<MachineCall>, CallOrigin, boolean][]]>([
  [
    "a tool in the agent's own reply",
    {},
    { author: 'agent' },
    [
      [other, { author: 'agent' }, true],
      [{ name: 'delete' }, { author: 'agent' }, false],
      [{ sessionId: 't' }, { author: 'agent' }, false],
      [{}, { author: 'tool' }, false],
    ],
  ],
  [
    'a tool in the answer of a tool',
    {},
    { author: 'tool' },
    [
      [{}, { author: 'tool' }, true],
      [other, { author: 'tool' }, false],
    ],
  ],
  [
    'a plugin',
    { pluginId: 'p' },
    { author: 'agent' },
    [
      [{ pluginId: 'p' }, { author: 'agent' }, true],
      [{ pluginId: 'p', ...other }, { author: 'agent' }, false],
      [{ pluginId: 'p' }, { isOutside: true }, false],
    ],
  ],
])('“do not ask again” for %s', async (_, first, from, laterCalls) => {
  const results = await outcomes([call(first), from]);
  await press(AGAIN);
  expect(results).toEqual([true]);
  for (const [changes, origin, isAllowed] of laterCalls) {
    const later = await outcomes([call(changes), origin]);
    expect(later, JSON.stringify([changes, origin])).toEqual([isAllowed || undefined]);
    if (!isAllowed) await press('No');
  }
  noteAccountChange();
  expect(await outcomes([call(first), from])).toEqual([undefined]);
  await press('No');
});

test('other calls wait in line, and of the values of a slider only the last is asked about', async () => {
  const slider: CallOrigin = { author: 'agent', isControl: true };
  const step = (amount: number) => call({ values: { amount } });
  const results = await outcomes(
    [step(1), slider],
    [step(2), slider],
    [step(3), { author: 'agent' }],
    [step(4), { author: 'tool' }],
    [step(5), slider],
    [call({ name: 'delete', values: { amount: 6 } }), slider],
    [call({ name: 'delete', values: { amount: 7 } }), slider],
  );
  for (const amount of [5, 3, 4, 7]) {
    expect(page.textContent).toContain(`amount${amount}`);
    await press(amount === 4 ? 'No' : 'Yes');
  }
  expect(results).toEqual([false, false, true, false, true, false, true]);
  expect(page.textContent).toBe('');
});

test('a page that asks for hundreds of calls soon lets the user go', async () => {
  const calls = Array.from({ length: 300 }, (_, amount): [MachineCall, CallOrigin] => [
    call({ values: { amount } }),
    { author: 'tool' },
  ]);
  const results = await outcomes(...calls);
  let asked = 0;
  for (; page.textContent; asked += 1) await press('No');
  expect(asked).toBe(10);
  expect(new Set(results)).toEqual(new Set([false]));
});

test('what a double click asks for twice runs once', async () => {
  const results = await outcomes([call({ pluginId: 'p' }), {}], [call({ pluginId: 'p' }), {}]);
  await press('Yes');
  expect(results).toEqual([true, false]);
  expect(page.textContent).toBe('');
});

test('the question goes with its conversation, and an answer after a change of the account is a no', async () => {
  storage.getState().applySessions([sessionRow({ id: 's' })]);
  const results = await outcomes([call(), { author: 'agent' }]);
  await act(async () => storage.getState().deleteSession('s'));
  expect(results).toEqual([false]);
  expect(page.textContent).toBe('');

  const late = await outcomes([call(), { author: 'agent' }], [call({ name: 'delete' }), { author: 'agent' }]);
  noteAccountChange();
  await press('Yes');
  expect(late).toEqual([false, false]);
  expect(page.textContent).toBe('');
});
