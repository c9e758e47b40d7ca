/*
 * Keeps a log of calls in the store and answers the requests to list contacts, start a call and
 * hang up. Starting and hanging up both go through keep, which puts the changed call at the front
 * of one list shared by all contacts. The contact list and the history read that same list, so
 * they depend on its order. A call without endedAt is still running and doesn't appear in the
 * history.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

type Call = { id: string; contactId: string; dialToken: string; startedAt: number; endedAt?: number };

const CALLS_KEY = 'machine/calls';
/**
 * The limit counts the calls of all contacts together, not those of each one.
 */
const KEPT_CALLS = 200;

/** Every persona is a contact. Calls work up to the point at which both sides would join a room. */
export const callOperations = ({ store, clock, personas, roomsUrl }: MachineParts): Operations => {
  const calls = () => store.get<Call[]>(CALLS_KEY) ?? [];
  // Replaces a call with the same id instead of adding a second one, and moves it to the front.
  // Calls beyond the limit fall off the end.
  const keep = (changed: Call) =>
    store.set(CALLS_KEY, [changed, ...calls().filter(({ id }) => id !== changed.id)].slice(0, KEPT_CALLS));
  // Lists the ended calls of a contact, the latest change first, so index 0 is the last call. The
  // default for endedAt only satisfies the types, as the filter has removed calls without it. A
  // call of 62,600 ms counts as 63 seconds.
  const history = (contactId: string) =>
    calls()
      .filter((call) => call.contactId === contactId && call.endedAt)
      .map(({ startedAt, endedAt = startedAt }) => ({
        startedAt,
        durationSecs: Math.round((endedAt - startedAt) / 1000),
      }));

  return {
    'live-contacts': operation(NO_PARAMS, () => ({
      success: true,
      data: personas.list().map(({ id, name }) => ({ id, name, lastCall: history(id)[0] })),
    })),

    'live-contact-history': operation(
      z.object({ contactId: z.string(), limit: z.number() }),
      ({ contactId, limit }) => ({ success: true, data: history(contactId).slice(0, limit) }),
    ),

    'live-call-start': operation(
      z.object({
        contactId: z.string(),
        transport: z.literal('rtc'),
        dialToken: z.string(),
        wobbaId: z.string().optional(),
      }),
      ({ contactId, dialToken, wobbaId = contactId }) => {
        // Without a wobbaId the contact's id is looked up instead.
        const persona = personas.list().find(({ id }) => id === wobbaId);
        if (!persona) return { success: false, error: 'This computer has no such contact' };
        // A client that missed the answer repeats the request with the same token.
        const call = calls().find((known) => known.dialToken === dialToken) ?? {
          id: randomUUID(),
          contactId: persona.id,
          dialToken,
          startedAt: clock.now(),
        };
        // For a repeated request this stores the known call again under its old id, so the client
        // gets the same callId and token.
        keep(call);
        return {
          success: true,
          data: {
            callId: call.id,
            sessionId: persona.mainThreadId,
            rtc: { url: roomsUrl, token: `call-${call.id}` },
          },
        };
      },
    ),

    'live-call-hangup': operation(z.object({ callId: z.string() }), ({ callId }) => {
      const call = calls().find(({ id }) => id === callId);
      // An unknown or already ended call is left alone and still answered with success, so a
      // repeated hang-up doesn't lengthen the call.
      if (call && !call.endedAt) keep({ ...call, endedAt: clock.now() });
      return { success: true, data: {} };
    }),
  };
};
