// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the texts are references to variables of the machine
import { expect, test, vi } from 'vitest';
import { AIBackendProfileSchema, getProfileEnvironmentVariables } from './backendProfile';

const PROFILE = { id: 'p', name: 'Mine' };

test('a bare profile is dated with the time of parsing, and its permission mode is folded', () => {
  vi.useFakeTimers({ now: 1_700_000_000_000 });
  expect(AIBackendProfileSchema.parse({ ...PROFILE, defaultPermissionMode: 'read-only' })).toEqual({
    ...PROFILE,
    defaultPermissionMode: 'plan',
    environmentVariables: [],
    isBuiltIn: false,
    createdAt: 1_700_000_000_000,
    updatedAt: 1_700_000_000_000,
    version: '1.0.0',
  });
  vi.useRealTimers();
});

test.each([
  ['', true],
  ['https://models.test/v1', true],
  ['${API_BASE}', true],
  ['${API_BASE:-https://models.test}', true],
  ['models.test/v1', false],
  ['${api_base}', false],
  ['${API_BASE}/v1', false],
])('the address %o is valid: %s', (baseUrl, valid) => {
  expect(AIBackendProfileSchema.safeParse({ ...PROFILE, openaiConfig: { baseUrl } }).success).toBe(valid);
});

test('the fields of a provider win over the free variables; an empty one sets nothing, save for tmux', () => {
  const profile = AIBackendProfileSchema.parse({
    ...PROFILE,
    environmentVariables: [
      { name: 'OPENAI_MODEL', value: 'free' },
      { name: 'OPENAI_API_KEY', value: 'first' },
      { name: 'OPENAI_API_KEY', value: 'second' },
    ],
    openaiConfig: { apiKey: '', model: 'chosen', baseUrl: '${API_BASE}' },
    azureOpenAIConfig: { endpoint: 'https://azure.test', deploymentName: 'd' },
    tmuxConfig: { sessionName: '', updateEnvironment: false },
  });
  expect(getProfileEnvironmentVariables(profile)).toEqual({
    OPENAI_MODEL: 'chosen',
    OPENAI_API_KEY: 'second',
    OPENAI_BASE_URL: '${API_BASE}',
    AZURE_OPENAI_ENDPOINT: 'https://azure.test',
    AZURE_OPENAI_DEPLOYMENT_NAME: 'd',
    TMUX_SESSION_NAME: '',
    TMUX_UPDATE_ENVIRONMENT: 'false',
  });
});
