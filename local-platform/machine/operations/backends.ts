/** What makes videos and small decisions on this machine. Nothing is ever asked of the endpoints. */
import { z } from 'zod';
import { OperationError, type RecordStore } from '../../contract';
import type { Vault } from '../vault';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

const reference = z.string().startsWith('secret://');

function assertInVault(vault: Vault, name: string): void {
  if (vault.hint(name) === undefined) throw new OperationError(`The vault has no entry ${name}.`);
}

type OwnVideo = { id: string; name: string };

const MANAGED_VIDEO = { key: 'managed', label: 'Stand-in for videos', kind: 'managed', available: true };
const OWN_VIDEO_PREFIX = 'machine/video-backend/';
const chosenKey = (capability: string) => `machine/backend/${capability}`;

/** As the list of profiles tells it. */
export function videoBackend(store: RecordStore) {
  const own = store.entries<OwnVideo>(OWN_VIDEO_PREFIX).map(([, { id, name }]) => ({
    key: id,
    label: name,
    kind: 'byok',
    available: true,
  }));
  return {
    selected: store.get<string>(chosenKey('videoGeneration')) ?? null,
    candidates: [MANAGED_VIDEO, ...own],
  };
}

const DECISION_BACKENDS = [
  { id: 'own-key', title: 'Stand-in by key', kind: 'byok', model: 'judge-1', suggestedVaultId: 'judge' },
  { id: 'own-server', title: 'Own server', kind: 'custom', model: 'judge-local' },
  { id: 'future', title: 'Stand-in of tomorrow', kind: 'managed', model: 'judge-2', supported: false },
];

type DecisionState = { model?: string; endpoint?: string; key?: string };

const decisionKey = (id: string) => `machine/decision/${id}`;

function decisionBackends(store: RecordStore) {
  const backends = DECISION_BACKENDS.map((backend) => {
    const { key, endpoint, model = backend.model } = store.get<DecisionState>(decisionKey(backend.id)) ?? {};
    const available = backend.kind === 'custom' ? !!endpoint : !!key;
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
  const selected = store.get<string>(chosenKey('decision')) ?? 'auto';
  const chosen = backends.find(({ id }) => id === selected);
  const unavailableReason =
    chosen && !chosen.available ? `${chosen.title} is not configured yet.` : undefined;
  return { success: true, selected, backends, unavailableReason };
}

export const backendOperations = ({ store, vault }: MachineParts): Operations => {
  const changeDecision = (id: string, change: DecisionState) => {
    if (!DECISION_BACKENDS.some((backend) => backend.id === id)) throw new OperationError(`No backend ${id}`);
    store.set(decisionKey(id), { ...store.get<DecisionState>(decisionKey(id)), ...change });
    return { success: true };
  };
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
      z.object({
        id: z.string(),
        name: z.string().min(1),
        baseUrl: z.url({ protocol: /^https$/ }),
        credentialRef: reference,
        capability: z.literal('videoGeneration'),
      }),
      ({ id, name, credentialRef }) => {
        assertInVault(vault, credentialRef);
        store.set(OWN_VIDEO_PREFIX + id, { id, name } satisfies OwnVideo);
        return { success: true };
      },
    ),

    'delete-video-backend': operation(z.object({ backend: z.string() }), ({ backend }) => {
      store.delete(OWN_VIDEO_PREFIX + backend);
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
        if (key) assertInVault(vault, key);
        return changeDecision(backend, { key: key ?? undefined });
      },
    ),
  };
};
