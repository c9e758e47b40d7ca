// @vitest-environment happy-dom
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { serverByHand } from '@/auth/account/serverByHand.fixture';
import { getServerUrl, setServerUrl } from '@/sync/server/serverConfig';
import { drawHook } from '@/utils/drawHook.fixture';
import { useMobileLogin } from './useMobileLogin';

const { login, alert, trackEvent, openExternalUrl, privateDeployment } = vi.hoisted(() => {
  vi.stubEnv('NORVO_PELLU_SERVER_URL', 'https://one.example');
  return {
    login: vi.fn(async () => {}),
    alert: vi.fn(),
    trackEvent: vi.fn(),
    openExternalUrl: vi.fn(),
    privateDeployment: vi.fn(() => false),
  };
});
vi.mock('@/auth/AuthContext', () => ({ useAuth: () => ({ login }) }));
vi.mock('@/modal', () => ({ Modal: { alert } }));
vi.mock('@/track/tracking', () => ({ trackEvent, describeError: String }));
vi.mock('@/utils/openExternalUrl', () => ({ openExternalUrl }));
vi.mock('@/platform/runningApp', async (original) => ({ ...(await original()), pageOrigin: () => null }));
vi.mock('@/platform/signInBrowser', async (original) => ({
  ...(await original()),
  openSignInBrowser: async () => ({ type: 'cancel' }),
}));
vi.mock('@/config/editionFeatures', async (original) => ({ ...(await original()), privateDeployment }));

beforeEach(() => {
  vi.resetAllMocks();
  setServerUrl(null);
});

const KNOWN = { exists: true, hasPassword: true };

async function openPage(email = 'ada@example.org') {
  const server = serverByHand();
  const { results, unmount } = drawHook(useMobileLogin);
  onTestFinished(unmount);
  const form = () => results.at(-1) as ReturnType<typeof useMobileLogin>;
  const submit = () => server.press(() => form().submit());
  await server.press(() => form().changeEmail(email));
  const typePassword = async (account: object, password = 'eight ch') => {
    await submit();
    await server.answer(account);
    await server.press(() => form().setPassword(password));
  };
  return { ...server, form, submit, typePassword };
}

test.each([
  [KNOWN, 'password'],
  [{ exists: false, hasPassword: false }, 'register'],
  [{ exists: true, hasPassword: false }, 'social'],
  [{ exists: true }, 'email'],
])('the answer %o to an address leads to the step "%s"', async (account, step) => {
  const { form, submit, answer, requests } = await openPage(' ada＠example。org ');
  await submit();
  await answer(account);
  expect(requests.map(({ body }) => body)).toEqual([{ email: 'ada@example.org' }]);
  expect(form()).toMatchObject({ step, email: 'ada@example.org', busyAction: null });
  expect(alert.mock.calls).toEqual(
    step === 'email' ? [['Cannot continue', 'Checking the email failed (HTTP 200)']] : [],
  );
});

test('a password needs eight characters, is submitted only once at a time, and stays after a refusal', async () => {
  const { form, submit, answer, press, requests, typePassword } = await openPage();
  await typePassword(KNOWN, '7 chars');
  await submit();
  expect(requests).toHaveLength(1);

  await press(() => form().setPassword('eight ch'));
  await press(() => [form().submit(), form().submit()]);
  expect(requests).toHaveLength(2);
  await answer({ error: 'Unauthorized', message: 'Wrong password' }, 401);
  expect(form()).toMatchObject({ step: 'password', password: 'eight ch', error: 'Wrong password' });

  await submit();
  await answer({ token: 'a', expiresIn: '7200' });
  expect(login.mock.calls).toEqual([
    [{ accessToken: 'a', refreshToken: '', expiresIn: 7200, refreshExpiresIn: 5_184_000, userId: '' }],
  ]);
  expect(trackEvent.mock.calls.map(([{ name, ok }]) => [name, ok])).toEqual([
    ['auth.login', false],
    ['auth.login', true],
  ]);
});

