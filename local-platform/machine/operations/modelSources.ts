/** The sources of new profiles: the models that a provider offers, and the profiles of another machine of the user. */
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
  /** The vault stores only the last characters of a key, so another machine gets a made-up key with the same end. */
  const exportedKey = (reference: string) => reference && `made-up-key-${vault.hint(reference) ?? ''}`;
  const exported = <Endpoint extends { api_key: string }>(endpoint: Endpoint) => ({
    ...endpoint,
    api_key: exportedKey(endpoint.api_key),
  });

  return {
    'discover-models': operation(discoverySchema, (request) => ({ success: true, ...listModels(request) })),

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
