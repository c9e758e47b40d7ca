import { expect, test } from 'vitest';
import { LlmProfileSchema } from '@/sync/models/llmProfile';
import { MetadataSchema } from '@/sync/session/sessionMetadata';
import { composerModel, isManagedProxyModel, subscriptionVendorForModel } from './composerModel';

const model = (fields: object) => LlmProfileSchema.parse({ name: 'Named', ...fields });
const session = (fields: object) => MetadataSchema.parse({ path: '/', host: 'h', ...fields });

test('the chip names the chosen model, else the default one, and finds either by the name that its provider uses', () => {
  const llmProfiles = [
    model({ id: 'a', name: 'Alpha' }),
    model({ id: 'b', name: 'Beta', chat: { model: 'served-b' }, supportedReasoningEfforts: ['high'] }),
  ];
  const label = (selectedLlmProfileId: string, llmDefaultProfileId = 'a') =>
    composerModel({ llmProfiles, selectedLlmProfileId, llmDefaultProfileId }).label;
  expect([label('b'), label('default'), label('served-b'), label('gone')]).toEqual([
    'Beta',
    'Alpha',
    'Beta',
    'gone',
  ]);
  const chosen = { llmProfiles, selectedLlmProfileId: 'b' };
  expect(composerModel({ ...chosen, runtimeEffortLevels: [] }).effortLevels).toEqual(['high']);
  expect(composerModel({ ...chosen, runtimeEffortLevels: ['low'] }).effortLevels).toEqual(['low']);
});

test("the account's balance is for managed models of the platform's own agent", () => {
  const quota = (metadata: object, fields: object = { id: 'router-a' }) =>
    composerModel({ llmProfiles: [model(fields)], llmDefaultProfileId: 'router-a' }, session(metadata)).quota;
  expect(quota({})).toMatchObject({ showNorvoBalance: true, showVendorQuota: true, preferredVendor: null });
  expect(quota({ vendor: ' Norvo ', flavor: 'other' })?.showNorvoBalance).toBe(true);
  expect(quota({ vendor: 'codex' })).toBeNull();
  expect(quota({ modelId: 'own' })).toBeNull();
  expect(quota({ vendor: 'codex' }, { id: 'router-a', quotaSummary: ' 40% left ' })).toMatchObject({
    modelQuotaSummary: '40% left',
    showVendorQuota: false,
  });
});

test.each([
  ['sub-claude:opus', 'claude'],
  ['sub-codex', 'codex'],
  ['sub-other:x', null],
  [undefined, null],
])('the subscription behind %s is %s', (id, vendor) => {
  expect(subscriptionVendorForModel(id)).toBe(vendor);
});

test('a managed model is recognised by its route, or because its machine says so', () => {
  expect([isManagedProxyModel('proxy-a'), isManagedProxyModel('a'), isManagedProxyModel('a', true)]).toEqual([
    true,
    false,
    true,
  ]);
});
