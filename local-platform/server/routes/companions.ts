/**
 * Devices that act for an account with a token of their own. The page at /companion simulates one: it shows a pairing
 * code until an account pairs it, and a new code once it is unpaired.
 */
import { randomBytes, randomInt, randomUUID } from 'node:crypto';
import { z } from 'zod';
import { accountData } from '../accounts';
import { escaped, htmlPage } from '../htmlPage';
import { checked, json, Refusal, type Route } from '../http';
import type { Services } from '../services';

/**
 * Keeps the companion devices of each account and simulates one on a page. A device record lies
 * under its account, while a pairing record lies under a prefix of the server, because the page
 * has no account when it first opens. Approving a code creates the device and writes its id into
 * the pairing, and the page finds that out at its next reload. Removing the device is what unpairs
 * the page: its pairing then points to nothing and is replaced by a new one. Messages to a wobba
 * are passed on to a machine of the user.
 */
type Companion = { id: string; kind: string; name: string; createdAt: number; lastSeenAt: number | null };
/** The device that a page simulates. */
type Pairing = { code: string; expiresAt: number; paired?: { userId: string; deviceId: string } };

const PAIRINGS = 'server/companion-pairing/';
const TOKEN_PREFIX = 'cmp_';
const CODE_LIFE_MS = 600_000;
/**
 * The page learns of a pairing or its end only by reloading, so this is also about the longest
 * time that it shows something outdated.
 */
const PAGE_REFRESH_S = 2;

const MintSchema = z.object({ kind: z.string().min(1), name: z.string().min(1).max(80) });
/**
 * The code is expected as six digits without the gap that the page shows in the middle.
 */
const ApprovalSchema = z.object({ code: z.string().regex(/^\d{6}$/) });

const ReplySchema = z.object({
  text: z.string().min(1),
  clientMessageId: z.string().min(1),
  source: z.literal('text'),
  machineId: z.string().optional(),
});
const PersonasSchema = z.object({
  wobbas: z.array(z.object({ id: z.string(), mainThreadId: z.string() })),
});

