/** A plugin that extends what a machine's agents can do, as the machine and the server's catalogue describe it. */
import { z } from 'zod';
import { lenient, listOf, optionalFlag, optionalText, readRows } from '@/utils/lenient';

const text = z.string().catch('');

/** Missing, and not empty, where the record doesn't have the list. */
const optionalListOf = <T>(row: z.ZodType<T>) =>
  lenient(z.array(z.unknown()).transform((rows) => readRows(rows, row)));

const PluginRecommendationSchema = z.looseObject({
  id: z.string(),
  title: text,
  description: text,
  icon: text,
  /** Without it, the plugin's colour is used. */
  color: optionalText,
  /** The text that is sent to the agent. Lists leave it out, and it is requested when it is needed. */
  prompt: text,
  /** It is offered although the plugin can't be used yet. */
  starterWhenUnavailable: optionalFlag,
});

/** The form in which a machine lists recommendations by themselves. */
export const MachineRecommendationSchema = PluginRecommendationSchema.extend({ pluginId: text });

const ContainerSchema = lenient(z.object({ container: z.string() }));

const PageSchema = z.looseObject({
  id: z.string(),
  title: text,
  /** The path of its HTML file within the plugin. */
  entry: optionalText,
  /** Where the app shows it. */
  slot: optionalText,
  /** The plugin's methods that the page may call. */
  rpc: listOf(z.string()),
  /** How phones and the desktop show it. */
  mobile: ContainerSchema,
  desktop: ContainerSchema,
});

const ComposerActionSchema = z.looseObject({
  id: z.string(),
  title: text,
  description: optionalText,
  icon: optionalText,
  color: optionalText,
  pluginId: optionalText,
  event: z.object({ type: text, url: text }),
});

const MessageActionSchema = z.object({
  id: z.string().min(1),
  /** The plugin's method that carries it out. */
  rpc: z.string().min(1),
  title: text,
  icon: optionalText,
  successIcon: optionalText,
});

const ArtifactSchema = z.looseObject({
  platform: z.string(),
  archiveUrl: optionalText,
  downloadEndpoint: optionalText,
  manifestUrl: optionalText,
  manifestEndpoint: optionalText,
  /** The hash of the archive. */
  sha256: optionalText,
});

export const ReleaseSchema = z.looseObject({ version: z.string(), platforms: listOf(ArtifactSchema) });

const PackageSchema = z.looseObject({
  source: optionalText,
  channel: optionalText,
  latestVersion: optionalText,
  /** The address of the list of releases. */
  indexUrl: optionalText,
  releases: listOf(ReleaseSchema),
});

const SecureInputFormSchema = z.object({
  title: text,
  description: text,
  buttonLabel: text,
  /** The plugin's name for what the secret is for. */
  action: z.string().min(1),
  placeholder: optionalText,
});

const ProfilePresetsSchema = z.object({
  name: text,
  models: listOf(
    z.object({ id: z.string(), name: text, contextWindowTokens: lenient(z.number().positive()) }),
  ),
  defaultModelId: optionalText,
  /** The regions in which the provider has accounts. A key belongs to a single region. */
  regions: listOf(z.object({ id: z.string(), label: text })),
  defaultRegion: optionalText,
  keyPlaceholder: optionalText,
  /** The model that compacts the conversations of the others. */
  compressModelId: optionalText,
});

const HostPluginAuthSchema = z.looseObject({
  mode: optionalText,
  command: optionalText,
  connectRecommendation: optionalText,
});

/** A source from which the plugin receives messages. */
const PluginMessageSourceSchema = z.looseObject({
  id: z.string(),
  name: optionalText,
  displayName: optionalText,
  /** Each "account" that the user connects is a source of its own; others are there once. */
  instantiation: optionalText,
  connectSkill: optionalText,
  category: optionalText,
});

