/** What makes pictures and videos on a machine, and what decides its small questions. */
import { z } from 'zod';
import { listOf, optionalFlag, optionalText } from '@/utils/lenient';
import type { MediaBackendCandidate } from '../models/modelBackends';
import type { RpcParams } from '../socket/localHost';
import { askOnce } from './confirmChange';
import { askMachine, type MachineAnswer, unwrapOrThrow } from './envelope';
import { changeModels } from './modelLists';
import type { ProfileList } from './models';
import { storeProfileCredential } from './profileCredentials';

export type MediaCapability = 'vision' | 'imageGeneration' | 'videoGeneration';

const DecisionBackendsSchema = z.looseObject({
  backends: listOf(
    z.looseObject({
      id: z.string(),
      title: z.string().catch(''),
      kind: z.string().catch(''),
      /** Configured and ready. */
      available: z.boolean().catch(false),
      /** Whether the machine can use it at all. */
      supported: z.boolean().catch(true),
      /** The model that it uses now. */
      model: optionalText,
      defaultModel: optionalText,
      endpoint: optionalText,
      endpointConfigurable: optionalFlag,
      acceptsKey: optionalFlag,
      keyConfigured: optionalFlag,
      /** Proposed as the name of the key's entry in the vault. */
      suggestedVaultId: optionalText,
    }),
  ),
  /** "auto", "disabled" or the id of a backend. */
  selected: z.string().catch('auto'),
  unavailableReason: optionalText,
});

export type DecisionBackendList = z.infer<typeof DecisionBackendsSchema>;
export type DecisionBackend = DecisionBackendList['backends'][number];

const LISTED_AS = {
  vision: 'visionBackend',
  imageGeneration: 'imageBackend',
  videoGeneration: 'videoBackend',
} as const satisfies Record<MediaCapability, keyof ProfileList>;

type OwnBackend = RpcParams & {
  /** Made once for each form, so that saving again adds no second backend. */
  id: string;
  /** A key that was typed in place of the reference goes to the machine's vault first. */
  credentialRef?: string;
};

export function machineSaveImageBackend(
  machineId: string,
  backend: OwnBackend & { capability: MediaCapability },
): Promise<MachineAnswer> {
  const { id, name, capability, credentialRef: typed } = backend;
  const candidatesIn = (list?: ProfileList) => list?.[LISTED_AS[capability]]?.candidates;
  const isAdded = (list: ProfileList, before?: ProfileList) => {
    const known = candidatesIn(before)?.map(({ key }) => key);
    // Some machines choose the key themselves.
    const isIt = ({ key, label }: MediaBackendCandidate) => key === id || label === name;
    return !!known && candidatesIn(list)?.some((found) => isIt(found) && !known.includes(found.key));
  };
  const send = async () => {
    const credentialRef = typed && (await storeProfileCredential(machineId, typed));
    return askMachine(machineId, 'save-image-backend', { ...backend, credentialRef });
  };
  return changeModels(machineId, 'save-image-backend', backend, isAdded, send);
}

export const machineSaveVideoBackend = (machineId: string, backend: OwnBackend) =>
  machineSaveImageBackend(machineId, { ...backend, capability: 'videoGeneration' });

/** Null leaves the choice to the machine. */
export const machineSetDefaultImageBackend = (
  machineId: string,
  backend: string | null,
  capability: MediaCapability = 'imageGeneration',
) =>
  changeModels(
    machineId,
    'set-default-image-backend',
    { backend, capability },
    (list) => list[LISTED_AS[capability]]?.selected === backend,
  );

export const machineDeleteVideoBackend = (machineId: string, backend: string) =>
  changeModels(machineId, { removal: 'delete-video-backend' }, { backend }, ({ videoBackend }) =>
    videoBackend?.candidates.every(({ key }) => key !== backend),
  );

export async function machineListDecisionBackends(machineId: string): Promise<DecisionBackendList> {
  const answer = await askMachine(machineId, 'list-decision-backends');
  return DecisionBackendsSchema.parse(unwrapOrThrow(answer, 'list-decision-backends failed'));
}

/** Null leaves the choice to the machine, "disabled" turns decisions off. */
export const machineSetDecisionBackend = (
  machineId: string,
  backend: string | null,
  model?: string,
  modality?: string,
) =>
  changeDecisions(
    machineId,
    'set-decision-backend',
    { backend, model, modality },
    ({ selected, backends }) =>
      selected === (backend ?? 'auto') && (model === undefined || hasModel(backends, backend, model)),
  );

/** Changes the model of a backend without choosing that backend. */
export const machineSetDecisionModel = (machineId: string, modelBackend: string, model: string) =>
  changeDecisions(machineId, 'set-decision-backend', { modelBackend, model }, ({ backends }) =>
    hasModel(backends, modelBackend, model),
  );

export const machineSetDecisionEndpoint = (machineId: string, backend: string, url: string | null) =>
  changeDecisions(machineId, 'set-decision-endpoint', { backend, url }, ({ backends }) =>
    backends.some(({ id, endpoint }) => id === backend && (endpoint || null) === url),
  );

/** The reference names an entry of the machine's vault; the key itself is never sent. */
export const machineSetDecisionKey = (machineId: string, backend: string, reference: string | null) =>
  askMachine(machineId, 'set-decision-key', { backend, reference });

/** Without a model, a backend has its default. */
const hasModel = (backends: readonly DecisionBackend[], backend: string | null, model: string) =>
  backends.some((listed) => listed.id === backend && listed.model === (model || listed.defaultModel));

/** If the answer is lost, `isDone` gets the new list. */
const changeDecisions = (
  machineId: string,
  method: string,
  params: RpcParams,
  isDone: (list: DecisionBackendList) => boolean,
): Promise<MachineAnswer> =>
  askOnce(
    machineId,
    method,
    params,
    async () => isDone(await machineListDecisionBackends(machineId)) && { success: true },
  );
