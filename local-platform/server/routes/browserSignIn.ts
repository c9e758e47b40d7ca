/**
 * Sign-in on a page of the server. The page sends the browser back to the app with a code, which can be exchanged once
 * for tokens.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { PASSWORD_MIN_LENGTH } from '../accounts';
import { escaped, htmlPage } from '../htmlPage';
import { type ApiRequest, checked, json, Refusal, type Reply, type Route } from '../http';
import { isLoopbackOrigin } from '../origins';
import type { Services } from '../services';

/**
 * Runs the authorization code flow of a browser sign-in. The form page carries the attempt along
 * in hidden fields, and its answer either leads back to the form with a problem or on to the app's
 * address with a fresh code. The app then exchanges the code for tokens, naming the same client
 * and address as before. The codes live in a map in memory that the granting and the exchanging
 * routes share, so a restart voids those not yet exchanged. The state of the attempt is handed
 * back unchanged on each way to the app.
 */
const AttemptSchema = z.object({
  client_id: z.string(),
  redirect_uri: z.string().refine(isAppAddress, 'not an address of the app'),
  state: z.string().min(1),
  provider: z.string().optional(),
});
/**
 * The e-mail address may be empty only when access is denied, because that button skips the
 * browser's own validation of the form.
 */
const FormSchema = AttemptSchema.extend({
  email: z.string().trim(),
  password: z.string(),
  action: z.enum(['sign-in', 'sign-up', 'deny']),
}).refine(({ email, action }) => email !== '' || action === 'deny', 'an e-mail address is needed');
/**
 * The exchange repeats the client and the address of the attempt but not its state, which the app
 * compares on its own side.
 */
const ExchangeSchema = AttemptSchema.omit({ state: true, provider: true }).extend({
  code: z.string(),
  grant_type: z.literal('authorization_code'),
  machineId: z.string().optional(),
});

type Attempt = z.infer<typeof AttemptSchema>;

const PROBLEMS = {
  short: `Use at least ${PASSWORD_MIN_LENGTH} characters.`,
  taken: 'That address already has an account.',
  wrong: 'Wrong e-mail address or password.',
};
type Problem = keyof typeof PROBLEMS;

/** What the form shows after an attempt that failed. */
const RetrySchema = z.object({
  email: z.string().default(''),
  problem: z.enum(['short', 'taken', 'wrong']).optional().catch(undefined),
});

const APP_LINK = 'norvo://auth/callback';
/**
 * A code has to last only for the redirect and the request that follows it, so a minute is enough.
 */
const CODE_LIFE_MS = 60_000;

