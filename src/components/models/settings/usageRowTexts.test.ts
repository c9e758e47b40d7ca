import { expect, test } from 'vitest';
import { LlmProfileSchema } from '@/sync/models/llmProfile';
import type { MediaBackendCandidate } from '@/sync/models/modelBackends';
import { buildSources, type ModelSourcesData, wobbaPickerData } from '@/sync/models/modelSources';
import { effectiveFor, type UsageRowKey } from '@/sync/models/usageRows';
import { autoOverride } from './usageRowTexts';

const profile = (id: string, fields = {}) => LlmProfileSchema.parse({ id, name: id, ...fields });
const candidate = (key: string): MediaBackendCandidate => ({
  key,
  label: key,
  kind: 'managed',
  available: true,
});

const DATA: ModelSourcesData = {
  ...wobbaPickerData([profile('seeing', { supportsVision: true }), profile('small')], 'seeing', true),
  defaultIsAutomatic: false,
  lightModel: { selected: { profileId: 'seeing' }, auto: { profileId: 'small' } },
  visionBackend: { selected: 'eyes', candidates: [candidate('eyes')] },
  imageBackend: { selected: 'brush', candidates: [candidate('pen'), candidate('brush')] },
};

test.each<[UsageRowKey, string, string | undefined]>([
  ['chat', 'seeing', 'seeing'],
  ['light', 'seeing', 'small'],
  ['vision', 'eyes', 'seeing'],
  ['image', 'brush', 'pen'],
  ['video', '', undefined],
])(
  'the automatic entry of %s shows the model that would be used without a choice',
  (row, chosen, automatic) => {
    const sources = buildSources(DATA);
    expect(effectiveFor(DATA, sources, row)?.model.name ?? '').toBe(chosen);
    expect(effectiveFor(autoOverride(DATA, row), sources, row)?.model.name).toBe(automatic);
  },
);
