/** The marketplaces in which the machine looks for plugins, skills and agents. Nothing is downloaded from them. */
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/** An empty address stands for the server's own marketplace. */
const DEFAULTS = {
  plugin: '',
  skillhub: 'https://skills.example/catalog',
  agent_registry: 'https://agents.example/catalog',
};

/**
 * get-market-config lists the markets in the order given here.
 */
const marketType = z.enum(['plugin', 'skillhub', 'agent_registry']);
type Source = { url: string; authHeader?: string };

const keyOf = (type: z.infer<typeof marketType>) => `machine/market/${type}`;

export const marketOperations = ({ store }: MachineParts): Operations => ({
  'get-market-config': operation(NO_PARAMS, () => ({
    success: true,
    markets: marketType.options.map((type) => {
      const custom = store.get<Source>(keyOf(type));
      // A stored market replaces the default address and adds its authHeader; spreading undefined
      // adds nothing. With no record, skillhub shows its default address and persisted false.
      return { marketType: type, url: DEFAULTS[type], ...custom, persisted: custom !== undefined };
    }),
  })),

  'set-market-config': operation(
    z.object({ marketType, url: z.string(), authHeader: z.string().startsWith('secret://').optional() }),
    ({ marketType: type, url, authHeader }) => {
      // An address without a scheme, such as 'catalog', is refused before the store is touched.
      if (!URL.canParse(url)) throw new OperationError(`${url} is no address.`);
      // The record is replaced as a whole, so a call without authHeader drops the one saved
      // before.
      store.set(keyOf(type), { url, authHeader });
      return { success: true };
    },
  ),

  'reset-market-config': operation(z.object({ marketType }), ({ marketType: type }) => {
    // With the record gone, get-market-config falls back to DEFAULTS.
    store.delete(keyOf(type));
    return { success: true };
  }),
});
