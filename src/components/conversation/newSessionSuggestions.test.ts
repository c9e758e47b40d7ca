import { expect, test } from 'vitest';
import {
  DEFAULT_NEW_SESSION_SUGGESTIONS,
  suggestionsFromHostPlugins,
  withChosenPrompt,
} from './newSessionSuggestions';

test('enabled plugins offer their tasks in their own colours', () => {
  const task = { id: 't', title: 'T', description: 'D', icon: 'mail-outline', prompt: 'P' };
  const plugin = { id: 'p', enabled: true, color: '#111111', recommendations: [task] };
  const { id: _, ...shown } = task;
  expect(
    suggestionsFromHostPlugins([
      { ...plugin, id: 'off', enabled: false },
      { id: 'idle', enabled: true, color: '#222222' },
      plugin,
      { ...plugin, id: 'q', recommendations: [{ ...task, color: '#333333' }] },
    ]),
  ).toEqual([
    { ...shown, id: 'p:t', color: '#111111', pluginId: 'p' },
    { ...shown, id: 'q:t', color: '#333333', pluginId: 'q' },
  ]);
  expect(DEFAULT_NEW_SESSION_SUGGESTIONS.map(({ id }) => id)).toEqual([
    'norvo.memory:norvo-memory-dream',
    'mail-triage',
    'file-review',
  ]);
});

test('a chosen prompt takes the place of the one chosen before, never that of typed words', () => {
  const earlier = DEFAULT_NEW_SESSION_SUGGESTIONS[0]?.prompt ?? expect.fail();
  const held = ['', earlier, 'My words', `${earlier}\n\nMy words`, `${earlier} My words`];
  expect(held.map((text) => withChosenPrompt('Next', text))).toEqual([
    'Next',
    'Next',
    'Next\n\nMy words',
    'Next\n\nMy words',
    `Next\n\n${earlier} My words`,
  ]);
});
