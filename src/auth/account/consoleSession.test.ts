// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { adoptConsoleSession, readCookie, readLandingSession } from './consoleSession';

const SITE = 'https://site.test';
const CONSENT = '/v1/oauth/authorize/consent';
const REFRESH = '/v1/auth/refresh';
const TOKEN = '/v1/oauth/token';
const GRANTED = [200, '{"redirectTo":"/oauth/callback?code=abc&state=console-handoff"}'] as const;

/** Stubs the site. Returns its requests as they come: each path with the token or the code that it carried. */
function site(landing: Record<string, string>, answers: readonly (readonly [number, string])[]): string[] {
  for (const [name, token] of Object.entries(landing)) localStorage.setItem(`norvo.landing.${name}`, token);
  const requests: string[] = [];
  vi.stubGlobal(
    'fetch',
    async (url: string, { headers, body }: { headers: Record<string, string>; body: string }) => {
      const { refreshToken, code } = JSON.parse(body);
      const [status, text] = answers[requests.length] ?? [];
      requests.push(`${url.replace(SITE, '')} ${headers.Authorization ?? refreshToken ?? code}`);
      return new Response(text, { status });
    },
  );
  return requests;
}

afterEach(() => {
  localStorage.clear();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('a refused token is renewed once, and nothing new is written to the page', async () => {
  const requests = site({ token: 'old', refreshToken: 'refresh' }, [
    [401, ''],
    [200, '{"accessToken":"new","refreshToken":"newer"}'],
    GRANTED,
    [200, '{"accessToken":"of the app"}'],
  ]);
  expect(await adoptConsoleSession(SITE)).toMatchObject({
    kind: 'adopted',
    payload: { accessToken: 'of the app' },
  });
  expect(requests).toEqual([
    `${CONSENT} Bearer old`,
    `${REFRESH} refresh`,
    `${CONSENT} Bearer new`,
    `${TOKEN} abc`,
  ]);
  expect(readLandingSession()).toEqual({ accessToken: 'old', refreshToken: 'refresh' });
});

test.each([
  [{}, [], undefined],
  [{ token: 'a' }, [[403, '']], undefined],
  [{ refreshToken: 'r' }, [[401, '{"accessToken":"no"}']], undefined],
  [{ token: 'a' }, [[500, 'x'.repeat(300)]], `consent 500 ${'x'.repeat(200)}`],
  [{ token: 'a' }, [[200, '{}']], 'consent response carried no authorization code'],
  [{ token: 'a' }, [GRANTED, [400, 'used']], 'token exchange 400 used'],
  [{ token: 'a' }, [GRANTED, [200, '{}']], 'token exchange returned no access token'],
] as const)('%j is not adopted (case %#)', async (landing, answers, reason) => {
  const requests = site(landing, answers);
  expect(await adoptConsoleSession(SITE)).toEqual(reason ? { kind: 'failed', reason } : { kind: 'none' });
  expect(requests).toHaveLength(answers.length);
});

test('a cookie serves where the storage has no token', () => {
  localStorage.setItem('norvo.landing.token', 'null');
  vi.spyOn(document, 'cookie', 'get').mockReturnValue('xnorvo_landing_token=no; norvo_landing_token=%20a%3D');
  expect(readLandingSession()).toEqual({ accessToken: 'a=', refreshToken: '' });
  expect(readCookie('a b', 'a%20b=%E0; a%20b=second')).toBe('');
});
