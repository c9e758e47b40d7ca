// @vitest-environment happy-dom
import { act, useState } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { onDemand } from '@/components/ui/onDemand';
import { registerCustomFrame } from './customFrames';
import { Modal, ModalProvider } from './index';
import { ModalManagerClass } from './modalManager';

vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  Object.assign(Element.prototype, { animate: () => ({ finished: Promise.resolve() }) });
});
// Its main file is built for phones only.
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ bottom: 0 }) }));

let root: Root | null = null;
const answers: unknown[] = [];
const keep = (answer: unknown) => answers.push(answer);

const mount = async () => {
  root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => root?.render(<ModalProvider>{null}</ModalProvider>));
};
const unmount = () => act(async () => root?.unmount());

/** Of the dialogs on screen, the topmost last; those that move out are inert. */
const titles = () =>
  Array.from(document.querySelectorAll('[role=dialog]:not([inert]) h1'), ({ textContent }) => textContent);
const dialog = () => [...document.querySelectorAll<HTMLElement>('[role=dialog]:not([inert])')].at(-1);
const open = async (title: string, show: () => unknown) => {
  await act(async () => void show());
  await vi.waitFor(() => act(async () => expect(titles().at(-1)).toBe(title)));
};
const press = (label: string) =>
  act(async () => {
    const buttons = [...(dialog()?.querySelectorAll('button') ?? [])];
    (buttons.find(({ textContent }) => textContent === label) ?? expect.fail(`no button ${label}`)).click();
  });
const pressEscape = () =>
  act(async () => void document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' })));

beforeAll(() => import('./DrawnModal'));
beforeEach(() => {
  answers.length = 0;
});
afterEach(unmount);

test("a question that can't be drawn is answered with no", async () => {
  const modal = new ModalManagerClass();
  expect([await modal.confirm('Sure?'), await modal.prompt('Name?')]).toEqual([false, null]);
  expect(modal.show({ component: () => null, props: {} })).toBe('');
});

test('questions are answered once, by a button, by Escape or by what hides them', async () => {
  await mount();
  const ways = [
    () => press('OK'),
    () => press('Cancel'),
    pressEscape,
    () => act(async () => Modal.hideAll()),
  ];
  for (const answer of ways) {
    await open('Sure?', () => Modal.confirm('Sure?').then(keep));
    await answer();
  }
  expect([answers, titles()]).toEqual([[true, false, false, false], []]);

  await open('Name?', () => Modal.prompt('Name?', '', { defaultValue: ' as typed ' }).then(keep));
  await press('OK');
  await open('Name?', () => Modal.prompt('Name?').then(keep));
  await press('OK');
  await open('Name?', () => Modal.prompt('Name?').then(keep));
  await pressEscape();
  expect(answers.slice(4)).toEqual([' as typed ', '', null]);
});

test('a new provider ends the questions of the one before', async () => {
  await mount();
  await open('Name?', () => Modal.prompt('Name?').then(keep));
  await unmount();
  await mount();
  expect([answers, titles()]).toEqual([[null], []]);
});

test('leaving an alert by the keyboard is the button that cancels', async () => {
  await mount();
  await open('Unsaved changes', () =>
    Modal.alert('Unsaved changes', undefined, [
      { text: 'Save', onPress: () => keep('saved') },
      { text: 'Cancel', style: 'cancel', onPress: () => keep('cancelled') },
    ]),
  );
  await pressEscape();
  expect([answers, titles()]).toEqual([['cancelled'], []]);
});

test('dialogs lie above each other, and one that a button opens outlives its alert', async () => {
  await mount();
  await open('First', () =>
    Modal.alert('First', undefined, [{ text: 'More', onPress: () => Modal.alert('Second') }]),
  );
  await press('More');
  expect(titles()).toEqual(['Second']);
  await open('Third', () => Modal.alert('Third'));
  expect(titles()).toEqual(['Second', 'Third']);
  await press('OK');
  expect(titles()).toEqual(['Second']);
});

test('a question keeps what was typed while another dialog covers it, and then forgets it', async () => {
  await mount();
  const field = () => dialog()?.querySelector('input');
  await open('Name', () => Modal.prompt('Name').then(keep));
  await act(async () => {
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field(), 'Basil');
    field()?.dispatchEvent(new Event('input', { bubbles: true }));
  });
  const covered = field();
  await open('Late', () => Modal.alert('Late'));
  covered?.focus();
  expect(dialog()?.contains(document.activeElement)).toBe(true);
  await press('OK');
  expect(field()?.value).toBe('Basil');
  await press('Cancel');
  await open('Name', () => Modal.prompt('Name'));
  expect([answers, field()?.value]).toEqual([[null], '']);
});

test('a custom dialog keeps its state under another one, closes itself, and may bring its own frame', async () => {
  function Counter({ step, onClose }: { step: number; onClose: () => void }) {
    const [count, setCount] = useState(0);
    return (
      <>
        <h1>{count}</h1>
        <button type="button" onClick={() => setCount(count + step)}>
          count
        </button>
        <button type="button" onClick={onClose}>
          close
        </button>
      </>
    );
  }
  await mount();
  await open('0', () => Modal.show({ component: Counter, props: { step: 2, onClose: () => keep('own') } }));
  await press('count');
  expect(titles()).toEqual(['2']);
  await open('On top', () => Modal.alert('On top'));
  await press('OK');
  expect(titles()).toEqual(['2']);
  await press('close');
  expect([answers, titles()]).toEqual([[], []]);

  registerCustomFrame(Counter, ({ config, onClose }) => <main>{config.draw(onClose)}</main>);
  await act(async () => void Modal.show({ component: Counter, props: { step: 1 } }));
  expect([document.querySelector('main h1')?.textContent, titles()]).toEqual(['0', []]);
});

test('in place of a dialog whose code does not load, an alert says why', async () => {
  await mount();
  const component = onDemand<object>(() => Promise.reject(new Error('Loading chunk 12 failed.')));
  await open('Error', () => Modal.show({ component, props: {} }));
  expect(document.querySelector('[role=dialog]:not([inert])')?.textContent).toContain('Connection lost');
  await press('OK');
  expect(titles()).toEqual([]);
});
