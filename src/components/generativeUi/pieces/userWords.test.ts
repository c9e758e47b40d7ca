import { expect, test, vi } from 'vitest';
import { createSpeaker } from './userWords';

vi.mock('../sandbox/ConfirmBar', () => ({}));

const LONG = 'Yes. '.repeat(30).trim();

test.each<[string, 'agent' | 'tool' | undefined, string, string, string, object, boolean]>([
  ["the agent's label", 'agent', 'Go on', 'Go on', '', {}, true],
  ['other words of the agent', 'agent', 'No, keep them', 'Yes, delete them', 'Yes, delete them', {}, true],
  ['words that the button lacks', 'agent', 'No', 'Yes', 'Yes', { shown: ['No', ''] }, false],
  ['words that are too long for a button', 'agent', 'Go on', LONG, '', {}, false],
  ['words with a secret', 'agent', 'Sign in', 'Sign in', '', { holdsSecret: true }, false],
  ['words of a slider', 'agent', 'Beds', 'Beds', '', { shown: undefined }, false],
  ['the words of a tool', 'tool', 'Go on', 'Go on', '', {}, false],
  ['the words of anybody else', undefined, 'Go on', 'Yes', '', {}, false],
])('%s', (_, author, label, said, below, more, isSentAtOnce) => {
  const onSend = vi.fn();
  const speaker = createSpeaker({ author, onSend });
  expect(speaker.below([said], label)).toBe(below);
  const words = {
    said: [said],
    text: said,
    request: { type: 'send', text: said } as const,
    shown: [label, below] as const,
  };
  speaker.say?.({ ...words, ...more });
  expect(onSend).toHaveBeenCalledTimes(isSentAtOnce ? 1 : 0);
  const { words: waiting } = speaker.waiting.getState();
  expect(waiting?.said).toEqual(isSentAtOnce ? undefined : [said]);
  if (!waiting) return;
  speaker.confirm(waiting);
  expect(onSend).toHaveBeenCalledExactlyOnceWith(said);
  expect(speaker.waiting.getState().words).toBeNull();
});
