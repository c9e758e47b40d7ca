/**
 * The page at /computer simulates a computer on which the host was just installed. It shows the link with which the
 * computer asks to join an account. Once the app has accepted the link, the computer belongs to that account.
 *
 * The page also stands for the screen of every computer without the desktop app: there, the user enters the code of a
 * device that wants to use the computer's vault.
 */
import { z } from 'zod';
import { htmlPage } from '../htmlPage';
import { checked, json, type Route } from '../http';
import { refuseOtherPages } from '../origins';
import type { Services } from '../services';

/**
 * Serves a page that plays a computer, together with the routes its script needs. One loop of the
 * script asks the device sign-in for approval and, once it has an access token, adds a computer to
 * that account. The other loop fetches the open vault pairings of the computers without the
 * desktop app and shows the first of them. The code that the user enters goes back through the
 * server to the computer concerned, which decides on it. The pairing routes require no account and
 * check the origin of the request instead.
 */
const LINK_PREFIX = 'pellu://terminal?';
/**
 * Both loops wait this long after an answer before they ask again, so a slow answer never leads to
 * overlapping requests.
 */
const POLL_MS = 1000;

/**
 * A failed poll counts as an empty answer and is repeated, an expired request gets new keys and a
 * new link, and an authorized one ends the first loop. The link carries the key in base64url
 * without padding, while the poll sends it in plain base64. A pairing is redrawn only when its id
 * changes, as otherwise each poll would wipe the digits being typed. The text is a template
 * literal, so a backslash meant for the script has to be doubled.
 */
const CONTENT = `<div id="offer">
<p>It has no account yet. In the app choose “Connect your own computer” and paste this link:</p>
<form>
  <input id="link" aria-label="Connection link" readonly>
  <button id="copy" class="primary">Copy the link</button>
</form>
</div>
<p id="state" role="status">Waiting for the app…</p>
<form id="pairing" hidden>
  <label for="code" id="device"></label>
  <input id="code" inputmode="numeric" autocomplete="off" placeholder="000000" required>
  <button class="primary">Approve</button>
  <button class="quiet" type="button" id="decline">Decline</button>
</form>
<script>
const link = document.getElementById('link');
const copy = document.getElementById('copy');
const state = document.getElementById('state');
const base64 = (bytes) => btoa(String.fromCharCode(...bytes));
const random = () => base64(crypto.getRandomValues(new Uint8Array(32)));
const post = async (path, body, token) => {
  const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: 'Bearer ' + token }) };
  return (await fetch(path, { method: 'POST', headers, body: JSON.stringify(body) })).json();
};
const again = (run) => setTimeout(run, ${POLL_MS});

let request;
const ask = () => {
  request = { publicKey: random(), pollSecret: random() };
  link.value = '${LINK_PREFIX}' + request.publicKey.replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '');
};
const poll = async () => {
  const answer = await post('/v1/auth/account/request', request).catch(() => ({}));
  if (answer.state === 'authorized') {
    const { name } = await post('/v1/connected-computers', {}, answer.accessToken);
    state.textContent = 'Connected as “' + name + '”. Its agent waits for you in the app.';
    document.getElementById('offer').hidden = true;
    return;
  }
  if (answer.state === 'expired') ask();
  again(poll);
};

const pairing = document.getElementById('pairing');
const code = document.getElementById('code');
let shown;
const show = (request) => {
  if (request?.pairId === shown?.pairId) return;
  shown = request;
  pairing.hidden = !request;
  if (!request) return;
  document.getElementById('device').textContent =
    '“' + request.deviceName + '” wants to use the passwords of “' + request.computer + '”. Enter the code that it shows:';
  code.value = '';
  code.focus();
};
const watchPairings = async () => {
  const requests = await fetch('/v1/computer-pairings').then((answer) => answer.json()).catch(() => []);
  show(requests[0]);
  again(watchPairings);
};
const decide = async (approve) => {
  const { machineId, pairId } = shown;
  const answer = await post('/v1/computer-pairings', { machineId, pairId, sas: code.value.replace(/\\D/g, ''), approve });
  state.textContent = answer.error ?? (approve ? 'Approved.' : 'Declined.');
  show();
};
pairing.onsubmit = (event) => {
  event.preventDefault();
  decide(true);
};
document.getElementById('decline').onclick = () => decide(false);

link.onfocus = () => link.select();
document.forms[0].onsubmit = (event) => {
  event.preventDefault();
  link.select();
  navigator.clipboard.writeText(link.value).then(() => { copy.textContent = 'Copied'; });
};
ask();
poll();
watchPairings();
</script>`;

/**
 * Only the id and the device's name are taken from a computer's answer. Zod drops the other
 * fields, so they don't reach the page.
 */
const PendingSchema = z.object({
  data: z.object({ pending: z.array(z.object({ pairId: z.string(), deviceName: z.string() })) }),
});
/**
 * The code is text, so that leading zeros survive. It may be empty, because declining needs no
 * code.
 */
const DecisionSchema = z.object({
  machineId: z.string(),
  pairId: z.string(),
  sas: z.string(),
  approve: z.boolean(),
});

export function connectComputerRoutes({ machines }: Services): Route[] {
  return [
    { method: 'GET', path: '/computer', open: () => htmlPage('A new computer', CONTENT) },
    {
      method: 'POST',
      path: '/v1/connected-computers',
      // The request has no content of interest: the account comes from the token that the page
      // received when its link was accepted.
      signedIn: async (_, userId) => json(await machines.connect(userId)),
    },
    {
      method: 'GET',
      path: '/v1/computer-pairings',
      open: async ({ headers }) => {
        // This has to come first, since nothing else in this route asks who is calling.
        refuseOtherPages(headers);
        // The callback is async, so this starts a call to each computer at once and gives a list
        // of promises. The answers are awaited together below.
        const requests = machines.withoutDesktop().map(async (machine) => {
          const { id: machineId } = machine;
          // The call is made as the owner, with the computer itself as the scope, since no user is
          // signed in on this page.
          const answer = await machine.call({
            scope: machineId,
            method: 'device-trust-pending',
            params: {},
            isOwner: true,
          });
          // The metadata is stored as JSON text. The host's name is passed on unchecked in type,
          // as it is only shown to the user.
          const computer: unknown = JSON.parse(machine.row().metadata).host;
          // An answer of another shape makes the parse throw. Each request gets the id of its
          // computer, which the page has to send back with the decision.
          return PendingSchema.parse(answer).data.pending.map((request) => ({
            ...request,
            machineId,
            computer,
          }));
        });
        // Each computer yields a list of its own, so [[a, b], [], [c]] becomes [a, b, c]. If one
        // call fails, the whole request fails.
        return json((await Promise.all(requests)).flat());
      },
    },
    {
      method: 'POST',
      path: '/v1/computer-pairings',
      open: async ({ headers, body }) => {
        refuseOtherPages(headers);
        // The id only selects the computer and its scope. What remains, the pairing's id, the code
        // and the decision, is passed on as the parameters.
        const { machineId, ...decision } = checked(DecisionSchema, body);
        // The computer is looked up again because it may have gone since the page last polled. One
        // with the desktop app isn't found here either.
        const machine = machines.withoutDesktop().find(({ id }) => id === machineId);
        const call = { scope: machineId, method: 'device-trust-approve', params: decision, isOwner: true };
        // Without a computer the call is skipped and the error is returned as a normal answer,
        // which the page shows in its status line.
        return json((await machine?.call(call)) ?? { error: 'This computer is gone.' });
      },
    },
  ];
}
