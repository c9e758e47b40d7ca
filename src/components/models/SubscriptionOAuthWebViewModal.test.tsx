// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { Modal, ModalProvider } from '@/modal';
import type { PageWebViewProps } from '@/platform/PageWebView';
import { openMobileOAuthWebView } from './SubscriptionOAuthWebViewModal';
import { showSignInFailure } from './useSubscriptionSignIn';

const view = vi.hoisted(() => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  Object.assign(Element.prototype, { animate: () => ({ finished: Promise.resolve() }) });
  const props: { current: PageWebViewProps | null } = { current: null };
  return props;
});
// The package's main file works only on phones.
vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
vi.mock('expo-router', () => ({}));
// Phones can show websites within the app.
vi.mock('@/platform/PageWebView', () => ({
  SHOWS_WEBSITES: true,
  PageWebView: (props: PageWebViewProps) => {
    view.current = props;
    return null;
  },
}));

const PAGE = 'https://vendor.example/authorize';
const CALLBACK = 'http://localhost:1455/auth/callback?code=c&state=s';

beforeAll(() => import('@/modal/DrawnModal'));
beforeEach(async () => {
  view.current = null;
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  await act(async () => root.render(<ModalProvider>{null}</ModalProvider>));
  return () => act(async () => root.unmount());
});

/** The promise is returned in an object, since `await` would otherwise wait for it too. */
async function open(): Promise<{ callback: Promise<string> }> {
  const opened = await act(async () => ({ callback: openMobileOAuthWebView(PAGE) }));
  await vi.waitFor(() => act(async () => expect(view.current?.source).toEqual({ url: PAGE })));
  return opened;
}

test("the vendor's page closes when it redirects to the device", async () => {
  const { callback } = await open();
  const { allowLoad, onNavigation } = view.current ?? {};
  expect(allowLoad?.('https://vendor.example/consent')).toBe(true);
  await act(async () => {
    expect(allowLoad?.(CALLBACK)).toBe(false);
    onNavigation?.('http://localhost/auth/callback?code=late');
  });
  expect(await callback).toBe(CALLBACK);
  expect(document.querySelector('[data-testid=subscription-sign-in]')).toBeNull();
});

test('the host of the page on screen stands above it, not that of one that it only begins to open', async () => {
  const { callback } = await open();
  callback.catch(() => {});
  const host = () => document.querySelector('[data-testid=vendor-website-host]')?.textContent;
  expect(host()).toBe('vendor.example');
  await act(async () => view.current?.onLoad?.('https://elsewhere.example/login'));
  expect(host()).toBe('elsewhere.example');
  await act(async () => view.current?.onNavigation?.(PAGE));
  expect(host()).toBe('elsewhere.example');
  await act(async () => Modal.hideAll());
});

test('another dialog only covers the page, and closing all dialogs cancels the sign-in', async () => {
  const { callback } = await open();
  const ended = vi.fn();
  callback.catch(({ message }) => ended(message));
  await act(async () => Modal.alert('Meanwhile'));
  expect(ended).not.toHaveBeenCalled();
  await act(async () => Modal.hideAll());
  expect(ended).toHaveBeenCalledWith('Sign in cancelled');
});

test("only a failure is shown, not the user's own cancellation, even if the plugin reports it", () => {
  const alert = vi.spyOn(Modal, 'alert').mockReturnValue(undefined);
  for (const message of ['Sign in cancelled', 'Authorization Cancelled by the user', 'Code expired']) {
    showSignInFailure(new Error(message), message);
  }
  expect(alert.mock.calls.map(([, words]) => words)).toEqual(['Code expired']);
  alert.mockRestore();
});