test('a sign-in that fails after the account was made is not called a failed registration', async () => {
  const { form, submit, answer, typePassword } = await openPage();
  await typePassword({ exists: false, hasPassword: false });
  await submit();
  await answer({ error: 'Too common' }, 400);

  login.mockRejectedValue(new Error('Disk full'));
  await submit();
  await answer({ accessToken: 'a' });
  expect(alert.mock.calls.map(([title]) => title)).toEqual([
    'Registration failed',
    'Check your inbox',
    'Sign-in failed',
  ]);
  expect(form()).toMatchObject({ step: 'password', password: 'eight ch', error: 'Disk full' });
});

test('a sign-in browser that the user closes is a failed sign-in', async () => {
  const { form, press, pass } = await openPage();
  await press(() => form().signInWithGoogle());
  await pass(2000);
  expect(alert.mock.calls).toEqual([['Sign-in failed', 'Sign-in cancelled']]);
  expect(form()).toMatchObject({ error: { key: 'loginCancelled' }, busyAction: null });
});

test.each([
  ['tokens', KNOWN, { accessToken: 'a' }, 200],
  ['tokens of a new account', { exists: false, hasPassword: false }, { accessToken: 'a' }, 200],
  ['refusals', KNOWN, { error: 'No' }, 401],
])('%s of the previous server are silently dropped', async (_, account, late, status) => {
  const { form, submit, answer, press, typePassword } = await openPage();
  await typePassword(account);
  await submit();
  await press(() => setServerUrl('https://two.example'));
  await answer(late, status);
  expect(login).not.toHaveBeenCalled();
  expect(alert).not.toHaveBeenCalled();
  expect(form()).toMatchObject({ error: null, busyAction: null });
});

test('a server change in another window cancels the sign-in too', async () => {
  const { submit, answer, typePassword } = await openPage();
  await typePassword(KNOWN);
  await submit();
  dispatchEvent(new StorageEvent('storage', { key: 'server-config/custom-server-url' }));
  await answer({ accessToken: 'a' });
  expect(login).not.toHaveBeenCalled();
});

test('a change of server, which mounts the form anew, keeps the typed email', async () => {
  const { press } = await openPage('ada@');
  await press(() => setServerUrl('https://two.example'));
  const { results, unmount } = drawHook(useMobileLogin);
  onTestFinished(unmount);
  expect(results.at(-1)).toMatchObject({ email: 'ada@', step: 'email' });
});

test('no password is sent to a server that the address field no longer names', async () => {
  privateDeployment.mockReturnValue(true);
  const { form, submit, answer, fail, press, requests, typePassword } = await openPage();
  await typePassword(KNOWN);
  await press(() => form().server.setDraft('https://two.example//'));

  await submit();
  expect(form().locked).toBe(true);
  await submit();
  await fail();
  expect(form().server.error).toEqual({ key: 'i18nAuth.serverConnectError' });

  await submit();
  await answer(undefined, 404);
  expect([getServerUrl(), form().server.draft]).toEqual(['https://two.example', 'https://two.example']);
  await submit();
  expect(requests.slice(1).map(({ url }) => url)).toEqual([
    'https://two.example/public/client-config',
    'https://two.example/public/client-config',
    'https://two.example/v1/auth/login',
  ]);
});

test("a forgotten password opens the server's page, but a private deployment sends an e-mail", async () => {
  const { form, answer, press, requests } = await openPage('a+b@example.org');
  await press(() => form().forgotPassword());
  expect(openExternalUrl.mock.calls).toEqual([
    ['https://one.example/reset-password?email=a%2Bb%40example.org'],
  ]);
  expect(requests).toEqual([]);

  privateDeployment.mockReturnValue(true);
  await press(() => form().forgotPassword());
  await answer(undefined);
  expect(requests[0]?.headers.get('Accept-Language')).toBe('en');
  expect(form().notice).toBe('passwordResetEmailSent');
});
