import { expect, test } from 'vitest';
import { requestsByHand, settled } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { createReadMarking } from './readMarking';

test('a reply is marked again only after a new reply, a return of the user or a new connection', async () => {
  const marks = requestsByHand<[turnId: string | null], boolean>();
  const marking = createReadMarking(marks.ask);
  marking.show('turn-1');
  // The store marks the conversation at once, and reverts that after a failure.
  marking.show(undefined);
  marking.show('turn-1');
  marks.next().answer(false);
  await settled();
  marking.show('turn-1');
  expect(marks.waiting).toEqual([]);

  marking.tryAgain();
  marks.next().answer(true);
  marking.show('turn-2');
  marks.next().answer(false);
  await settled();
  // The conversation was marked as unread again.
  marking.show(undefined);
  marking.show('turn-1');
  marks.next();
});
