import { expect, test } from 'vitest';
import { userBubbleView } from './messageText';

test('a message without a text shows an empty one', () => {
  expect(userBubbleView({})).toEqual({ displayText: '', share: null });
});
