/** AI backends that every account has, for sessions whose profile the user's settings do not hold. */
import type { AIBackendProfile } from '@/sync/settings/backendProfile';

type BuiltIn = Pick<
  AIBackendProfile,
  'name' | 'anthropicConfig' | 'openaiConfig' | 'azureOpenAIConfig' | 'defaultPermissionMode'
> & { variables?: Readonly<Record<string, string>> };

const CLAUDE_COMPATIBLE = { anthropicConfig: {}, defaultPermissionMode: 'default' } as const;

/** A reference that the machine expands from its own environment. */
const own = (name: string, otherwise?: string) =>
  otherwise === undefined ? `\${${name}}` : `\${${name}:-${otherwise}}`;

const BUILT_IN = new Map<string, BuiltIn>([
  ['anthropic', { name: 'Anthropic (Default)', ...CLAUDE_COMPATIBLE }],
  [
    'deepseek',
    {
      name: 'DeepSeek (V4 Pro)',
      ...CLAUDE_COMPATIBLE,
      variables: {
        ANTHROPIC_BASE_URL: own('DEEPSEEK_BASE_URL', 'https://api.deepseek.com/anthropic'),
        ANTHROPIC_AUTH_TOKEN: own('DEEPSEEK_AUTH_TOKEN'),
        API_TIMEOUT_MS: own('DEEPSEEK_API_TIMEOUT_MS', '600000'),
        ANTHROPIC_MODEL: own('DEEPSEEK_MODEL', 'deepseek-v4-pro'),
        ANTHROPIC_SMALL_FAST_MODEL: own('DEEPSEEK_SMALL_FAST_MODEL', 'deepseek-v4-flash'),
        CLAUDE_CODE_DISABLE_NONESSENTIAL_TRAFFIC: own(
          'DEEPSEEK_CLAUDE_CODE_DISABLE_NONESSENTIAL_TRAFFIC',
          '1',
        ),
      },
    },
  ],
  [
    'zai',
    {
      name: 'Z.AI (GLM-4.6)',
      ...CLAUDE_COMPATIBLE,
      variables: {
        ANTHROPIC_BASE_URL: own('Z_AI_BASE_URL', 'https://api.z.ai/api/anthropic'),
        ANTHROPIC_AUTH_TOKEN: own('Z_AI_AUTH_TOKEN'),
        API_TIMEOUT_MS: own('Z_AI_API_TIMEOUT_MS', '3000000'),
        ANTHROPIC_MODEL: own('Z_AI_MODEL', 'GLM-4.6'),
        ANTHROPIC_DEFAULT_OPUS_MODEL: own('Z_AI_OPUS_MODEL', 'GLM-4.6'),
        ANTHROPIC_DEFAULT_SONNET_MODEL: own('Z_AI_SONNET_MODEL', 'GLM-4.6'),
        ANTHROPIC_DEFAULT_HAIKU_MODEL: own('Z_AI_HAIKU_MODEL', 'GLM-4.5-Air'),
      },
    },
  ],
  [
    'openai',
    {
      name: 'OpenAI (GPT-5)',
      openaiConfig: {},
      variables: {
        OPENAI_BASE_URL: 'https://api.openai.com/v1',
        OPENAI_MODEL: own('OPENAI_MODEL'),
        OPENAI_API_TIMEOUT_MS: '600000',
        OPENAI_SMALL_FAST_MODEL: own('OPENAI_SMALL_FAST_MODEL'),
        API_TIMEOUT_MS: '600000',
        CODEX_SMALL_FAST_MODEL: own('CODEX_SMALL_FAST_MODEL'),
      },
    },
  ],
  [
    'azure-openai',
    {
      name: 'Azure OpenAI',
      azureOpenAIConfig: {},
      variables: {
        AZURE_OPENAI_API_VERSION: '2024-02-15-preview',
        AZURE_OPENAI_DEPLOYMENT_NAME: own('AZURE_OPENAI_DEPLOYMENT_NAME'),
        OPENAI_API_TIMEOUT_MS: '600000',
        API_TIMEOUT_MS: '600000',
      },
    },
  ],
]);

export function getBuiltInProfile(id: string): AIBackendProfile | null {
  const builtIn = BUILT_IN.get(id);
  if (!builtIn) return null;
  const { variables = {}, ...profile } = builtIn;
  const now = Date.now();
  return {
    id,
    ...profile,
    environmentVariables: Object.entries(variables).map(([name, value]) => ({ name, value })),
    isBuiltIn: true,
    createdAt: now,
    updatedAt: now,
    version: '1.0.0',
  };
}
