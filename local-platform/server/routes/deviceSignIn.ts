/**
 * One device signs another in. The new device registers a request and polls it with a secret. A signed-in device
 * approves the request by its key, which it has scanned, or by a hand-off code of its own, which the new device has
 * scanned and claimed.
 */
import { randomBytes } from 'node:crypto';
import { z } from 'zod';
import { checked, json, Refusal, type Route } from '../http';
import type { Services } from '../services';

/**
 * Lets a signed-in device vouch for a new one by two ways that end in the same request record. The
 * new device registers its key by polling, and the poll answers with tokens once the record names
 * an approving user. That name is set either directly by the key, or through a hand-off that the
 * new device has claimed and its owner then approves. Requests and hand-offs live in two maps in
 * memory, and a claim points to the request itself, so changes made through it are seen by the
 * next poll.
 */
const KeySchema = z.object({ publicKey: z.string().min(1) });
const PollSchema = KeySchema.extend({ pollSecret: z.string().min(1), machineId: z.string().optional() });
const ClaimSchema = KeySchema.extend({ code: z.string(), deviceName: z.string().max(80) });
const DecisionSchema = z.object({ code: z.string(), approve: z.boolean() });

const REQUEST_LIFE_MS = 600_000;
const HANDOFF_LIFE_MS = 300_000;

/**
 * Both records carry their own end, so one pair of helpers can check either.
 */
type Lasting = { expiresAt: number };
type SignInRequest = Lasting & { pollSecret: string; approvedBy?: string };
/**
 * The claim holds the very object from the map of requests and not a copy. Approving or ending it
 * here reaches the polling device only because of that.
 */
type Handoff = Lasting & {
  userId: string;
  claim?: { request: SignInRequest; deviceName: string; approved?: true };
};

export function deviceSignInRoutes({ tokens }: Services): Route[] {
  const requests = new Map<string, SignInRequest>();
  const handoffs = new Map<string, Handoff>();

  // Returns a request that can still be approved. An unknown key gives 404, an expired request 410
  // and an approved one 409, in this order.
  const openRequest = (publicKey: string) => {
    const request = stillGood(found(requests.get(publicKey)));
    if (request.approvedBy) throw new Refusal(409, { error: 'already_approved' });
    return request;
  };
  /** Another account's code is treated like one that doesn't exist. */
  const ownHandoff = (code: string, userId: string) => {
    const handoff = handoffs.get(code);
    return found(handoff?.userId === userId ? handoff : undefined);
  };

  return [
    {
      method: 'POST',
      path: '/v1/auth/account/request',
      open: ({ body }) => {
        const { publicKey, pollSecret, machineId } = checked(PollSchema, body);
        // The first poll registers the request, and later ones find it. Polling doesn't extend its
        // ten minutes, as the end is set only at the first poll.
        const request = requests.get(publicKey) ?? { pollSecret, expiresAt: Date.now() + REQUEST_LIFE_MS };
        requests.set(publicKey, request);
        // The key isn't secret: whoever sees the code on the screen knows it.
        if (request.pollSecret !== pollSecret) throw new Refusal(403, { error: 'wrong_poll_secret' });
        // Expiry is looked at before approval, so an approved request yields tokens only within
        // its lifetime.
        if (isExpired(request)) return json({ state: 'expired' });
        if (!request.approvedBy) return json({ state: 'requested' });
        return json({ state: 'authorized', ...tokens.issue(request.approvedBy, machineId) });
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/account/response',
      signedIn: ({ body }, userId) => {
        // The record in the map is changed in place, and the device's next poll sees the approval.
        openRequest(checked(KeySchema, body).publicKey).approvedBy = userId;
        return json({ success: true });
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/handoff/create',
      signedIn: (_, userId) => {
        // 16 random bytes give a code of 32 hexadecimal digits.
        const code = randomBytes(16).toString('hex');
        handoffs.set(code, { userId, expiresAt: Date.now() + HANDOFF_LIFE_MS });
        return json({ code });
      },
    },
    {
      method: 'GET',
      path: '/v1/auth/handoff/status',
      signedIn: ({ query }, userId) => {
        const handoff = ownHandoff(query.get('code') ?? '', userId);
        return json({ state: stateOf(handoff), deviceName: handoff.claim?.deviceName ?? '' });
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/handoff/claim',
      open: ({ body }) => {
        const { code, publicKey, deviceName } = checked(ClaimSchema, body);
        // No owner is checked here, since the new device has no account yet: knowing the code is
        // what entitles it to claim.
        const handoff = stillGood(found(handoffs.get(code)));
        if (handoff.claim) throw new Refusal(409, { error: 'already_claimed' });
        // The device must have polled at least once, or its key isn't found. If openRequest
        // throws, nothing has been assigned, and the hand-off can still be claimed.
        handoff.claim = { request: openRequest(publicKey), deviceName };
        return json({ success: true });
      },
    },
    {
      method: 'POST',
      path: '/v1/auth/handoff/approve',
      signedIn: ({ body }, userId) => {
        const { code, approve } = checked(DecisionSchema, body);
        const handoff = stillGood(ownHandoff(code, userId));
        const { claim } = handoff;
        if (!claim) throw new Refusal(409, { error: 'not_claimed' });
        if (approve) {
          // The request has its own lifetime and can end before the hand-off. If it was registered
          // at minute 0 and the hand-off created at minute 8, an approval at minute 11 fails with
          // 410 although the hand-off holds until 13. The claim is then not marked as approved.
          stillGood(claim.request).approvedBy = userId;
          claim.approved = true;
        } else {
          // An end of 0 lies in the past, so a denial looks like expiry: the new device polls and
          // gets expired, and a later approval of the same code is refused.
          handoff.expiresAt = 0;
          claim.request.expiresAt = 0;
        }
        return json({ success: true });
      },
    },
  ];
}

/**
 * Approval is checked first, so an approved hand-off keeps that state after its five minutes. A
 * denied one reports expired.
 */
function stateOf(handoff: Handoff): string {
  if (handoff.claim?.approved) return 'approved';
  if (isExpired(handoff)) return 'expired';
  return handoff.claim ? 'claimed' : 'waiting';
}

/**
 * The end itself already counts as expired.
 */
function isExpired({ expiresAt }: Lasting): boolean {
  return expiresAt <= Date.now();
}

function found<T>(record: T | undefined): T {
  if (record === undefined) throw new Refusal(404, { error: 'not_found' });
  return record;
}

/**
 * Returns the same object that it was given, so callers can check a record and change it in one
 * expression.
 */
function stillGood<T extends Lasting>(record: T): T {
  if (isExpired(record)) throw new Refusal(410, { error: 'expired' });
  return record;
}
