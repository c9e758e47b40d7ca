import { expect, test } from 'vitest';
import { AIBackendProfileSchema, getProfileEnvironmentVariables } from '@/sync/settings/backendProfile';
import { getBuiltInProfile } from './builtInProfiles';

test('a built-in profile could have been saved by the user, and leaves secrets to the machine', () => {
  for (const id of ['anthropic', 'deepseek', 'zai', 'openai', 'azure-openai']) {
    const profile = getBuiltInProfile(id) ?? expect.fail(id);
    expect(AIBackendProfileSchema.parse(profile)).toEqual(profile);
    expect(getBuiltInProfile(id)).not.toBe(profile);
  }
  expect(getProfileEnvironmentVariables(getBuiltInProfile('deepseek') ?? expect.fail())).toMatchObject({
    // biome-ignore lint/suspicious/noTemplateCurlyInString: the machine expands it
    ANTHROPIC_AUTH_TOKEN: '${DEEPSEEK_AUTH_TOKEN}',
    // biome-ignore lint/suspicious/noTemplateCurlyInString: the machine expands it
    API_TIMEOUT_MS: '${DEEPSEEK_API_TIMEOUT_MS:-600000}',
  });
  expect(getBuiltInProfile('constructor')).toBeNull();
});
