/**
 * The backends that create and read images, create videos and take small decisions on this machine. Their endpoints are
 * never called.
 */
import { z } from 'zod';
import { OperationError, type RecordStore } from '../../contract';
import type { Subscriptions } from '../subscriptions';
import type { Vault } from '../vault';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * Checks only the form of a reference. Whether the entry exists is a separate question, which
 * assertInVault answers.
 */
const reference = z.string().startsWith('secret://');

/**
 * The fields that both variants of 'save-image-backend' share. The base URL must use https and the
 * model must not be empty, yet neither is stored afterwards: they are checked and then dropped.
 */
const ownMedia = z.object({
  id: z.string(),
  name: z.string().min(1),
  model: z.string().min(1),
  baseUrl: z.url({ protocol: /^https$/ }),
});

/**
 * Throws if the vault gives no hint for the name. Callers run it before they write to the store,
 * so a reference to a missing entry leaves nothing behind.
 */
function assertInVault(vault: Vault, name: string): void {
  if (vault.hint(name) === undefined) throw new OperationError(`The vault has no entry ${name}.`);
}

const CAPABILITIES = ['vision', 'imageGeneration', 'videoGeneration'] as const;
type Capability = (typeof CAPABILITIES)[number];

/**
 * Builds a candidate that needs no set-up, which is why it is available from the start.
 */
const managed = (key: string, label: string) => ({ key, label, kind: 'managed', available: true });
const MANAGED_MEDIA: Record<Capability, ReturnType<typeof managed>> = {
  vision: managed('eyes', 'Stand-in for eyes'),
  imageGeneration: managed('sketches', 'Stand-in for sketches'),
  videoGeneration: managed('managed', 'Stand-in for videos'),
};

/**
 * What the store keeps of a user's own backend. The capability is part of it because all own
 * backends share one key prefix and are sorted out by capability when they are read.
 */
type OwnMedia = { id: string; name: string; capability: Capability };

const OWN_MEDIA_PREFIX = 'machine/media-backend/';
/**
 * Holds the chosen backend for one task. The media capabilities use it, and so do the decisions,
 * under the task name 'decision'.
 */
const chosenKey = (capability: string) => `machine/backend/${capability}`;

/** The backends as the list of profiles shows them. */
export function mediaBackends(store: RecordStore, subscriptions: Subscriptions) {
  // Entries are pairs of key and value. The id is also inside the value, so the key can be
  // dropped.
  const all = store.entries<OwnMedia>(OWN_MEDIA_PREFIX).map(([, backend]) => backend);
  // Puts the managed candidate first and then the user's own backends for this capability. Without
  // a stored choice, selected is null.
  const backend = (capability: Capability) => ({
    selected: store.get<string>(chosenKey(capability)) ?? null,
    candidates: [
      MANAGED_MEDIA[capability],
      ...all
        .filter((own) => own.capability === capability)
        .map(({ id, name }) => ({ key: id, label: name, kind: 'byok', available: true })),
    ],
  });
  const images = backend('imageGeneration');
  // Connected subscriptions are candidates for images only, so they are added to that list below
  // and not inside the shared helper.
  const ofSubscriptions = subscriptions.connected().map((vendor) => ({
    key: vendor,
    label: 'Stand-in for paintings',
    model: 'brush-1',
    kind: 'subscription',
    available: true,
  }));
  return {
    visionBackend: backend('vision'),
    imageBackend: { ...images, candidates: [...images.candidates, ...ofSubscriptions] },
    videoBackend: backend('videoGeneration'),
  };
}

/**
 * The fixed set of decision backends. Their ids form the store keys, and changeDecision refuses
 * any id that isn't listed here.
 */
const DECISION_BACKENDS = [
  { id: 'own-key', title: 'Stand-in by key', kind: 'byok', model: 'judge-1', suggestedVaultId: 'judge' },
  { id: 'own-server', title: 'Own server', kind: 'custom', model: 'judge-local' },
  { id: 'future', title: 'Stand-in of tomorrow', kind: 'managed', model: 'judge-2', supported: false },
];

/**
 * The user's changes to one decision backend. An absent model means the default one, and key holds
 * a vault reference, not the secret itself.
 */
type DecisionState = { model?: string; endpoint?: string; key?: string };

const decisionKey = (id: string) => `machine/decision/${id}`;

