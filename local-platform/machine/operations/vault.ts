/**
 * The vault plugin, the secrets that clients seal for any plugin, and the pairing of the devices that may use the
 * vault.
 */
import { createHash } from 'node:crypto';
import { z } from 'zod';
import { OperationError } from '../../contract';
import { NewPairingSchema } from '../deviceTrust';
import { SealedInput } from '../sealedInput';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * The id under which plugin calls reach the vault. Calls with this id get the stricter trust rules
 * below.
 */
const VAULT = 'agent-secrets';
/** The method with which any device of the account stores the key of a model profile. */
const PROFILE_KEY = 'profile-store';

const ofPairing = z.object({ pairId: z.string() });
const ofEntry = z.object({ id: z.string() });
/**
 * The proof of a device stays unknown here, because trust.check examines it. It is optional, since
 * the owner and the storing of a profile key need none.
 */
const BeginSchema = z.object({ action: z.string(), deviceAuth: z.unknown().optional() });
const SubmitSchema = z.looseObject({
  challengeId: z.string(),
  sealed: z.string(),
  deviceAuth: z.unknown().optional(),
  id: z.string().default(''),
});

/** Only the person at the computer may use these operations. */
const forOwner =
  <Params>(run: (params: Params) => unknown) =>
  (params: Params, isOwner: boolean) => {
    // Throws before the operation runs, so nothing is read or decided for anybody else.
    if (!isOwner) throw new OperationError('Only the app on the computer itself can do this.');
    return run(params);
  };

/**
 * A device can start a pairing, reveal its nonce and ask for the status by itself. Seeing the
 * pending pairings, deciding on one and revealing a secret go through forOwner.
 */
export const vaultOperations = ({ vault, trust }: MachineParts): Operations => ({
  'device-trust-pair-start': operation(NewPairingSchema, async (device) => ({
    success: true,
    data: await trust.start(device),
  })),
  'device-trust-pair-reveal': operation(
    ofPairing.extend({ deviceNonce: z.string() }),
    async ({ pairId, deviceNonce }) => ({ success: true, data: await trust.reveal(pairId, deviceNonce) }),
  ),
  'device-trust-pair-status': operation(ofPairing, ({ pairId }) => ({
    success: true,
    data: trust.status(pairId),
  })),
  'device-trust-pending': operation(
    NO_PARAMS,
    forOwner(() => ({ success: true, data: trust.pending() })),
  ),
  'device-trust-approve': operation(
    ofPairing.extend({ sas: z.string(), approve: z.boolean() }),
    forOwner(({ pairId, sas, approve }) => trust.decide(pairId, sas, approve)),
  ),

  'secret-reveal': operation(
    ofEntry,
    forOwner(async ({ id }) => {
      const value = await vault.read(id);
      // Only null means locked. An empty secret is a value and is returned as one.
      return value === null
        ? { success: false, code: 'locked', error: 'The vault is locked.' }
        : { success: true, data: { value } };
    }),
  ),
});

/**
 * The parameters arrive unchecked, so each method that uses them parses them itself.
 */
type PluginMethod = (params: Record<string, unknown>, isOwner: boolean) => unknown;

/** The methods that the host offers to plugins. Returns `undefined` for any other. */
export function createHostMethods({
  vault,
  trust,
}: Pick<MachineParts, 'vault' | 'trust'>): (pluginId: string, method: string) => PluginMethod | undefined {
  // Shared by begin and submit: it knows the purpose of each issued challenge, and open returns
  // that purpose with the decrypted text.
  const input = new SealedInput<{ pluginId: string; action: string }>();

  const begin =
    (pluginId: string): PluginMethod =>
    async (params, isOwner) => {
      const { action, deviceAuth } = BeginSchema.parse(params);
      // A paired device that begins “set” for the vault must prove itself. The same device needs
      // no proof for “profile-store” or for another plugin, and the owner never does.
      const needsTrust = pluginId === VAULT && action !== PROFILE_KEY && !isOwner;
      // The result isn't used, so a refusal has to come as an exception. It comes before the
      // challenge is issued.
      if (needsTrust) await trust.check(deviceAuth, 'secure-input-begin', [pluginId, action]);
      const issued = await input.issue({ pluginId, action });
      const { challengeId, publicKey } = issued;
      // Ties the public key to this challenge, plugin and action, so a client can verify that the
      // key comes from this host before it seals a secret with it.
      const hostSignature = await trust.sign('secure-input-key', challengeId, publicKey, pluginId, action);
      return { ...issued, hostSignature };
    };

  const submit =
    (pluginId: string): PluginMethod =>
    async (params, isOwner) => {
      const { challengeId, sealed, deviceAuth, id } = SubmitSchema.parse(params);
      // What happens to the text depends on the purpose recorded at begin, not on an action in
      // these parameters. A challenge that was begun for one action can't be used for another.
      const { text, purpose } = input.open(challengeId, sealed);
      if (purpose.pluginId !== pluginId) throw new OperationError('This key is for another plugin.');
      // The other plugins here don't use secrets, and drop them.
      if (pluginId !== VAULT) return { message: 'The plugin has it.' };
      // Has to stand before the trust check, to match the exception that begin makes for this
      // action.
      if (purpose.action === PROFILE_KEY) return vault.keepProfileKey(text);
      if (!isOwner) {
        // The digest makes the device's proof apply to exactly this sealed text, and the challenge
        // id to this one submission.
        const digest = createHash('sha256').update(sealed).digest('hex');
        await trust.check(deviceAuth, 'secure-input-submit', [pluginId, challengeId, digest]);
      }
      switch (purpose.action) {
        case 'init':
          await vault.create(text);
          return { message: 'The vault is created.' };
        case 'unlock':
          await vault.unlock(text);
          return { message: 'The vault is unlocked.' };
        case 'set':
          await vault.keep(id, text);
          return { message: `${id} is stored.` };
        default:
          // Begin accepts any action, so an unknown one is noticed here.
          throw new OperationError(`The vault cannot ${purpose.action}.`);
      }
    };

  // With a Map, a name such as “toString” gives undefined, where a plain object would return an
  // inherited function.
  const ofVault = new Map<string, PluginMethod>([
    ['status', () => vault.status()],
    ['list', () => vault.list()],
    ['lock', () => vault.lock()],
    ['import-legacy', () => vault.importLegacy()],
    ['delete', (params) => vault.delete(ofEntry.parse(params).id)],
    [
      'describe',
      (params) => {
        const { id, description } = ofEntry.extend({ description: z.string() }).parse(params);
        vault.describe(id, description);
      },
    ],
  ]);

  // The platform methods exist for every plugin id, the others for the vault alone. The undefined
  // for the rest lets plugin-rpc go on to the memory and the plugins.
  return (pluginId, method) => {
    if (method === 'platform.plugin.getState') {
      return () => ({ capabilities: { rpcBuiltinCommandDependency: true } });
    }
    if (method === 'platform.secureInput.begin') return begin(pluginId);
    if (method === 'platform.secureInput.submit') return submit(pluginId);
    return pluginId === VAULT ? ofVault.get(method) : undefined;
  };
}
