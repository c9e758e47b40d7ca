/** The product variant that this build is, and what it fixes on the user's machines. */
import { buildSetting } from './buildSettings';

export type VariantId = 'standard' | 'tulv' | 'global' | 'orlet' | 'vessu';

export type VariantManifest = {
  id: VariantId;
  /** Other values of the build variable that select this variant. */
  aliases: readonly string[];
  /** Names the variant's own root directory on the user's machines. */
  hostRootSuffix: string | null;
  /** Null leaves every model in the catalogue. */
  lockedModelIds: ReadonlySet<string> | null;
  lockedModelBaseUrlFragment: string | null;
  defaultModelId: string | null;
  allowManagedProxy: boolean;
  defaultSkillhubUrl: string | null;
  defaultPluginMarketplaceUrl: string | null;
  defaultAgentRegistryUrl: string | null;
  /** Whether the composer offers the microphone. */
  voice: boolean;
};

/** Kinds of managed models for which an account needs a key of its own. At present there are none. */
export const MANAGED_LLM_KEY_FAMILIES: readonly string[] = [];

const LOCKED_MODEL_ID = 'deepseek-v4-flash';

export const STANDARD_VARIANT: VariantManifest = {
  id: 'standard',
  aliases: [],
  hostRootSuffix: null,
  lockedModelIds: null,
  lockedModelBaseUrlFragment: null,
  defaultModelId: null,
  allowManagedProxy: true,
  defaultSkillhubUrl: null,
  defaultPluginMarketplaceUrl: null,
  defaultAgentRegistryUrl: null,
  voice: true,
};

export const GENERATED_REGISTRY: readonly VariantManifest[] = [
  { ...STANDARD_VARIANT, id: 'tulv', aliases: ['grell'], hostRootSuffix: 'tulv', voice: false },
  { ...STANDARD_VARIANT, id: 'global' },
  { ...STANDARD_VARIANT, id: 'orlet', hostRootSuffix: 'orlet' },
  {
    ...STANDARD_VARIANT,
    id: 'vessu',
    hostRootSuffix: 'vessu',
    lockedModelIds: new Set([LOCKED_MODEL_ID]),
    lockedModelBaseUrlFragment: buildSetting('NORVO_LOCKED_MODEL_HOST') || 'api.deepseek.com',
    defaultModelId: LOCKED_MODEL_ID,
    allowManagedProxy: false,
    voice: false,
  },
];

export const NORVO_BUILD_VARIANT = buildSetting('NORVO_BUILD_VARIANT').toLowerCase();

export function manifestForId(id: string): VariantManifest {
  return GENERATED_REGISTRY.find((row) => row.id === id || row.aliases.includes(id)) ?? STANDARD_VARIANT;
}

export const buildVariant = manifestForId(NORVO_BUILD_VARIANT);
