/** The user's own AI backend: where its models are reached, and the environment that an agent gets for it. */
import { z } from 'zod';
import { parseUrl } from '../server/endpointPolicy';
import { PermissionModeSchema } from './permissionModes';

const VARIABLE_REFERENCE = /^\$\{[A-Z_][A-Z0-9_]*(:-[^}]*)?\}$/;

const AddressSchema = z
  .string()
  .refine((text) => text === '' || VARIABLE_REFERENCE.test(text) || parseUrl(text) !== null, {
    // biome-ignore lint/suspicious/noTemplateCurlyInString: the message shows the syntax of a reference
    error: 'Must be a valid URL or ${VAR} or ${VAR:-default} template string',
  });

export const AIBackendProfileSchema = z.object({
  id: z.string().min(1),
  name: z.string().min(1).max(100),
  description: z.string().max(500).optional(),
  anthropicConfig: z
    .object({
      baseUrl: AddressSchema.optional(),
      authToken: z.string().optional(),
      model: z.string().optional(),
    })
    .optional(),
  openaiConfig: z
    .object({
      apiKey: z.string().optional(),
      baseUrl: AddressSchema.optional(),
      model: z.string().optional(),
    })
    .optional(),
  azureOpenAIConfig: z
    .object({
      apiKey: z.string().optional(),
      endpoint: AddressSchema.optional(),
      apiVersion: z.string().optional(),
      deploymentName: z.string().optional(),
    })
    .optional(),
  togetherAIConfig: z
    .object({
      apiKey: z.string().optional(),
      model: z.string().optional(),
    })
    .optional(),
  tmuxConfig: z
    .object({
      sessionName: z.string().optional(),
      tmpDir: z.string().optional(),
      updateEnvironment: z.boolean().optional(),
    })
    .optional(),
  startupBashScript: z.string().optional(),
  environmentVariables: z
    .array(
      z.object({
        name: z.string().regex(/^[A-Z_][A-Z0-9_]*$/, { error: 'Invalid environment variable name' }),
        value: z.string(),
      }),
    )
    .default(() => []),
  defaultSessionType: z.enum(['simple', 'worktree']).optional(),
  defaultPermissionMode: PermissionModeSchema.optional(),
  defaultModelMode: z.string().optional(),
  isBuiltIn: z.boolean().default(false),
  createdAt: z.number().default(() => Date.now()),
  updatedAt: z.number().default(() => Date.now()),
  version: z.string().default('1.0.0'),
});

export type AIBackendProfile = z.infer<typeof AIBackendProfileSchema>;

/** The provider's own fields win over the free list. References such as ${VAR} are left for the machine to expand. */
export function getProfileEnvironmentVariables(profile: AIBackendProfile): Record<string, string> {
  const { anthropicConfig, openaiConfig, azureOpenAIConfig, togetherAIConfig, tmuxConfig } = profile;
  const fromProviders = {
    ANTHROPIC_BASE_URL: anthropicConfig?.baseUrl,
    ANTHROPIC_AUTH_TOKEN: anthropicConfig?.authToken,
    ANTHROPIC_MODEL: anthropicConfig?.model,
    OPENAI_API_KEY: openaiConfig?.apiKey,
    OPENAI_BASE_URL: openaiConfig?.baseUrl,
    OPENAI_MODEL: openaiConfig?.model,
    AZURE_OPENAI_API_KEY: azureOpenAIConfig?.apiKey,
    AZURE_OPENAI_ENDPOINT: azureOpenAIConfig?.endpoint,
    AZURE_OPENAI_API_VERSION: azureOpenAIConfig?.apiVersion,
    AZURE_OPENAI_DEPLOYMENT_NAME: azureOpenAIConfig?.deploymentName,
    TOGETHER_API_KEY: togetherAIConfig?.apiKey,
    TOGETHER_MODEL: togetherAIConfig?.model,
  };
  // An empty text counts here, unlike above: it resets what the machine's own environment sets.
  const fromTmux = {
    TMUX_SESSION_NAME: tmuxConfig?.sessionName,
    TMUX_TMPDIR: tmuxConfig?.tmpDir,
    TMUX_UPDATE_ENVIRONMENT: tmuxConfig?.updateEnvironment?.toString(),
  };

  const variables = new Map(profile.environmentVariables.map(({ name, value }) => [name, value]));
  for (const [name, value] of Object.entries(fromProviders)) {
    if (value) variables.set(name, value);
  }
  for (const [name, value] of Object.entries(fromTmux)) {
    if (value !== undefined) variables.set(name, value);
  }
  return Object.fromEntries(variables);
}
