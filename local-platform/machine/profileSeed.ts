/** The models with the user's own keys that a new machine already has. */
import type { RecordStore } from '../contract';
import { PROFILE_PREFIX, type Profile } from './operations/models';
import type { Vault } from './vault';

export type SeededProfile = { id: string; name: string; model: string; thinking: boolean; key: string };

const SEEDED_KEY = 'machine/seeded/profiles';

/** Runs only once, so that a deleted profile doesn't come back. */
export function seedProfiles(
  store: RecordStore,
  vault: Vault,
  profiles: readonly SeededProfile[] = [],
): void {
  // An empty list returns before the marker is set, so a later start that does bring profiles
  // still seeds them.
  if (profiles.length === 0 || store.get(SEEDED_KEY)) return;
  store.set(SEEDED_KEY, true);
  for (const { id, name, model, thinking, key } of profiles) {
    // The key itself goes to the vault, and the profile holds just the reference to it.
    const endpoint = {
      api_key: vault.keepProfileKey(key).reference,
      base_url: 'https://travel.example/v1',
      model,
      temperature: thinking ? 1 : 0.7,
      max_tokens: 8192,
      context_window_tokens: 128_000,
    };
    // `compress` shares the key reference, address and limits of `chat`, and differs in model and
    // temperature. A change to `endpoint` therefore affects both.
    const profile: Profile = {
      id,
      name,
      chat: endpoint,
      compress: { ...endpoint, model: 'captions-small', temperature: 0.3 },
      supports_vision: true,
      supports_computer_use: false,
      supports_function_calling: true,
      supports_image_output: false,
      thinking,
      api_format: 'openai',
    };
    store.set(PROFILE_PREFIX + id, profile);
  }
}
