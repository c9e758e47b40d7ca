/**
 * The actions of a user on a phone. A test file starts the app once and goes on from test to test. Whatever would show
 * a warning on a phone, or crash the app there, fails the current test.
 */
import { format } from 'node:util';
import { afterAll, afterEach, expect, jest } from '@jest/globals';
import {
  act,
  cleanup,
  configure,
  fireEvent,
  render,
  screen,
  waitFor,
} from '@testing-library/react-native/pure';
import { Alert, AppRegistry, Dimensions } from 'react-native';
import { outside } from './outside';

/** Long enough for a busy machine. */
const WAIT_MS = 60_000;
const LOOK_INTERVAL_MS = 50;
const LOOKS_AT_REST = 4;
const VIEW_HEIGHT = 60;
/** Warnings about the mocks, and about state that the network changes outside of any `act`. */
const HARMLESS =
  /not wrapped in act|not configured to support act|new NativeEventEmitter|multiple possible URI schemes/;

/** The problems since the last test. Jest itself handles unhandled errors and rejections. */
const problems: string[] = [];

configure({ asyncUtilTimeout: WAIT_MS });

afterEach(() => {
  textOnScreen();
  expect([...new Set(problems.splice(0))]).toEqual([]);
});
// An animation that outlived the environment would crash the worker.
afterAll(cleanup);

/** Starts the app through its real entry. The router's own test helper would turn on fake timers. */
export async function startApp(): Promise<void> {
  for (const level of ['error', 'warn'] as const) {
    jest.spyOn(console, level).mockImplementation((...parts) => {
      const line = format(...parts);
      if (!HARMLESS.test(line)) problems.push(`console.${level}: ${line}`);
    });
  }
  const register = jest.spyOn(AppRegistry, 'registerComponent').mockImplementation((name) => name);
  require('@/entry');
  const Root = register.mock.lastCall?.[1]();
  if (!Root) throw new Error('The entry registered no root component');
  render(<Root />);
  await find('login-email-input');
}

export async function signIn(): Promise<void> {
  const { email, password } = outside.platform.account;
  await fill('login-email-input', email);
  await press('login-continue-button');
  await fill('login-password-input', password);
  await press('login-password-button');
  await find('chat-composer');
}

export async function send(message: string): Promise<void> {
  await fill('chat-composer', message);
  await press('chat-send');
}

/** Opens the path from the home. */
export async function visit(path: string): Promise<void> {
  // Required only now, because the entry decides the order in which modules load.
  const { router }: typeof import('expo-router') = require('expo-router');
  await act(async () => router.dismissTo('/'));
  await act(async () => router.push(path));
}

export async function press(testId: string): Promise<void> {
  // The handler's promise is not awaited: it may be waiting for the answer to a dialog.
  fireEvent.press(await find(testId));
}

export async function longPress(testId: string): Promise<void> {
  fireEvent(await find(testId), 'longPress', { nativeEvent: { pageX: 100, pageY: 320 } });
}

export async function fill(testId: string, text: string): Promise<void> {
  fireEvent.changeText(await find(testId), text);
}

/** Presses a button of the system's alert. */
export async function answerAlert(label: string): Promise<void> {
  const alert = jest.mocked(Alert.alert);
  const button = await until(`an alert with the button "${label}"`, () =>
    alert.mock.lastCall?.[2]?.find(({ text }) => text === label),
  );
  alert.mockClear();
  act(() => void button.onPress?.());
}

/** Waits for the element. When there are several, the last one is on top. */
export function find(testId: string) {
  return until(`an element "${testId}"`, () => screen.queryAllByTestId(testId).at(-1));
}

export async function see(words: string): Promise<void> {
  await until(`the words "${words}"`, () => textOnScreen().includes(words));
}

/** Waits until the text on screen has stopped changing, so that a screen is also seen with what it loads. */
export async function screenAtRest(): Promise<void> {
  const looks: string[] = [];
  await until('the screen to stop changing', () => {
    looks.push(textOnScreen());
    return looks.length >= LOOKS_AT_REST && new Set(looks.slice(-LOOKS_AT_REST)).size === 1;
  });
}

/**
 * Waits until `look` returns something. A problem ends the wait, since it is usually the reason why nothing appears.
 */
export async function until<Found>(what: string, look: () => Found | false | undefined): Promise<Found> {
  const found = await waitFor(
    () => {
      layOut();
      const found = look();
      if (found || problems.length > 0) return found;
      throw new Error(`Waited in vain for ${what}. The screen ends with: ${textOnScreen().slice(-600)}`);
    },
    { interval: LOOK_INTERVAL_MS },
  );
  if (!found) throw new Error(`A problem came up while waiting for ${what}.`);
  return found;
}

type Rendered = ReturnType<typeof screen.toJSON> | string;

/** Also reports what the test renderer accepts and a phone doesn't. */
function textOnScreen(node: Rendered = screen.toJSON(), parent = ''): string {
  if (node === null) return '';
  if (Array.isArray(node)) return node.map((child) => textOnScreen(child, parent)).join('');
  if (typeof node === 'string') {
    if (!/Text|TSpan/.test(parent)) problems.push(`Text outside <Text>, in <${parent}>: "${node}"`);
    return node;
  }
  if (/^[a-z]/.test(node.type)) problems.push(`A browser's element: <${node.type}>`);
  return (node.children ?? []).map((child) => textOnScreen(child, node.type)).join('');
}

const laidOut = new WeakSet<object>();
let contentHeight = 0;

/**
 * The test renderer has no layout. This reports a size to the views that wait for one, and a new content size to lists.
 */
function layOut(): void {
  const { width, height } = Dimensions.get('window');
  for (const view of screen.UNSAFE_root.findAll(({ type }) => typeof type === 'string')) {
    const { onLayout, onContentSizeChange } = view.props;
    const isList = String(view.type) === 'RCTScrollView';
    if (onLayout && !laidOut.has(view)) {
      laidOut.add(view);
      const layout = { x: 0, y: 0, width, height: isList ? height : VIEW_HEIGHT };
      onLayout({ nativeEvent: { layout }, persist: () => {} });
    }
    // A list renders its next batch of rows only when its size changes.
    if (isList) onContentSizeChange?.(width, ++contentHeight / 1000);
  }
}
