/*
 * Follows the ticket through sign-ins and sign-outs, including ones that overtake each other. The
 * arguments of `setRequestParam` show what the service was told, and the calls of `check` show
 * when a change of account started a search.
 */
import { expect, test } from 'vitest';
import { requestsByHand, settled } from '../transcript/windowSync/requestsByHand.fixture';
import { launchOta } from './launchOta.fixture';

async function launch() {
  const { service } = await launchOta();
  // Imported after `launchOta`, so that it meets the mocked service and starts with fresh
  // variables.
  const { syncOtaTicket } = await import('./otaTicket');
  const signIn = (account: string, ticket: string | null = `${account}’s`) =>
    syncOtaTicket(async () => ticket, account);
  const tickets = () => service.setRequestParam.mock.calls.map(([, ticket]) => ticket);
  return { service, syncOtaTicket, signIn, signOut: () => syncOtaTicket(null, null), tickets };
}

test('another account looks for its own updates; the first one of a launch waits for the usual check', async () => {
  const { service, signIn, signOut, tickets } = await launch();
  await signIn('ada');
  await signIn('ada');
  expect(service.check).not.toHaveBeenCalled();
  // For `ada` no earlier account was known, so nothing was searched; `bob` differs from her and
  // forces a check.
  await signIn('bob');
  expect(service.check).toHaveBeenCalledTimes(1);
  await signOut();
  // The first sign-out has already removed the ticket, so this one sends nothing: the list below
  // holds a single null.
  await signOut();
  // An empty ticket changes nothing, and the account remains null from the sign-out. The next
  // sign-in thus counts as another account, although it is `bob` again.
  await signIn('bob', '');
  expect(service.check).toHaveBeenCalledTimes(1);
  await signIn('bob');
  expect(service.check).toHaveBeenCalledTimes(2);
  expect(tickets()).toEqual(['ada’s', 'ada’s', 'bob’s', null, 'bob’s']);
});

test('a ticket that arrives after the sign-out is dropped', async () => {
  const { syncOtaTicket, signOut, tickets } = await launch();
  const { ask, next } = requestsByHand<[], string>();
  const signIn = syncOtaTicket(ask, 'ada');
  // The sign-out becomes the latest call while the ticket is still being fetched, so the sign-in
  // gives up before setting it.
  await signOut();
  next().answer('late');
  await signIn;
  expect(tickets()).toEqual([null]);
});

test('a sign-out takes back a ticket that was still being set', async () => {
  const { service, signIn, signOut, tickets } = await launch();
  // Uses up the removal that each launch starts with. The later sign-out can then send null only
  // because the sign-in notes a possible ticket before it waits for the service.
  await signOut();
  const { ask, next } = requestsByHand<[string, string | null], void>();
  service.setRequestParam.mockImplementationOnce(ask);
  const signingIn = signIn('ada');
  await settled();
  const signingOut = signOut();
  next().answer();
  await Promise.all([signingIn, signingOut]);
  expect(tickets()).toEqual([null, 'ada’s', null]);
});
