/** Signing in on a page of the server: the page sends the browser back to the app with a code, worth one pair of tokens. */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { PASSWORD_MIN_LENGTH } from '../accounts';
import { checked, json, Refusal, type Reply, type Route } from '../http';
import { isLoopbackOrigin } from '../origins';
import type { Services } from '../services';

const AttemptSchema = z.object({
  client_id: z.string(),
  redirect_uri: z.string().refine(isAppAddress, 'not an address of the app'),
  state: z.string().min(1),
});
const FormSchema = AttemptSchema.extend({
  email: z.string().trim().min(1),
  password: z.string(),
  action: z.enum(['sign-in', 'sign-up']),
});
const ExchangeSchema = AttemptSchema.omit({ state: true }).extend({
  code: z.string(),
  grant_type: z.literal('authorization_code'),
  machineId: z.string().optional(),
});

type Attempt = z.infer<typeof AttemptSchema>;

const APP_LINK = 'norvo://auth/callback';
const CODE_LIFE_MS = 60_000;

export function browserSignInRoutes({ accounts, tokens }: Services): Route[] {
  const codes = new Map<
    string,
    { userId: string; clientId: string; redirectUri: string; expiresAt: number }
  >();

  return [
    {
      method: 'GET',
      path: '/oauth/authorize',
      open: ({ query }) => page(checked(AttemptSchema, Object.fromEntries(query))),
    },
    {
      method: 'POST',
      path: '/oauth/authorize',
      open: async ({ body }) => {
        const { email, password, action, ...attempt } = checked(FormSchema, body);
        const signUp = action === 'sign-up';
        if (signUp && password.length < PASSWORD_MIN_LENGTH) {
          return page(attempt, email, `Use at least ${PASSWORD_MIN_LENGTH} characters.`);
        }
        const account = await (signUp ? accounts.create(email, password) : accounts.signIn(email, password));
        if (!account) {
          return page(
            attempt,
            email,
            signUp ? 'That address already has an account.' : 'Wrong e-mail address or password.',
          );
        }

        const code = randomBytes(24).toString('base64url');
        const { client_id: clientId, redirect_uri: redirectUri, state } = attempt;
        codes.set(code, {
          userId: account.userId,
          clientId,
          redirectUri,
          expiresAt: Date.now() + CODE_LIFE_MS,
        });
        return {
          status: 303,
          headers: { Location: `${redirectUri}?${new URLSearchParams({ code, state })}` },
        };
      },
    },
    {
      method: 'POST',
      path: '/v1/oauth/token',
      open: ({ body }) => {
        const { code, client_id, redirect_uri, machineId } = checked(ExchangeSchema, body);
        const grant = codes.get(code);
        codes.delete(code);
        const valid =
          grant &&
          grant.clientId === client_id &&
          grant.redirectUri === redirect_uri &&
          grant.expiresAt > Date.now();
        if (!valid) throw new Refusal(400, { error: 'The sign-in code is not valid any more' });
        return json(tokens.issue(grant.userId, machineId));
      },
    },
  ];
}

function isAppAddress(address: string): boolean {
  if (address === APP_LINK) return true;
  if (!URL.canParse(address)) return false;
  const { origin, pathname, search } = new URL(address);
  return isLoopbackOrigin(origin) && pathname.endsWith('/callback') && search === '';
}

function page(attempt: Attempt, email = '', problem = ''): Reply {
  const hidden = Object.entries(attempt)
    .map(([name, value]) => `<input type="hidden" name="${name}" value="${escaped(value)}">`)
    .join('');
  return {
    status: problem ? 401 : 200,
    headers: { 'Content-Type': 'text/html; charset=utf-8', 'X-Frame-Options': 'DENY' },
    body: `<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width">
<title>Sign in</title>
<style>
  :root { color-scheme: light dark; font: 16px system-ui, sans-serif; }
  body { min-height: 90vh; display: grid; place-content: center; }
  form { display: grid; gap: 12px; width: min(320px, 90vw); }
  input, button { font: inherit; padding: 10px 12px; }
  p { margin: 0; }
</style>
<form method="post" action="/oauth/authorize">
  <h1>Sign in</h1>
  ${hidden}
  <label for="email">E-mail</label>
  <input id="email" name="email" type="email" value="${escaped(email)}" autocomplete="username" required autofocus>
  <label for="password">Password</label>
  <input id="password" name="password" type="password" autocomplete="current-password" required>
  <p role="alert">${problem}</p>
  <button name="action" value="sign-in">Sign in</button>
  <button name="action" value="sign-up">Create an account</button>
</form>`,
  };
}

function escaped(text: string): string {
  return text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
}
