/** Web views behave differently on the two systems, and so do their answers to the app. */
import { expect, jest, test } from '@jest/globals';
import { act, fireEvent, render, screen } from '@testing-library/react-native/pure';
import * as mockReact from 'react';
import { AppState, Platform } from 'react-native';

const mockGoBack = jest.fn();
const mockMounts: object[] = [];
jest.mock('react-native-webview', () => ({
  WebView: ({ ref, ...props }: { ref: never }) => {
    mockReact.useState(() => mockMounts.push(props));
    mockReact.useImperativeHandle(ref, () => ({ goBack: mockGoBack, injectJavaScript: () => {} }));
    return mockReact.createElement('WebView', props);
  },
}));

const END = Platform.OS === 'ios' ? 'contentProcessDidTerminate' : 'renderProcessGone';

/** Only iOS says whether an address is for the page itself. */
const asked = (url: string) => ({ url, ...(Platform.OS === 'ios' && { isTopFrame: true }) });

test('a website goes nowhere that it may not', () => {
  const { PageWebView } = require('@/platform/PageWebView');
  const allowLoad = (url: string) => url.startsWith('https://bank.example/');
  render(
    mockReact.createElement(PageWebView, {
      source: { url: 'https://bank.example/' },
      allowLoad,
      testID: 'page',
    }),
  );
  const { onShouldStartLoadWithRequest: mayLoad } = screen.getByTestId('page').props;
  const addresses = ['https://bank.example/b', 'https://phish.example/', 'http://192.168.1.1/', 'intent://x'];
  expect(addresses.map((url) => mayLoad(asked(url)))).toEqual([true, false, false, false]);
  expect(mayLoad({ url: 'https://ads.example/', isTopFrame: false })).toBe(true);

  fireEvent(screen.getByTestId('page'), 'loadStart', { nativeEvent: { url: 'https://bank.example/b' } });
  expect(mockGoBack).not.toHaveBeenCalled();
  fireEvent(screen.getByTestId('page'), 'loadStart', { nativeEvent: { url: 'https://phish.example/' } });
  expect(mockGoBack).toHaveBeenCalledTimes(1);
});

test.each([
  ['@/platform/PageWebView', 'PageWebView', { source: { html: 'Hello' } }],
  ['@/components/generativeUi/sandbox/SandboxWebView', 'SandboxWebView', { document: 'Hello' }],
])(
  '%s comes back after the system has ended its process, unless it ends again at once',
  (path, name, props) => {
    require('@/theme/themeBootstrap');
    const onStop = jest.fn();
    render(mockReact.createElement(require(path)[name], { ...props, onStop, testID: 'page' }));
    mockMounts.length = 0;
    fireEvent(screen.getByTestId('page'), END, {});
    expect(mockMounts).toHaveLength(1);
    fireEvent(screen.getByTestId('page'), END, {});
    expect(screen.queryByTestId('page')).toBeNull();
    expect(onStop).toHaveBeenCalledTimes(1);
  },
);

test('a page whose process ends behind another app waits there', () => {
  const { PageWebView } = require('@/platform/PageWebView');
  const listen = jest.spyOn(AppState, 'addEventListener');
  render(mockReact.createElement(PageWebView, { source: { html: 'Hello' }, testID: 'page' }));
  mockMounts.length = 0;
  AppState.currentState = 'background';
  fireEvent(screen.getByTestId('page'), END, {});
  fireEvent(screen.getByTestId('page'), END, {});
  expect(mockMounts).toHaveLength(0);
  AppState.currentState = 'active';
  act(() => {
    for (const [, listener] of listen.mock.calls) listener('active');
  });
  expect(mockMounts).toHaveLength(1);
});
