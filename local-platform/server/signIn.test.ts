/*
 * Checks over HTTP how accounts are registered and opened, how refresh tokens are renewed and
 * refused, and how a browser signs in through the server's own page. The tests share one platform,
 * started before the first and ended after the last, so accounts and tokens made by one test are
 * still there in the next. Requests go out without a token unless a test passes one.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startTestPlatform, type TestPlatform } from './testPlatform';

let running: TestPlatform;

beforeAll(async () => {
  running = await startTestPlatform();
});
afterAll(() => running.end());

/**
 * The explicit null matters: with undefined, `request` would sign in first and send that token.
 */
const post = (path: string, body: unknown) => running.request('POST', path, body, null);

test('an account is made, found and opened by its e-mail address', async () => {
  const credentials = { email: 'New@Example.org', password: 'long enough' };
  expect((await post('/v1/auth/check-email', credentials)).body).toEqual({
    exists: false,
    hasPassword: false,
  });
  const tokens = (await post('/v1/auth/register', credentials)).body as {
    accessToken: string;
    userId: string;
  };
  const profile = await running.request('GET', '/v1/account/profile', undefined, tokens.accessToken);
  expect(profile.body).toMatchObject({ id: tokens.userId, email: 'new@example.org', hasPassword: true });

  expect((await post('/v1/auth/register', credentials)).status).toBe(409);
  expect((await post('/v1/auth/login', { ...credentials, password: 'other one' })).status).toBe(401);
  // The address was registered with capitals and is now sent in lower case after a space, so both
  // differences must be evened out before the lookup.
  expect((await post('/v1/auth/login', { ...credentials, email: ' new@example.org' })).status).toBe(200);
  expect((await running.request('GET', '/v1/machines', undefined, tokens.accessToken)).body).toEqual([]);
});

describe('renewing tokens', () => {
  // Puts the status beside the fields of the body, so that a refusal can be compared as a whole.
  const renew = async (refreshToken: unknown, machineId?: string) => {
    const { status, body } = await post('/v1/auth/refresh', { refreshToken, machineId });
    return { status, ...(body as { refreshToken: string; error?: string }) };
  };
  const signIn = async () => {
    const { email, password } = running.platform.account;
    const { body } = await post('/v1/auth/login', { email, password, machineId: 'phone' });
    return (body as { refreshToken: string }).refreshToken;
  };

  // The answer to the first renewal is dropped, as if lost, and `first` still works again. Only
  // renewing with `second.refreshToken` revokes `first`, because that record names `first` as the
  // token it replaces.
  test('a token is valid until its replacement is used, so that a lost answer signs nobody out', async () => {
    const first = await signIn();
    await renew(first, 'phone');
    const second = await renew(first, 'phone');
    expect(second.status).toBe(200);
    expect((await renew(second.refreshToken, 'phone')).status).toBe(200);
    expect(await renew(first, 'phone')).toEqual({ status: 401, error: 'refresh_token_revoked' });
  });

  test('each refusal has an error code', async () => {
    // JSON leaves out undefined, so the server receives a body without a `refreshToken`.
    expect(await renew(undefined)).toEqual({ status: 401, error: 'refresh_token_invalid' });
    expect(await renew('made up')).toEqual({ status: 401, error: 'refresh_token_not_found' });
    const token = await signIn();
    // The token was issued to "phone". A refusal neither issues nor revokes anything, so the next
    // line can renew the same token; naming no machine skips the comparison.
    expect(await renew(token, 'laptop')).toEqual({ status: 401, error: 'refresh_token_mismatch' });
    expect((await renew(token)).status).toBe(200);
  });
});

test("the server's page sends a browser back to the app with a code that can be exchanged for tokens once", async () => {
  const { url, account } = running.platform;
  // The state would break out of an HTML attribute if the page didn't escape it, yet it must come
  // back unchanged in the redirect.
  const attempt = { client_id: 'norvo-web', redirect_uri: `${url}/oauth/callback`, state: '"><b>' };
  const open = (query: Record<string, string>) =>
    fetch(`${url}/oauth/authorize?${new URLSearchParams(query)}`);
  const page = await (await open(attempt)).text();
  expect(page).toContain('name="password"');
  expect(page).not.toContain('<b>');
  expect((await open({ ...attempt, redirect_uri: 'https://example.org/oauth/callback' })).status).toBe(400);

  const submit = (password: string) =>
    fetch(`${url}/oauth/authorize`, {
      method: 'POST',
      redirect: 'manual',
      body: new URLSearchParams({ ...attempt, email: account.email, password, action: 'sign-in' }),
    });
  // A wrong password also answers with a redirect, whose address may be relative, hence the base
  // `url`. The successful one below must be absolute, since it is parsed without a base.
  const retry = (await submit('wrong')).headers.get('location') ?? '';
  expect(await (await fetch(new URL(retry, url))).text()).toContain('Wrong e-mail address or password.');
  const back = new URL((await submit(account.password)).headers.get('location') ?? '');
  expect(back.searchParams.get('state')).toBe(attempt.state);

  const exchange = {
    code: back.searchParams.get('code'),
    client_id: attempt.client_id,
    redirect_uri: attempt.redirect_uri,
    grant_type: 'authorization_code',
  };
  expect((await post('/v1/oauth/token', exchange)).body).toMatchObject({ userId: account.userId });
  expect((await post('/v1/oauth/token', exchange)).status).toBe(400);
});