export function companionRoutes({ store, accounts, machines }: Services): Route[] {
  const prefix = (userId: string) => `${accountData(userId)}companion/`;
  const devicesOf = (userId: string) => store.entries<Companion>(prefix(userId)).map(([, device]) => device);
  // Writes the whole record under its id, so the same call serves to add a device and to update
  // it.
  const keep = (userId: string, device: Companion) => store.set(prefix(userId) + device.id, device);

  // A new device counts as never seen until its page reloads for the first time after the pairing.
  const add = (userId: string, { kind, name }: Pick<Companion, 'kind' | 'name'>) => {
    const device = { id: randomUUID(), kind, name, createdAt: Date.now(), lastSeenAt: null };
    keep(userId, device);
    return device;
  };
  /** The device that the page simulates, if it is still paired. */
  const pairedDevice = ({ paired }: Pairing) =>
    paired && devicesOf(paired.userId).find(({ id }) => id === paired.deviceId);
  // The upper bound of randomInt is exclusive, so the number has at most six digits. Padding keeps
  // the length fixed: 4217 becomes 004217.
  const newPairing = (): Pairing => ({
    code: String(randomInt(1_000_000)).padStart(6, '0'),
    expiresAt: Date.now() + CODE_LIFE_MS,
  });

  return [
    {
      method: 'GET',
      path: '/v1/companion/devices',
      signedIn: (_, userId) => json({ devices: devicesOf(userId) }),
    },
    {
      method: 'POST',
      path: '/v1/companion/devices',
      signedIn: ({ body }, userId) => {
        const { id } = add(userId, checked(MintSchema, body));
        return json({ deviceId: id, token: TOKEN_PREFIX + randomBytes(24).toString('base64url') });
      },
    },
    {
      method: 'DELETE',
      path: '/v1/companion/devices/{id}',
      signedIn: ({ param }, userId) => {
        const key = prefix(userId) + param('id');
        // The check gives a 404 for an id that is unknown, already removed or another user's,
        // since the key contains the caller's id.
        if (!store.get(key)) throw new Refusal(404, { error: 'Device not found' });
        store.delete(key);
        return json({ success: true });
      },
    },
    {
      method: 'POST',
      path: '/v1/companion/pairing/approve',
      signedIn: ({ body }, userId) => {
        const { code } = checked(ApprovalSchema, body);
        // The caller knows only the code and not the page's id, so all pairings are searched.
        // Those already paired or expired are passed over, which means that an old record with the
        // same digits can't hide an open one.
        const shown = store
          .entries<Pairing>(PAIRINGS)
          .find(([, open]) => open.code === code && !open.paired && open.expiresAt > Date.now());
        if (!shown) throw new Refusal(404, { error: 'No device shows this code' });
        const [key, pairing] = shown;
        // A code says nothing about the device behind it, so the kind and the name are fixed here.
        const { id, name } = add(userId, { kind: 'brooch', name: 'Brooch' });
        // The record keeps its code, but the mark makes the search above skip it, so a code pairs
        // one device at most.
        store.set(key, { ...pairing, paired: { userId, deviceId: id } });
        return json({ deviceId: id, name });
      },
    },
    // With this request, a device also reports the language of its notifications.
    { method: 'GET', path: '/v1/companion/wobbas', signedIn: () => json({ wobbas: [] }) },
    {
      method: 'POST',
      path: '/v1/companion/wobbas/{id}/messages',
      signedIn: async ({ param, body }, userId) => {
        const { text, clientMessageId, machineId = machines.machine.id } = checked(ReplySchema, body);
        // The scope is first the machine, to list its wobbas, and then the thread that receives
        // the message. A call that the machine answers with a failure ends the request with a 502
        // and the machine's error.
        const call = async (scope: string, method: string, params = {}) => {
          const answer = await machines.call(userId, { method: `${scope}:${method}`, params });
          if (!answer.ok) throw new Refusal(502, { error: answer.error });
          return answer.result;
        };
        // The list is fetched for each message, because the message has to go to the main thread
        // of the wobba and the request names only the wobba.
        const { wobbas } = PersonasSchema.parse(await call(machineId, 'wobba-list'));
        const persona = wobbas.find(({ id }) => id === param('id'));
        if (!persona) throw new Refusal(404, { error: 'Wobba not found' });
        // The client's own message id is passed along, so the message keeps the id under which the
        // client knows it.
        await call(persona.mainThreadId, 'send-message-local', { id: clientMessageId, text });
        return json({ success: true });
      },
    },
    {
      method: 'GET',
      path: '/companion',
      open: ({ query }) => {
        // Without the parameter the key ends in the word null. Pairings are stored under random
        // UUIDs, so that finds nothing and leads to a new one.
        const key = PAIRINGS + query.get('device');
        const known = store.get<Pairing>(key);
        if (!known) {
          const id = randomUUID();
          // The pairing is stored before the redirect, so that the request which follows finds it
          // and doesn't start another round.
          store.set(PAIRINGS + id, newPairing());
          return { status: 302, headers: { Location: `/companion?device=${id}` } };
        }
        const device = pairedDevice(known);
        if (device && known.paired) {
          const { userId } = known.paired;
          // Each reload of a paired page counts as a sign of life, so the time moves on about
          // every two seconds while the page is open.
          keep(userId, { ...device, lastSeenAt: Date.now() });
          const email = escaped(accounts.get(userId)?.email ?? '');
          return refreshing('Paired', `<p>This brooch acts for ${email}.</p>`);
        }
        // A pairing that is marked as paired gets this far only if its device has been removed. It
        // is treated like an expired code.
        const isOver = known.paired || known.expiresAt <= Date.now();
        const pairing = isOver ? newPairing() : known;
        // The new pairing takes the old key, so the page stays at its address while the code
        // changes. A code that still holds isn't written again.
        if (isOver) store.set(key, pairing);
        // The gap only makes the code easier to read: 004217 is shown as 004 217.
        const shown = `${pairing.code.slice(0, 3)} ${pairing.code.slice(3)}`;
        return refreshing(shown, '<p>Enter this code in the app, under Settings, Companion devices.</p>');
      },
    },
  ];
}

/**
 * The Refresh header makes the browser reload the page by itself, so no script is needed. The
 * page's other headers are kept.
 */
function refreshing(title: string, content: string) {
  const page = htmlPage(title, content);
  return { ...page, headers: { ...page.headers, Refresh: String(PAGE_REFRESH_S) } };
}
