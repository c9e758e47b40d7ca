import { expect, test } from 'vitest';
import { HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { DEFAULT_NEW_SESSION_SUGGESTIONS, suggestionsFromHostPlugins } from './newSessionSuggestions';
import { withChosenPrompt } from './withChosenPrompt';

test('enabled plugins offer their tasks in their own colours', () => {
  const task = { id: 't', title: 'T', description: 'D', icon: 'mail-outline', prompt: 'P' };
  const plugin = HostPluginSchema.parse({
    id: 'p',
    enabled: true,
    color: '#111111',
    recommendations: [task],
  });
  const { id: _, ...shown } = task;
  expect(
    suggestionsFromHostPlugins([
      { ...plugin, id: 'off', enabled: false },
      { ...plugin, id: 'idle', recommendations: [] },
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

test('a chosen prompt replaces the previous one, but never typed text', () => {
  const earlier = 'Weed the bed';
  const drafts = ['', earlier, 'My words', `${earlier}\n\nMy words`, `${earlier} My words`];
  expect(drafts.map((text) => withChosenPrompt('Next', text, ['Sow', earlier]))).toEqual([
    'Next',
    'Next',
    'Next\n\nMy words',
    'Next\n\nMy words',
    `Next\n\n${earlier} My words`,
  ]);
});
