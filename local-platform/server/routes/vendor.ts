/**
 * Simulates a vendor of models whose subscription a machine may use: the page on which the user allows that, and the
 * tokens.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { escaped, htmlPage } from '../htmlPage';
import { checked, json, Refusal, type Route } from '../http';
import { isLoopbackOrigin } from '../origins';

/**
 * The redirect carries the code, so only addresses on this device are accepted as its target.
 */
const AttemptSchema = z.object({
  redirect_uri: z.url().refine((address) => isLoopbackOrigin(new URL(address).origin), 'not on this device'),
  state: z.string().min(1),
});
/**
 * The hidden fields come back through the browser, so the POST checks the address and the state
 * again and doesn't rely on the earlier GET.
 */
const FormSchema = AttemptSchema.extend({ action: z.enum(['allow', 'deny']) });

export function vendorRoutes(): Route[] {
  // Codes that were issued but not exchanged yet. Allowing adds one and the token route removes
  // it. They live in memory only, so a restart makes open codes invalid.
  const codes = new Set<string>();
  return [
    {
      method: 'GET',
      path: '/vendor/authorize',
      open: ({ query }) => {
        const { redirect_uri, state } = checked(AttemptSchema, Object.fromEntries(query));
        return htmlPage(
          'Share your subscription?',
          `<p>This page stands in for the vendor’s. The agents on your computer ask to use your subscription.</p>
<form method="post" action="/vendor/authorize">
  <input type="hidden" name="redirect_uri" value="${escaped(redirect_uri)}">
  <input type="hidden" name="state" value="${escaped(state)}">
  <button name="action" value="allow" class="primary">Allow</button>
  <button name="action" value="deny" class="quiet">Deny access</button>
</form>`,
        );
      },
    },
    {
      method: 'POST',
      path: '/vendor/authorize',
      open: ({ body }) => {
        const { redirect_uri, state, action } = checked(FormSchema, body);
        // The state goes back unchanged whether the user allows or denies, so that the agent can
        // match the answer to its attempt.
        const answer = new URLSearchParams({ state });
        if (action === 'allow') {
          const code = randomBytes(18).toString('base64url');
          codes.add(code);
          answer.set('code', code);
        } else {
          answer.set('error', 'access_denied');
        }
        // Status 303 makes the browser fetch the target with GET, although the form was sent with
        // POST.
        return { status: 303, headers: { Location: `${redirect_uri}?${answer}` } };
      },
    },
    {
      method: 'POST',
      path: '/vendor/token',
      open: ({ body }) => {
        const { code } = checked(z.object({ code: z.string() }), body);
        // `delete` returns true only if the code was there, so checking and using it up are one
        // step. A second exchange of the same code is refused.
        if (!codes.delete(code)) throw new Refusal(400, { error: 'The code is not valid any more' });
        return json({ token: randomBytes(24).toString('base64url') });
      },
    },
    {
      // With a real vendor, nothing answers at this address. Only browsers get here: on phones, the app stops the
      // navigation before.
      method: 'GET',
      path: '/auth/callback',
      // The server doesn't read the code or the state here. They stay in the browser's address
      // bar, and the button copies the whole address with them.
      open: () =>
        htmlPage(
          'Back to the app',
          `<p>Copy the address of this page and paste it into the app, which waits for it.</p>
<button class="primary" onclick="navigator.clipboard.writeText(location.href).then(() => { this.textContent = 'Copied' })">Copy the address</button>`,
        ),
    },
  ];
}
