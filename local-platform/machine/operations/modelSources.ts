/** Where new profiles come from: what a provider offers, and what another machine of the user has. */
import { z } from 'zod';
import { listModels } from '../modelProvider';
import { PROFILE_PREFIX, type Profile } from './models';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const discoverySchema = z.object({
  baseUrl: z.string().min(1),
  apiKey: z.string().min(1),
  apiFormat: z.enum(['anthropic', 'openai']),
  modelsUrl: z.string().optional(),
  catalogDialect: z.string().optional(),
});

export const modelSourceOperations = ({ store, vault }: MachineParts): Operations => {
  /** The vault keeps nothing of a key but its end, so that another machine gets a made-up one which ends the same. */
  const exportedKey = (reference: string) => reference && `made-up-key-${vault.hint(reference) ?? ''}`;
  const exported = <Endpoint extends { api_key: string }>(endpoint: Endpoint) => ({
    ...endpoint,
    api_key: exportedKey(endpoint.api_key),
  });

  return {
    'discover-models': operation(discoverySchema, (asked) => ({ success: true, ...listModels(asked) })),

    'export-profiles': operation(NO_PARAMS, () => ({
      success: true,
      profiles: store.entries<Profile>(PROFILE_PREFIX).map(([, profile]) => ({
        ...profile,
        chat: exported(profile.chat),
        compress: exported(profile.compress),
      })),
    })),
  };
};
