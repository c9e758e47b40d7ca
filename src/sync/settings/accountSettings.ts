/** The settings that follow the account from device to device: the record, its lenient parse and its merge. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { AIBackendProfileSchema } from './backendProfile';
import { deepFreeze, withDefaults } from './records';

export const SUPPORTED_SCHEMA_VERSION = 2;

const RECENT_MACHINE_PATHS_MAX = 10;

const DismissedWarningsSchema = z.object({
  claude: z.boolean().optional(),
  codex: z.boolean().optional(),
  gemini: z.boolean().optional(),
});

/**
 * No field has a default here: a change of one setting is parsed with the partial form, and defaults would
 * make a whole record of it, which then overwrites the account's other settings.
 */
export const SettingsSchema = z.object({
  schemaVersion: z.number(),
  viewInline: z.boolean(),
  inferenceOpenAIKey: z.string().nullable(),
  expandTodos: z.boolean(),
  showLineNumbers: z.boolean(),
  showLineNumbersInToolViews: z.boolean(),
  wrapLinesInDiffs: z.boolean(),
  analyticsOptOut: z.boolean(),
  experiments: z.boolean(),
  useEnhancedSessionWizard: z.boolean(),
  alwaysShowContextSize: z.boolean(),
  agentInputEnterToSend: z.boolean(),
  avatarStyle: z.string(),
  showFlavorIcons: z.boolean(),
  compactActiveSessions: z.boolean(),
  hideInactiveSessions: z.boolean(),
  reviewPromptAnswered: z.boolean(),
  reviewPromptLikedApp: z.boolean().nullable(),
  preferredLanguage: z.string().nullable(),
  recentMachinePaths: z.array(z.object({ machineId: z.string(), path: z.string() })),
  lastUsedAgent: z.string().nullable(),
  lastUsedPermissionMode: z.string().nullable(),
  lastUsedModelMode: z.string().nullable(),
  lastUsedRuntimeProfileId: z.string().nullable(),
  lastUsedRuntimeEffort: z.string().nullable(),
  profiles: z.array(AIBackendProfileSchema),
  lastUsedProfile: z.string().nullable(),
  favoriteDirectories: z.array(z.string()),
  favoriteMachines: z.array(z.string()),
  voiceEnabled: z.boolean(),
  voiceProvider: z.string(),
  voiceModel: z.string().nullable(),
  voiceTimbre: z.string().nullable(),
  voiceDelegateProfileId: z.string().nullable(),
  voiceQuietHoursStart: z.number(),
  voiceQuietHoursEnd: z.number(),
  dismissedCLIWarnings: z.object({
    perMachine: z.record(z.string(), DismissedWarningsSchema).default(() => ({})),
    global: DismissedWarningsSchema.default(() => ({})),
  }),
});

export type Settings = z.infer<typeof SettingsSchema>;

const PartialSettingsSchema = SettingsSchema.partial();

function createDefaults(): Settings {
  return {
    schemaVersion: SUPPORTED_SCHEMA_VERSION,
    viewInline: false,
    inferenceOpenAIKey: null,
    expandTodos: true,
    showLineNumbers: true,
    showLineNumbersInToolViews: false,
    wrapLinesInDiffs: false,
    analyticsOptOut: false,
    experiments: true,
    useEnhancedSessionWizard: false,
    alwaysShowContextSize: false,
    agentInputEnterToSend: true,
    avatarStyle: 'brutalist',
    showFlavorIcons: false,
    compactActiveSessions: false,
    hideInactiveSessions: false,
    reviewPromptAnswered: false,
    reviewPromptLikedApp: null,
    preferredLanguage: null,
    recentMachinePaths: [],
    lastUsedAgent: null,
    lastUsedPermissionMode: null,
    lastUsedModelMode: null,
    lastUsedRuntimeProfileId: null,
    lastUsedRuntimeEffort: null,
    profiles: [],
    lastUsedProfile: null,
    favoriteDirectories: ['~/src', '~/Desktop', '~/Documents'],
    favoriteMachines: [],
    voiceEnabled: false,
    voiceProvider: 'qwen',
    voiceModel: null,
    voiceTimbre: null,
    voiceDelegateProfileId: null,
    voiceQuietHoursStart: 22,
    voiceQuietHoursEnd: 8,
    dismissedCLIWarnings: { perMachine: {}, global: {} },
  };
}

export const settingsDefaults = deepFreeze(createDefaults());

/** A full record from any value. One unreadable field gives up all named ones: see `isReadableSettings`. */
export function settingsParse(input: unknown): Settings {
  if (!isJsonObject(input)) return createDefaults();
  const extraKeys = Object.fromEntries(
    Object.entries(input).filter(([key]) => !Object.hasOwn(SettingsSchema.shape, key)),
  );
  const parsed = PartialSettingsSchema.safeParse(input);
  if (!parsed.success) return { ...createDefaults(), ...extraKeys };

  const settings = parsed.data;
  if (settings.preferredLanguage === 'zh') settings.preferredLanguage = 'zh-Hans';
  // The setting's name of earlier versions; other devices of the account may still write it.
  const { compactSessionView } = input;
  if (typeof compactSessionView === 'boolean') settings.compactActiveSessions ??= compactSessionView;
  return { ...withDefaults(createDefaults(), settings), ...extraKeys };
}

/**
 * Whether `settingsParse` keeps the record's named fields. Where it does not, its result must never be sent
 * back: the account would lose every setting on all devices. Lay the change over the raw record instead.
 */
export function isReadableSettings(input: unknown): boolean {
  return isJsonObject(input) && PartialSettingsSchema.safeParse(input).success;
}

/** A stored change of some settings; one that cannot be read is no change. */
export function settingsChangeParse(input: unknown): Partial<Settings> {
  return PartialSettingsSchema.safeParse(input).data ?? {};
}

export function applySettings(settings: Partial<Settings>, delta: Partial<Settings>): Settings {
  return withDefaults(createDefaults(), { ...settings, ...delta });
}

type MachinePath = Settings['recentMachinePaths'][number];

/** The pair used last stands first, and none stands twice. */
export function withRecentMachinePath(recent: readonly MachinePath[], used: MachinePath): MachinePath[] {
  const others = recent.filter(({ machineId, path }) => machineId !== used.machineId || path !== used.path);
  return [used, ...others].slice(0, RECENT_MACHINE_PATHS_MAX);
}
