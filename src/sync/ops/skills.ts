/** The instructions that agents load: a machine's own skills, an organisation's, and those of the skill hub. */
import { z } from 'zod';
import { createMachineReader } from '@/loading/machineReader';
import { failureText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { lenient, listOf, optionalFlag, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { refusalError } from '@/utils/rpcError';
import type { RpcParams } from '../socket/localHost';
import type { MachineRpcOptions } from '../socket/relayedCalls';
import {
  askMachine,
  foldFailure,
  type MachineAnswer,
  refusal,
  requireField,
  throwIfRefused,
  unwrapOrThrow,
  withPayload,
} from './envelope';
import { LIST_RPC_OMIT } from './listRpcProjection';

const LITE_LIST_FRESH_MS = 60_000;

const SkillFieldsSchema = z.looseObject({
  id: z.string(),
  name: z.string().catch(''),
  description: optionalText,
  version: optionalText,
  source: optionalText,
  enabled: z.boolean().catch(true),
  /** What the agent reads; left out of the light list. */
  instructions: optionalText,
  /** The agent needs it, so that it can't be turned off. */
  essential: optionalFlag,
  /** Only the user's organisation changes it. */
  locked: optionalFlag,
  hasScripts: optionalFlag,
  /** The plugin that brought it. */
  pluginId: optionalText,
  /** Its folder on the machine. */
  path: optionalText,
  /** The user's copy takes the place of a built-in skill. */
  overridesBuiltin: optionalFlag,
  modifiedLocally: optionalFlag,
  shadowedByPlugin: optionalFlag,
  shadowedByEnterprise: optionalFlag,
});

/** A skill without a name goes by its id. */
const SkillSchema = SkillFieldsSchema.transform((skill) => ({ ...skill, name: skill.name || skill.id }));

export type Skill = z.infer<typeof SkillSchema>;

const EnterpriseStatusSchema = z.object({
  /** Without the key nothing that the organisation hands out can be verified. */
  publicKeyBaked: optionalFlag,
  publicKeyId: optionalText,
  /** How the latest sync went. */
  state: lenient(
    z.object({
      /** Milliseconds, or a date as text. */
      lastSuccessAt: lenient(z.union([z.number(), z.string()])),
      lastOutcome: optionalText,
      lastError: optionalText,
      lastErrorCode: optionalText,
    }),
  ),
});

/** How the skills that an organisation hands out reach a machine. */
export type EnterpriseSkillsStatus = z.infer<typeof EnterpriseStatusSchema>;

const LoadErrorSchema = z.object({ name: z.string(), dir: z.string(), error: z.string() });

/** The folder of a skill that the machine could not read. */
export type SkillLoadError = z.infer<typeof LoadErrorSchema>;

const SkillListSchema = z.object({
  skills: listOf(SkillSchema),
  enterprise: lenient(EnterpriseStatusSchema),
  loadErrors: lenient(z.array(z.unknown()).transform((rows) => readRows(rows, LoadErrorSchema))),
  /** How many more there are. */
  loadErrorsOmitted: optionalNumber,
  /** Where the user's own skills lie. */
  userRoot: optionalText,
});

const HubSkillSchema = z.looseObject({
  slug: z.string(),
  name: z.string().catch(''),
  description: optionalText,
  stats: lenient(z.object({ downloads: optionalNumber })),
  installed: optionalFlag,
  updateAvailable: optionalFlag,
});

/** An entry of the marketplace that the machine gets skills from. */
export type HubSkill = z.infer<typeof HubSkillSchema>;

const HubListSchema = z.object({ skills: listOf(HubSkillSchema) });

/** After a failure `skills` is empty, and `error` says why. */
export type SkillList = MachineAnswer & z.infer<typeof SkillListSchema>;

/** The skills of each machine without their instructions, for all views that show them. */
export const skillLists = createMachineReader<SkillList>(
  'skills',
  (machineId) => askForSkills(machineId, { omit: LIST_RPC_OMIT['list-skills'] }),
  { freshMs: LITE_LIST_FRESH_MS },
);

const fullCalls = new InflightDedupe<SkillList>();

/** Screens that open at once share one call. */
export function machineListSkills(machineId: string): Promise<SkillList> {
  return fullCalls.run(machineId, () => askForSkills(machineId).catch(asFailedList));
}

/** The same as `skillLists`, for callers that go on without the list when it can't be read. */
export function machineListSkillsLite(machineId: string): Promise<SkillList> {
  return skillLists.read(machineId).catch(asFailedList);
}

export const invalidateSkillListLite = (machineId: string): void => skillLists.invalidate(machineId);

/** The whole skill; null when the machine has none with this id. */
export async function machineGetSkillDetails(machineId: string, skillId: string): Promise<Skill | null> {
  const answer = await askMachine(machineId, 'get-skill', { skillId });
  return SkillSchema.safeParse(throwIfRefused(answer, 'get-skill failed').skill).data ?? null;
}

/** The reason names where the change came from. */
export const machineSetSkillEnabled = (
  machineId: string,
  skillId: string,
  enabled: boolean,
  reason: string,
) => foldFailure(() => changeSkills(machineId, 'set-skill-enabled', { skillId, enabled, reason }), refusal);

/** Of a built-in skill it deletes the user's own version, and the built-in one is back. */
export const machineDeleteSkill = (machineId: string, skillId: string) =>
  changeSkills(machineId, 'delete-skill', { skillId });

export async function machineEnterpriseSkillsStatus(
  machineId: string,
): Promise<EnterpriseSkillsStatus | undefined> {
  const answer = await askMachine(machineId, 'enterprise-skills-status');
  const { status } = unwrapOrThrow(answer, 'enterprise-skills-status failed');
  return EnterpriseStatusSchema.safeParse(status).data;
}

/** The machine fetches the organisation's skills now; `status` says how that went. */
export const machineEnterpriseSkillsSync = (machineId: string) =>
  withPayload(
    changeSkills(machineId, 'enterprise-skills-sync'),
    z.object({ status: lenient(EnterpriseStatusSchema) }),
  );

export const machineSkillhubFeatured = (machineId: string) =>
  withPayload(
    foldFailure(
      async () =>
        requireField(await askMachine(machineId, 'skillhub-featured'), 'skills', 'skillhub-featured failed'),
      refusal,
    ),
    HubListSchema,
  );

export const machineSkillhubSearch = (machineId: string, query: string, limit = 30) =>
  withPayload(
    foldFailure(() => askMachine(machineId, 'skillhub-search', { query, limit }), refusal),
    HubListSchema,
  );

/** Fails when a skill of that name was changed by the user or is a different one, unless `onConflict` is "replace". */
export const machineSkillhubInstall = (
  machineId: string,
  slug: string,
  displayName: string,
  onConflict?: 'replace',
) =>
  foldFailure(() => changeSkills(machineId, 'skillhub-install', { slug, displayName, onConflict }), refusal);

function changeSkills(machineId: string, method: string, params?: RpcParams): Promise<MachineAnswer> {
  return skillLists.change(machineId, () => askMachine(machineId, method, params));
}

async function askForSkills(machineId: string, options?: MachineRpcOptions): Promise<SkillList> {
  const request = askMachine(machineId, 'list-skills', {}, options);
  const list = await withPayload(
    request.then((answer) =>
      requireField(throwIfRefused(answer, 'list-skills failed'), 'skills', 'list-skills failed'),
    ),
    SkillListSchema,
  );
  if (list.error && list.skills.length === 0) throw refusalError(list.error);
  return list;
}

function asFailedList(error: unknown): SkillList {
  return { skills: [], error: failureText(error) };
}
