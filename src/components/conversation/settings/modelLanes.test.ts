import { expect, test } from 'vitest';
import { LlmProfileSchema } from '@/sync/models/llmProfile';
import { wobbaAuxiliaryLane, wobbaDeclaredCapabilities, wobbaMediaLane } from './modelLanes';

const profile = (fields: object) =>
  LlmProfileSchema.parse({
    id: 'oak',
    name: 'Oak',
    chat: { model: 'oak-1', base_url: 'https://a' },
    ...fields,
  });
const oak = profile({});
const subscribed = profile({ id: 'sub-wood:oak' });
const catalogue = (selected: string | null) => ({
  profiles: [{ ...oak, name: 'Oak, renamed' }],
  subscriptionCompress: { wood: { selected, candidates: ['twig'] } },
});

test.each([
  ['its own name', oak, undefined, 'Oak · oak-1', 'every conversation that uses it.'],
  ['the name in the list', oak, catalogue(null), 'Oak, renamed · oak-1', 'every conversation'],
  [
    'a service of its own',
    profile({ compress: { model: 'twig', base_url: 'https://b' } }),
    catalogue(null),
    'Oak · twig',
    'at a service of its own',
  ],
  ['no name at all', profile({ chat: {} }), undefined, 'Oak · Not set', ''],
  ['a subscription', subscribed, undefined, 'Oak · oak-1', 'settings of the subscription'],
  ['a shared choice', subscribed, catalogue('twig'), 'Oak · oak-1', 'affects the other conversations'],
  ['a doubtful choice', subscribed, catalogue('root'), 'Oak · oak-1', 'is not known'],
])('the auxiliary model of %s', (_, model, known, value, detail) => {
  const lane = wobbaAuxiliaryLane(model, known);
  expect(lane.value).toBe(value);
  expect(lane.detail).toContain(detail);
});

const brush = { key: 'brush', label: 'Brush', available: true };

test.each([
  ['no word of it', undefined, 'Not known', 'has not said'],
  ['no choice', { selected: null, candidates: [brush] }, 'Automatic', 'is chosen when'],
  ['nothing to choose', { selected: null, candidates: [] }, 'Automatic', 'Add one'],
  ['a choice', { selected: 'brush', candidates: [brush] }, 'Brush', 'other Wobbas'],
  [
    'one that rests',
    { selected: 'brush', candidates: [{ ...brush, available: false }] },
    'Brush',
    'not available',
  ],
  ['one that is gone', { selected: 'pen', candidates: [brush] }, 'The chosen model is missing', 'no longer'],
])('the image model with %s', (_, backend, value, detail) => {
  const lane = wobbaMediaLane('Images', backend);
  expect(lane).toMatchObject({ title: 'Images', value, detail: expect.stringContaining(detail) });
});

test('the capabilities of a model are listed in a fixed order', () => {
  const painter = profile({ supportsImageOutput: true, supportsVision: true });
  expect(wobbaDeclaredCapabilities(painter)).toContain('images in the conversation, images in its answers');
  expect(wobbaDeclaredCapabilities(oak)).toMatch(/^For image generation/);
});
