/** The search providers that the machine's agents can use. They are never called. */
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * A managed provider works without a key, and a byok one becomes available once a key is set for
 * it. The supported flag is passed on to the client and plays no part in the choice below.
 */
const PROVIDERS = [
  { id: 'meadow', title: 'Meadow Search', kind: 'managed', supported: true },
  { id: 'thicket', title: 'Thicket Search', kind: 'byok', supported: true },
  { id: 'moonlight', title: 'Moonlight Search', kind: 'byok', supported: false },
].map((provider) => ({ ...provider, pluginId: 'web-search' }));

const CHOICE_KEY = 'machine/search';
/**
 * The entry under this key holds the reference to the secret in the vault, not the secret.
 */
const keyOf = (provider: string) => `machine/search-key/${provider}`;

export const searchOperations = ({ store, vault }: MachineParts): Operations => {
  // Worked out anew from the store on each call, so a new key or choice shows at once.
  const list = () => {
    const providers = PROVIDERS.map((provider) => {
      const keyConfigured = store.get(keyOf(provider.id)) !== undefined;
      return { ...provider, keyConfigured, available: provider.kind === 'managed' || keyConfigured };
    });
    const selected = store.get<string>(CHOICE_KEY) ?? 'auto';
    const ready = providers.filter(({ available }) => available);
    // Automatic choice prefers a provider with a key of its own over the managed one. With a key
    // for thicket, effective is thicket; with no keys, ready holds meadow alone and meadow is
    // taken.
    const automatic = ready.find(({ kind }) => kind === 'byok') ?? ready[0];
    // A provider that was picked by name but has no key isn't in ready, so effective becomes
    // undefined. There is no fallback to another provider, and the stored choice stays.
    const chosen = selected === 'auto' ? automatic : ready.find(({ id }) => id === selected);
    return { providers, selected, effective: selected === 'disabled' ? selected : chosen?.id };
  };

  return {
    'list-search-backends': operation(NO_PARAMS, list),

    'set-search-backend': operation(
      z.object({ backend: z.enum(['auto', 'disabled', ...PROVIDERS.map(({ id }) => id)]) }),
      ({ backend }) => {
        store.set(CHOICE_KEY, backend);
        return { success: true };
      },
    ),

    'set-search-provider-key': operation(
      z.object({ provider: z.string(), reference: z.string().startsWith('secret://').nullable() }),
      ({ provider, reference }) => {
        // Null removes the key. A reference is stored only if the vault knows it, since the
        // presence of an entry is what marks the provider as configured.
        if (reference === null) store.delete(keyOf(provider));
        else if (vault.hint(reference) === undefined)
          throw new OperationError('The key is not in the vault.');
        else store.set(keyOf(provider), reference);
        return { success: true };
      },
    ),

    'test-search-backend': operation(z.object({ query: z.string().min(1) }), () => {
      // No search is run for the query. The answer depends on whether list finds an effective
      // choice.
      const { selected, effective } = list();
      return effective ? { success: true } : { success: false, error: `${selected} has no key yet.` };
    }),
  };
};
