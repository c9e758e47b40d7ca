/** What a machine's agents search the web with: providers that its plugins bring, some with a key of the user's own. */
import { z } from 'zod';
import { t } from '@/text';
import { listOf, optionalText } from '@/utils/lenient';
import { askMachine, throwIfRefused, unwrapOrThrow } from '../ops/envelope';
import { storeProfileCredential } from '../ops/profileCredentials';
import type { RpcParams } from '../socket/localHost';

const SearchBackendsSchema = z.object({
  providers: listOf(
    z.object({
      id: z.string(),
      pluginId: z.string().catch(''),
      title: z.string().catch(''),
      /** "managed" by the platform, for who is signed in; "byok" with the user's own key. */
      kind: z.string().catch(''),
      /** Ready to search. */
      available: z.boolean().catch(false),
      /** Whether this version of the machine's software can use it. */
      supported: z.boolean().catch(true),
      keyConfigured: z.boolean().catch(false),
    }),
  ),
  /** What the user chose: the id of a provider, "auto" or "disabled". */
  selected: z.string().catch('auto'),
  /** What is used; missing while nothing is ready. */
  effective: optionalText,
});

export type SearchBackendList = z.infer<typeof SearchBackendsSchema>;
export type SearchProvider = SearchBackendList['providers'][number];

export async function listSearchBackends(machineId: string): Promise<SearchBackendList> {
  const answer = await askMachine(machineId, 'list-search-backends');
  return SearchBackendsSchema.parse(throwIfRefused(answer, 'list-search-backends failed'));
}

/** @param backend the id of a provider, "auto" or "disabled" */
export const setSearchBackend = (machineId: string, backend: string) =>
  change(machineId, 'set-search-backend', { backend });

/** The key itself stays in the machine's vault; the provider gets a reference to it. */
export async function saveSearchKey(machineId: string, provider: string, typed: string): Promise<void> {
  const key = typed.trim();
  if (!key) throw new Error(t('i18nOther.keyRequired'));
  const reference = await storeProfileCredential(machineId, key);
  await change(machineId, 'set-search-provider-key', { provider, reference });
}

export const clearSearchKey = (machineId: string, provider: string) =>
  change(machineId, 'set-search-provider-key', { provider, reference: null });

export async function testSearchBackend(machineId: string): Promise<void> {
  const answer = await askMachine(machineId, 'test-search-backend', {
    query: t('i18nOther.searchTestQuery'),
  });
  unwrapOrThrow(answer, t('i18nOther.searchTestFailed'));
}

async function change(machineId: string, method: string, params: RpcParams): Promise<void> {
  unwrapOrThrow(await askMachine(machineId, method, params), t('i18nOther.searchNotSaved'));
}
