import { expect, test } from 'vitest';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { claimStreamedValues, rememberValues, valuesSetBefore } from './setValues';

test('what was set while a reply streamed moves to its message, and ends with the account', () => {
  const streamed = { sessionId: 'garden', index: 1 };
  const message = { ...streamed, messageId: 'plan' };
  rememberValues('panel', streamed, { beds: 3 });
  claimStreamedValues('panel', message);
  expect(valuesSetBefore('panel', message)).toEqual({ beds: 3 });
  expect(valuesSetBefore('panel', { ...message, index: 0 })).toBeUndefined();
  expect(valuesSetBefore('panel', streamed)).toBeUndefined();
  noteAccountChange();
  expect(valuesSetBefore('panel', message)).toBeUndefined();
});
