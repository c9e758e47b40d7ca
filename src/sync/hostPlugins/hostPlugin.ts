/** A plugin that extends what a machine's agents can do, as the machine and its catalogue describe it. */
import { z } from 'zod';
import { lenient, listOf, optionalFlag, optionalText } from '@/utils/lenient';

const text = z.string().catch('');

export const PluginRecommendationSchema = z.looseObject({
  id: z.string(),
  title: text,
  description: text,
  icon: text,
  /** The plugin's colour stands in. */
  color: optionalText,
  /** What is sent to the agent. Lists leave it out, and it is asked for when it is needed. */
  prompt: text,
  /** It is offered although the plugin can't be used yet. */
  starterWhenUnavailable: optionalFlag,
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
  sha256: optionalText,
});

export const ReleaseSchema = z.looseObject({ version: z.string(), platforms: listOf(ArtifactSchema) });

const PackageSchema = z.looseObject({
  latestVersion: optionalText,
  /** Describes the releases. */
  indexUrl: optionalText,
  releases: listOf(ReleaseSchema),
});

export const HostPluginSchema = z.looseObject({
  id: z.string().min(1),
  name: text,
  description: text,
  icon: text,
  /** As #RRGGBB. */
  color: z.string().catch('#888888'),
  enabled: z.boolean().catch(false),
  /** "enabled", "disabled" or, when it still has to be set up or connected, "needs_config". */
  status: text,
  installed: optionalFlag,
  /** False where the machine can't run it. */
  supported: optionalFlag,
  /** Missing for a plugin that needs no installation. */
  package: lenient(PackageSchema.nullable()),
  auth: lenient(
    z
      .looseObject({ mode: optionalText, command: optionalText, connectRecommendation: optionalText })
      .nullable(),
  ),
  externalCli: lenient(z.looseObject({ authCommand: optionalText }).nullable()),
  recommendations: listOf(PluginRecommendationSchema),
  composerActions: listOf(ComposerActionSchema),
  /** Offered under a reply. */
  messageActions: listOf(MessageActionSchema),
});

export type HostPlugin = z.infer<typeof HostPluginSchema>;
export type HostPluginPackage = z.infer<typeof PackageSchema>;
export type PluginRecommendation = z.infer<typeof PluginRecommendationSchema>;
export type PluginComposerAction = z.infer<typeof ComposerActionSchema>;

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
