/** The soft keyboard, with the library's real JavaScript. The test simulates the native part. */
import { beforeAll, expect, jest, test } from '@jest/globals';
import { act, screen } from '@testing-library/react-native/pure';
import { DeviceEventEmitter, Dimensions, StyleSheet } from 'react-native';
import { find, signIn, startApp, until } from './support/phone';

jest.mock('react-native-keyboard-controller', () => jest.requireActual('react-native-keyboard-controller'));
jest.mock('react-native-keyboard-controller/lib/commonjs/specs/NativeKeyboardController', () => ({
  __esModule: true,
  default: new Proxy({}, { get: () => () => ({}) }),
}));
jest.mock('react-native-keyboard-controller/lib/commonjs/utils/findNodeHandle', () => ({
  findNodeHandle: () => 1,
}));
jest.mock('react-native-reanimated', () => {
  const shipped = require('react-native-reanimated/mock');
  const { useState } = require('react');
  return {
    ...shipped,
    useReducedMotion: () => false,
    useHandler: () => ({}),
    useScrollViewOffset: () => shipped.useSharedValue(0),
    useSharedValue: (initial: unknown) => useState(shipped.useSharedValue(initial))[0],
    useEvent: (handler: object) =>
      Object.assign(handler, { registerForEvents() {}, unregisterFromEvents() {} }),
    // Styles follow their shared values without a render, as on the UI thread.
    useAnimatedStyle: (style: () => object) =>
      new Proxy(style(), { get: (_, name) => Reflect.get(style(), name) }),
  };
});

const announce = (event: string, height: number) =>
  act(() => DeviceEventEmitter.emit(`KeyboardController::${event}`, { height }));

/** Android reports every frame; iOS reports the end at the start, and animates to it. */
function moveTo(height: number): void {
  const [view] = screen.root.parent?.findAll(({ props }) => props.onKeyboardMoveReanimated) ?? [];
  for (const eventName of ['onKeyboardMoveStart', 'onKeyboardMove']) {
    view?.props.onKeyboardMoveReanimated({ eventName, height, progress: 1 });
  }
}

const styleOf = (element: { props: { style?: object } }) => StyleSheet.flatten(element.props.style);
const showsTabBar = () => screen.queryAllByRole('tab').length > 0;

beforeAll(startApp);

test('the sign-in form scrolls with the keyboard', async () => {
  const { KeyboardAwareScrollView } = require('react-native-keyboard-controller');
  const form = screen.UNSAFE_getByType(KeyboardAwareScrollView);
  expect(form.findAllByProps({ testID: 'login-email-input' }).length).toBeGreaterThan(0);
  await signIn();
});

test('the composer rises frame by frame, once the keyboard reaches above the tab bar', async () => {
  const frame = await find('above-keyboard');
  const paddings = [20, 150, 300, 0].map((height) => {
    moveTo(height);
    return styleOf(frame);
  });
  // Every view is 60 points high in this test, including the tab bar.
  expect(paddings).toMatchObject([0, 90, 240, 0].map((paddingBottom) => ({ paddingBottom })));
});

test('the tab bar goes and returns as the keyboard begins to move', () => {
  announce('keyboardWillShow', 300);
  expect(showsTabBar()).toBe(false);
  announce('keyboardWillHide', 0);
  expect(showsTabBar()).toBe(true);
});

test("a keyboard that was open before a dialog doesn't cover it", async () => {
  const { Modal }: typeof import('@/modal') = require('@/modal');
  announce('keyboardWillShow', 300);
  act(() => void Modal.prompt('Name'));
  const { GlassCard } = require('@/components/ui/modalCard/GlassCard');
  const card = await until('the dialog', () => screen.UNSAFE_queryAllByType(GlassCard).at(0));
  const room = Dimensions.get('window').height - 300;
  expect(styleOf(card)).toMatchObject({ maxHeight: Math.floor(room * 0.9) });
});
