// @vitest-environment happy-dom
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { useHandoffCode } from '@/components/signIn/useHandoffCode';
import { useHandoffScan } from '@/components/signIn/useHandoffScan';
import { setServerUrl } from '@/sync/server/serverConfig';
import { drawHook } from '@/utils/drawHook.fixture';
import { HANDOFF_QR_PREFIX, parseHandoffQr } from './loginHandoff';
import { QR_LOGIN_LIFETIME_MS } from './qrLogin';
import { serverByHand } from './serverByHand.fixture';

const { login, alert } = vi.hoisted(() => {
  vi.stubEnv('NORVO_PELLU_SERVER_URL', 'https://one.example');
  return { login: vi.fn(), alert: vi.fn() };
});
vi.mock('@/auth/AuthContext', () => ({ useAuth: () => ({ login }) }));
vi.mock('@/auth/tokenRefresh', () => ({ ensureFreshAccess: async () => 'token' }));
vi.mock('@/modal', () => ({ Modal: { alert } }));
vi.mock('@/platform/deviceName', () => ({ deviceName: () => 'n'.repeat(100) }));

beforeEach(() => {
  vi.resetAllMocks();
  setServerUrl(null);
});

const CODE = 'aB3'.repeat(11).slice(1);
const QR = HANDOFF_QR_PREFIX + CODE;

test('only the exact form of a code is read', () => {
  expect(parseHandoffQr(` ${QR}\n`)).toBe(CODE);
  for (const text of [QR.slice(0, -1), `${QR}x`, `${QR.slice(0, -1)}-`, QR.toUpperCase(), `${QR}&a=b`]) {
    expect(parseHandoffQr(text)).toBeNull();
  }
});

describe('the phone', () => {
  async function scan() {
    const server = serverByHand();
    const { results, unmount } = drawHook(useHandoffScan);
    onTestFinished(unmount);
    await server.press(() => [results[0]?.onScanned(QR), results[0]?.onScanned(QR)]);
    await server.answer({ state: 'requested' });
    return { ...server, unmount, waiting: () => results.at(-1)?.waiting };
  }

  test('claims the code with its request and waits, through failed polls, for the tokens', async () => {
    const { answer, fail, pass, requests } = await scan();
    await answer({ success: true });
    await pass(2000);
    await fail();
    await pass(2000);
    await answer({ state: 'authorized', accessToken: 'a' });
    const { publicKey, machineId } = requests[0]?.body ?? {};
    expect(requests[1]?.body).toEqual({ code: CODE, publicKey, deviceName: 'n'.repeat(80) });
    expect(login.mock.calls).toEqual([[expect.objectContaining({ accessToken: 'a' }), { machineId }]]);
  });

  test.each([
    [{ error: 'already_claimed' }, 409, 'Another device has already used this code'],
    [{ error: 'not_found' }, 404, 'This code has expired'],
    [{ error: 'constructor' }, 400, 'constructor'],
    [undefined, 500, 'http_500'],
    [{ success: true }, 200, 'This code has expired'],
  ])('ends after the answer %o (%i) to its claim, and silence, with "%s"', async (body, status, words) => {
    const { answer, pass, waiting } = await scan();
    await answer(body, status);
    await pass(QR_LOGIN_LIFETIME_MS + 20_000);
    expect(alert.mock.calls).toEqual([['Sign-in failed', words]]);
    expect(waiting()).toBe(false);
  });

  test.each(['server changed', 'page left'])('drops tokens that come after the %s', async (what) => {
    const { answer, pass, unmount } = await scan();
    await answer({ success: true });
    await pass(2000);
    if (what === 'page left') unmount();
    else setServerUrl('https://two.example');
    await answer({ state: 'authorized', accessToken: 'a' });
    expect(login).not.toHaveBeenCalled();
    expect(alert).not.toHaveBeenCalled();
  });
});

describe('the computer', () => {
  async function showClaim() {
    const server = serverByHand();
    const { results, unmount } = drawHook(useHandoffCode);
    onTestFinished(unmount);
    const shown = () => results.at(-1);
    await server.answer({ code: CODE });
    expect(shown()).toMatchObject({ state: 'waiting', qrData: QR });
    await server.pass(2000);
    await server.answer({ state: 'claimed', deviceName: 'Ada’s phone' });
    return { ...server, shown };
  }

  test('says that the phone is signed in only when the server took the approval', async () => {
    const { answer, fail, press, requests, shown } = await showClaim();
    for (const refuse of [() => answer({ error: 'expired' }, 410), fail]) {
      await press(() => shown()?.decide(true));
      await refuse();
      expect(shown()).toMatchObject({ state: 'claimed', deviceName: 'Ada’s phone', decision: 'failed' });
    }
    await press(() => [shown()?.decide(true), shown()?.decide(false)]);
    await answer({ success: true });
    expect(shown()?.state).toBe('approved');
    expect(requests.slice(2).map(({ body }) => body.approve)).toEqual([true, true, true]);
  });

  test('shows a new code after a rejection, whatever still arrives for the old one', async () => {
    const { answer, pass, press, shown } = await showClaim();
    await pass(2000);
    await press(() => shown()?.decide(false));
    await answer({ success: true });
    await answer({ code: '7'.repeat(32) });
    await answer({ state: 'claimed', deviceName: 'Ada’s phone' });
    expect(shown()).toMatchObject({ state: 'waiting', qrData: HANDOFF_QR_PREFIX + '7'.repeat(32) });
  });

  test('treats an unreadable status as expired, and a malformed code as a failure', async () => {
    const { answer, pass, press, shown } = await showClaim();
    await pass(2000);
    await answer({ state: 'waiting' }, 404);
    expect(shown()?.state).toBe('expired');
    await press(() => shown()?.restart());
    await answer({ code: 'short' });
    expect(shown()).toMatchObject({ state: 'error', qrData: undefined });
  });
});
