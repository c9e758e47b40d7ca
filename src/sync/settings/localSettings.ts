/** The settings of this device alone. They are never sent to the server. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { DEFAULT_DESKTOP_SIDEBAR_INTENT, migrateDesktopSidebarSettings } from './desktopSidebarSettings';
import { deepFreeze, withDefaults } from './records';

export const LocalSettingsSchema = z.object({
  debugMode: z.boolean(),
  devModeEnabled: z.boolean(),
  commandPaletteEnabled: z.boolean(),
  themePreference: z.enum(['light', 'dark', 'adaptive']),
  customThemeSpec: z.string().nullable(),
  acknowledgedCliVersions: z.record(z.string(), z.string()),
  selectedMachineIdFilter: z.string().nullable(),
  skipContinuousBrowsingConfirm: z.boolean(),
  desktopSidebar: z.object({ mode: z.enum(['auto', 'rail']), width: z.number().nullable() }),
  remoteBrowserViewerWidth: z.number().nullable(),
  localSetupCompletedAt: z.number(),
  defaultedToLocalMachine: z.boolean(),
  autoCreatedFirstSession: z.boolean(),
  projectSortMode: z.enum(['recency', 'manual']),
  dictationStreaming: z.boolean(),
  dictationRewrite: z.boolean(),
  diskHintDismissals: z.record(
    z.string(),
    z.object({ level: z.enum(['ok', 'notice', 'urgent', 'critical']), atMs: z.number() }),
  ),
  workspaceAggregationOnboardingSeen: z.boolean(),
});

export type LocalSettings = z.infer<typeof LocalSettingsSchema>;

const StoredLocalSettingsSchema = LocalSettingsSchema.partial().loose();

/** Settings of earlier versions: they are left out of every parse and so vanish at the next save. */
export const RETIRED_LOCAL_SETTING_KEYS: readonly string[] = [
  'externalVendorsEnabledByMachine',
  'attentionHomeEnabled',
  'attentionPreferredMode',
  'markdownCopyV2',
  'workbenchMode',
];

function createDefaults(): LocalSettings {
  return {
    debugMode: false,
    devModeEnabled: false,
    commandPaletteEnabled: false,
    themePreference: 'adaptive',
    customThemeSpec: null,
    acknowledgedCliVersions: {},
    selectedMachineIdFilter: null,
    skipContinuousBrowsingConfirm: false,
    desktopSidebar: { ...DEFAULT_DESKTOP_SIDEBAR_INTENT },
    remoteBrowserViewerWidth: null,
    localSetupCompletedAt: 0,
    defaultedToLocalMachine: false,
    autoCreatedFirstSession: false,
    projectSortMode: 'recency',
    dictationStreaming: true,
    dictationRewrite: true,
    diskHintDismissals: {},
    workspaceAggregationOnboardingSeen: false,
  };
}

export const localSettingsDefaults = deepFreeze(createDefaults());

export function localSettingsParse(input: unknown): LocalSettings {
  const current = migrateDesktopSidebarSettings(isJsonObject(input) ? withoutRetiredKeys(input) : input);
  return withDefaults(createDefaults(), StoredLocalSettingsSchema.safeParse(current).data ?? {});
}

export function applyLocalSettings(
  current: Partial<LocalSettings>,
  delta: Partial<LocalSettings>,
): LocalSettings {
  return withDefaults(createDefaults(), { ...current, ...delta });
}

function withoutRetiredKeys(record: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record).filter(([key]) => !RETIRED_LOCAL_SETTING_KEYS.includes(key)),
  );
}
