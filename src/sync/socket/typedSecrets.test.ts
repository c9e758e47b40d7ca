import { expect, test } from 'vitest';
import { typedSecretsIn } from './typedSecrets';

test.each<[params: object, secrets: string[]]>([
  [
    { args: ['-y', 'server-notes', '--token', 'larkspur', '--api-key=foxglove', '--password', '-v'] },
    ['larkspur', 'foxglove'],
  ],
  [{ args: ['--header', 'Authorization: Bearer larkspur', 'X-Api-Key: foxglove'] }, ['foxglove', 'larkspur']],
  [{ args: ['--token', 'secret://vault/garden', '--key', '$' + '{KEY}'] }, []],
  [{ command: 'GITHUB_TOKEN="larkspur" npx notes ghp_a1b2c3d4e5' }, ['larkspur', 'ghp_a1b2c3d4e5']],
  [
    { transport: { url: 'https://ada:larkspur@notes.example/mcp?token=foxglove&page=12' } },
    ['foxglove', 'larkspur'],
  ],
  [{ url: 'https://notes.example/s/aB3dE5gH7jK9mN1pQ3sT/mcp' }, ['aB3dE5gH7jK9mN1pQ3sT']],
  [
    { command: 'git show 3f786850e387550fdab836ed7e6dc881de23001b -- src/components/KeyboardShortcuts2.tsx' },
    [],
  ],
  [{ args: ['-y', '@modelcontextprotocol/server-filesystem', '/home/ada/monkeys'] }, []],
  [{ args: { to: 'Ada', password: 'larkspur' } }, ['larkspur']],
  [{ text: '--token larkspur' }, []],
])('of %j only the secrets are blanked', (params, secrets) => {
  expect(typedSecretsIn(params)).toEqual(secrets);
});

test('a call of any length is searched at once', () => {
  const startedAt = performance.now();
  typedSecretsIn({ url: `data:image/png;base64,${'aB'.repeat(5_000_000)}`, args: ['-'.repeat(1_000_000)] });
  expect(performance.now() - startedAt).toBeLessThan(1000);
});
