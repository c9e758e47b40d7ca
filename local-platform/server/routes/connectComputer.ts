/**
 * The page at /computer simulates a computer on which the host was just installed. It shows the link with which the
 * computer asks to join an account. Once the app has accepted the link, the computer belongs to that account.
 */
import { htmlPage } from '../htmlPage';
import { json, type Route } from '../http';
import type { Services } from '../services';

const LINK_PREFIX = 'pellu://terminal?';
const POLL_MS = 1000;

const CONTENT = `<div id="offer">
<p>It has no account yet. In the app choose “Connect your own computer” and paste this link:</p>
<form>
  <input id="link" aria-label="Connection link" readonly>
  <button id="copy" class="primary">Copy the link</button>
</form>
</div>
<p id="state" role="status">Waiting for the app…</p>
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
  setTimeout(poll, ${POLL_MS});
};

link.onfocus = () => link.select();
document.forms[0].onsubmit = (event) => {
  event.preventDefault();
  link.select();
  navigator.clipboard.writeText(link.value).then(() => { copy.textContent = 'Copied'; });
};
ask();
poll();
</script>`;

export function connectComputerRoutes({ machines }: Services): Route[] {
  return [
    { method: 'GET', path: '/computer', open: () => htmlPage('A new computer', CONTENT) },
    {
      method: 'POST',
      path: '/v1/connected-computers',
      signedIn: async (_, userId) => json(await machines.connect(userId)),
    },
  ];
}
