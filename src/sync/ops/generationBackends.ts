/** What makes pictures and videos on a machine, and what decides its small questions. */
import { z } from 'zod';
import { listOf, optionalFlag, optionalText } from '@/utils/lenient';
import type { RpcParams } from '../socket/localHost';
import { askMachine, type MachineAnswer, unwrapOrThrow } from './envelope';
import { changeModels } from './modelLists';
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

type OwnBackend = RpcParams & {
  /** Made once for each form, so that saving again adds no second backend. */
  id: string;
  /** A key that was typed in place of the reference goes to the machine's vault first. */
  credentialRef?: string;
};

export const machineSaveImageBackend = (
  machineId: string,
  backend: OwnBackend & { capability: MediaCapability },
): Promise<MachineAnswer> =>
  changeModels(machineId, 'save-image-backend', async () => {
    const { credentialRef: typed } = backend;
    return { ...backend, credentialRef: typed && (await storeProfileCredential(machineId, typed)) };
  });

export const machineSaveVideoBackend = (machineId: string, backend: OwnBackend) =>
  machineSaveImageBackend(machineId, { ...backend, capability: 'videoGeneration' });

/** Null leaves the choice to the machine. */
export const machineSetDefaultImageBackend = (
  machineId: string,
  backend: string | null,
  capability: MediaCapability = 'imageGeneration',
) => changeModels(machineId, 'set-default-image-backend', { backend, capability });

export const machineDeleteVideoBackend = (machineId: string, backend: string) =>
  changeModels(machineId, 'delete-video-backend', { backend });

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
) => askMachine(machineId, 'set-decision-backend', { backend, model, modality });

/** Changes the model of a backend without choosing that backend. */
export const machineSetDecisionModel = (machineId: string, modelBackend: string, model: string) =>
  askMachine(machineId, 'set-decision-backend', { modelBackend, model });

export const machineSetDecisionEndpoint = (machineId: string, backend: string, url: string | null) =>
  askMachine(machineId, 'set-decision-endpoint', { backend, url });

/** The reference names an entry of the machine's vault; the key itself is never sent. */
export const machineSetDecisionKey = (machineId: string, backend: string, reference: string | null) =>
  askMachine(machineId, 'set-decision-key', { backend, reference });