/**
 * Merges the fixed list with the stored changes. Only whether a key is configured goes into the
 * answer, not its reference.
 */
function decisionBackends(store: RecordStore) {
  const backends = DECISION_BACKENDS.map((backend) => {
    // The default applies to an undefined model as well as to a missing one, so clearing the model
    // brings back the backend's own.
    const { key, endpoint, model = backend.model } = store.get<DecisionState>(decisionKey(backend.id)) ?? {};
    // A custom backend is ready once it has an endpoint, even without a key. The other kinds need
    // a key.
    const available = backend.kind === 'custom' ? !!endpoint : !!key;
    // The order matters. The backend's own fields follow supported, so 'future' keeps its false,
    // and the stored model follows them, so it replaces the default.
    return {
      supported: true,
      ...backend,
      defaultModel: backend.model,
      model,
      endpoint,
      keyConfigured: !!key,
      available,
    };
  });
  // 'auto' is no backend's id, so with it chosen stays undefined and no reason is given.
  const selected = store.get<string>(chosenKey('decision')) ?? 'auto';
  const chosen = backends.find(({ id }) => id === selected);
  const unavailableReason =
    chosen && !chosen.available ? `${chosen.title} is not configured yet.` : undefined;
  return { success: true, selected, backends, unavailableReason };
}

export const backendOperations = ({ store, vault }: MachineParts): Operations => {
  // Merges a change into the stored state. A field that is present but undefined clears the old
  // value: { model: 'a', key: 'k' } changed by { model: undefined } keeps the key and returns to
  // the default model. A field that is absent stays as it was.
  const changeDecision = (id: string, change: DecisionState) => {
    if (!DECISION_BACKENDS.some((backend) => backend.id === id)) throw new OperationError(`No backend ${id}`);
    store.set(decisionKey(id), { ...store.get<DecisionState>(decisionKey(id)), ...change });
    return { success: true };
  };
  // Null removes the choice, so that readers fall back to their own default: null for media,
  // 'auto' for decisions.
  const choose = (task: string, backend: string | null) => {
    if (backend === null) store.delete(chosenKey(task));
    else store.set(chosenKey(task), backend);
    return { success: true };
  };

  return {
    'set-default-image-backend': operation(
      z.object({ backend: z.string().nullable(), capability: z.string() }),
      ({ backend, capability }) => choose(capability, backend),
    ),

    'save-image-backend': operation(
      z.discriminatedUnion('capability', [
        ownMedia.extend({ capability: z.literal('videoGeneration'), credentialRef: reference }),
        ownMedia.extend({ capability: z.enum(['vision', 'imageGeneration']), apiKey: z.string().min(1) }),
      ]),
      (backend) => {
        // Only the video variant has a credentialRef, so its presence tells the two variants
        // apart. The check comes before the write.
        if ('credentialRef' in backend) assertInVault(vault, backend.credentialRef);
        // The key isn't stored, since the endpoint is never called.
        const { id, name, capability } = backend;
        // Saving under an id that is already in use replaces that entry.
        store.set(OWN_MEDIA_PREFIX + id, { id, name, capability } satisfies OwnMedia);
        return { success: true };
      },
    ),

    'delete-video-backend': operation(z.object({ backend: z.string() }), ({ backend }) => {
      store.delete(OWN_MEDIA_PREFIX + backend);
      return { success: true };
    }),

    'list-decision-backends': operation(NO_PARAMS, () => decisionBackends(store)),

    'set-decision-backend': operation(
      z.union([
        z.object({ modelBackend: z.string(), model: z.string() }),
        z.object({ backend: z.string().nullable() }),
      ]),
      (change) =>
        'model' in change
          ? changeDecision(change.modelBackend, { model: change.model || undefined })
          : choose('decision', change.backend),
    ),

    'set-decision-endpoint': operation(
      z.object({ backend: z.string(), url: z.url().nullable() }),
      ({ backend, url }) => changeDecision(backend, { endpoint: url ?? undefined }),
    ),

    'set-decision-key': operation(
      z.object({ backend: z.string(), reference: reference.nullable() }),
      ({ backend, reference: key }) => {
        // A null reference skips the vault and becomes undefined in the next step, which clears
        // the stored key.
        if (key) assertInVault(vault, key);
        return changeDecision(backend, { key: key ?? undefined });
      },
    ),
  };
};