export function browserSignInRoutes({ accounts, connections, tokens }: Services): Route[] {
  const codes = new Map<
    string,
    { userId: string; clientId: string; redirectUri: string; expiresAt: number }
  >();

  /** Returns the address that leads the browser back to the app. */
  const grant = (attempt: Attempt, userId: string): string => {
    // 24 random bytes give 32 characters of base64url without padding, which need no escaping in
    // an address.
    const code = randomBytes(24).toString('base64url');
    const { client_id: clientId, redirect_uri: redirectUri } = attempt;
    // The client and the address are kept with the code, so that the exchange can tell whether it
    // comes from the attempt that was granted.
    codes.set(code, { userId, clientId, redirectUri, expiresAt: Date.now() + CODE_LIFE_MS });
    return wayBack(attempt, { code });
  };
  // The same query holds the attempt and, after a failure, the e-mail address and the problem to
  // show. An unknown problem is dropped instead of failing the request, whereas a bad attempt is
  // refused.
  const showForm = ({ query }: ApiRequest) => {
    const fields = Object.fromEntries(query);
    return signInPage(checked(AttemptSchema, fields), checked(RetrySchema, fields));
  };

  return [
    { method: 'GET', path: '/oauth/authorize', open: showForm },
    { method: 'GET', path: '/v1/oauth/provider/start', open: showForm },
    {
      // For users who are already signed in on the server's own pages.
      method: 'POST',
      path: '/v1/oauth/authorize/consent',
      // The address is returned as data and not as a redirect, so the page that sent the request
      // has to go there itself.
      signedIn: ({ body }, userId) => json({ redirectTo: grant(checked(AttemptSchema, body), userId) }),
    },
    {
      method: 'POST',
      path: '/oauth/authorize',
      open: async ({ body }) => {
        // What remains after taking out the form's own fields is the attempt, ready to be passed
        // on as a whole.
        const { email, password, action, ...attempt } = checked(FormSchema, body);
        // A denial is answered before any account is looked up or created, so the typed address
        // and password play no part in it.
        if (action === 'deny') return redirect(wayBack(attempt, { error: 'access_denied' }));
        const signUp = action === 'sign-up';
        // An answer without a redirect would have the browser's Back ask whether to send the form again.
        const retry = (problem: Problem) =>
          redirect(`/oauth/authorize?${new URLSearchParams({ ...attempt, email, problem })}`);
        // The length counts only for a new account. A short password at sign-in is simply tried,
        // and fails as a wrong one.
        if (signUp && password.length < PASSWORD_MIN_LENGTH) return retry('short');
        const account = await (signUp ? accounts.create(email, password) : accounts.signIn(email, password));
        if (!account) return retry(signUp ? 'taken' : 'wrong');
        // Whoever signs in with a provider has an account there.
        const { provider } = attempt;
        // The provider is free text from the address, so just the two names that are handled here
        // lead to a connection. Any other provider still signs the user in.
        if (provider === 'github' || provider === 'apple') connections.connect(account.userId, provider);
        return redirect(grant(attempt, account.userId));
      },
    },
    {
      method: 'POST',
      path: '/v1/oauth/token',
      open: ({ body }) => {
        const { code, client_id, redirect_uri, machineId } = checked(ExchangeSchema, body);
        const granted = codes.get(code);
        // The code is removed before it is checked, so even an exchange that fails uses it up and
        // a second try can't succeed.
        codes.delete(code);
        // An unknown code, another client, another address and a code past its minute all end in
        // the same refusal, which doesn't tell the caller which one it was.
        const valid =
          granted &&
          granted.clientId === client_id &&
          granted.redirectUri === redirect_uri &&
          granted.expiresAt > Date.now();
        if (!valid) throw new Refusal(400, { error: 'The sign-in code is not valid any more' });
        return json(tokens.issue(granted.userId, machineId));
      },
    },
  ];
}

function wayBack({ redirect_uri, state }: Attempt, answer: Record<string, string>): string {
  return `${redirect_uri}?${new URLSearchParams({ ...answer, state })}`;
}

/**
 * Status 303 makes the browser fetch the new address with GET, even though the form was sent with
 * POST.
 */
function redirect(address: string): Reply {
  return { status: 303, headers: { Location: address } };
}

/**
 * Limits where a code may be sent: to the app's own link, or to a loopback address whose path ends
 * in /callback. A native app can listen at any port there, so the port isn't fixed. The schema at
 * the top can refer to this function because function declarations are hoisted.
 */
function isAppAddress(address: string): boolean {
  if (address === APP_LINK) return true;
  // The URL constructor throws on text that it can't parse, so this turns such input into a plain
  // refusal by the schema.
  if (!URL.canParse(address)) return false;
  const { origin, pathname, search } = new URL(address);
  return isLoopbackOrigin(origin) && pathname.endsWith('/callback') && search === '';
}

/**
 * The attempt goes into hidden fields, so that the form can post it back and the server needs no
 * memory of open forms. Values from the address are escaped, and a problem is shown by its fixed
 * text.
 */
function signInPage(attempt: Attempt, { email, problem }: z.infer<typeof RetrySchema>): Reply {
  const hidden = Object.entries(attempt)
    .map(([name, value]) => `<input type="hidden" name="${name}" value="${escaped(value)}">`)
    .join('');
  const hint = attempt.provider
    ? `This page stands in for the provider “${escaped(attempt.provider)}”. Use an account of the local platform.`
    : 'The app asks for access to your account.';
  const form = `<p>${hint}</p>
<form method="post" action="/oauth/authorize">
  ${hidden}
  <label for="email">Email</label>
  <input id="email" name="email" type="email" value="${escaped(email)}" autocomplete="username" required ${email ? '' : 'autofocus'}>
  <label for="password">Password</label>
  <input id="password" name="password" type="password" autocomplete="current-password" required ${email ? 'autofocus' : ''}>
  <p role="alert">${problem ? PROBLEMS[problem] : ''}</p>
  <button name="action" value="sign-in" class="primary">Sign in</button>
  <button name="action" value="sign-up">Create an account</button>
  <button name="action" value="deny" class="quiet" formnovalidate>Deny access</button>
</form>
<p>A new account has no computer yet. Rent one in the app, or connect <a href="/computer" target="_blank">the one that waits here</a>.</p>`;
  return htmlPage('Sign in', form);
}