export const HostPluginSchema = z.looseObject({
  id: z.string().min(1),
  name: text,
  description: text,
  icon: text,
  /** As #RRGGBB: tints are made by adding an alpha, which no other notation allows. */
  color: z
    .string()
    .regex(/^#[0-9a-f]{6}$/i)
    .catch('#888888'),
  iconUrl: optionalText,
  bannerUrl: optionalText,
  enabled: z.boolean().catch(true),
  enabledByDefault: optionalFlag,
  /** "enabled", "disabled" or, when it still has to be set up or connected, "needs_config". */
  status: text,
  /** The plugin can't be switched off. */
  essential: optionalFlag,
  installed: optionalFlag,
  installedVersion: optionalText,
  /** The version that is shown. */
  version: optionalText,
  /** False where the machine can't run it. */
  supported: optionalFlag,
  unsupportedReason: optionalText,
  /** Missing for a plugin that needs no installation. */
  package: lenient(PackageSchema.nullable()),
  origin: lenient(z.enum(['builtin', 'store', 'user'])),
  /** The plugin is installed without asking. */
  autoInstall: optionalFlag,
  featured: optionalFlag,
  /** Ids of plugins that it needs. */
  dependencies: optionalListOf(z.string()),
  developer: optionalText,
  category: optionalText,
  website: optionalText,
  privacyUrl: optionalText,
  termsUrl: optionalText,
  capabilities: listOf(z.string()),
  surfaces: listOf(z.string()),
  vendors: listOf(z.string()),
  mcpServers: optionalListOf(z.object({ name: z.string(), icon: optionalText })),
  bundledSkills: optionalListOf(z.object({ id: z.string(), name: text, description: optionalText })),
  auth: lenient(HostPluginAuthSchema.nullable()),
  /** A vendor's own program, which the plugin drives. */
  externalCli: lenient(
    z
      .looseObject({
        binary: optionalText,
        authCommand: optionalText,
        /** These two deliver messages from outside. */
        streamCommand: optionalText,
        unreadCommand: optionalText,
        /** Reports whether the program is signed in. */
        statusCommand: optionalText,
        connectSkill: optionalText,
      })
      .nullable(),
  ),
  messageSources: optionalListOf(PluginMessageSourceSchema),
  /** The vendor's subscription that it connects; `oauth` when that is done on a page of the vendor. */
  subscription: lenient(
    z
      .looseObject({
        vendor: optionalText,
        title: optionalText,
        oauth: lenient(z.looseObject({ provider: optionalText, label: optionalText }).nullable()),
      })
      .nullable(),
  ),
  /** The vendor whose quota the plugin measures. */
  quota: lenient(z.looseObject({ vendor: optionalText }).nullable()),
  /** The secret for which a dialog of the app asks the user, and which it seals for the plugin. */
  secureInputForm: lenient(SecureInputFormSchema.nullable()),
  /** The models that one key of a provider's plan opens. */
  profilePresets: lenient(ProfilePresetsSchema.nullable()),
  /** Schemes of links that other apps open for it. */
  externalLinks: lenient(z.looseObject({ schemes: listOf(z.string()) }).nullable()),
  recommendations: listOf(PluginRecommendationSchema),
  pages: listOf(PageSchema),
  composerActions: listOf(ComposerActionSchema),
  /** Actions that are offered under a reply. */
  messageActions: listOf(MessageActionSchema),
  /**
   * What it adds to the places in the interface that anyone can add to. They are kept as declared, because the abilities
   * page lists those that this app can't show; `SlotEntrySchema` reads the others.
   */
  entries: listOf(z.looseObject({ id: z.string() })),
});

export type HostPlugin = z.infer<typeof HostPluginSchema>;
export type HostPluginPackage = z.infer<typeof PackageSchema>;
export type HostPluginRelease = z.infer<typeof ReleaseSchema>;
export type HostPluginArtifact = z.infer<typeof ArtifactSchema>;
export type PluginPage = z.infer<typeof PageSchema>;
export type PluginSecureInputForm = z.infer<typeof SecureInputFormSchema>;
export type PluginProfilePresets = z.infer<typeof ProfilePresetsSchema>;
export type PluginMessageAction = z.infer<typeof MessageActionSchema>;
export type PluginRecommendation = z.infer<typeof PluginRecommendationSchema>;
export type PluginComposerAction = z.infer<typeof ComposerActionSchema>;

export type MachineRecommendation = z.infer<typeof MachineRecommendationSchema>;

export type HostPluginListResult = {
  plugins: readonly HostPlugin[];
  /** Why the machine's own list may be missing. */
  error?: string;
  /** Why the machine's own list is missing, also when the catalogue's plugins take its place. */
  machineError?: string;
};

export function hostPluginIsUnsupported({ supported }: HostPlugin): boolean {
  return supported === false;
}

/** What the user's computer runs to connect the plugin. Without it there is nothing to connect. */
export function hostPluginAuthCommand({ auth, externalCli }: HostPlugin): string | undefined {
  return auth?.command || externalCli?.authCommand || undefined;
}

/** "agent" is connected in a conversation, "terminal" by a command on the machine. */
export function hostPluginAuthMode({ auth }: HostPlugin): 'agent' | 'terminal' {
  return auth?.mode === 'agent' ? 'agent' : 'terminal';
}

/** The one whose prompt connects the plugin. */
export function hostPluginConnectRecommendation({
  auth,
  recommendations,
}: HostPlugin): PluginRecommendation | null {
  return recommendations.find(({ id }) => id === auth?.connectRecommendation) ?? recommendations[0] ?? null;
}
