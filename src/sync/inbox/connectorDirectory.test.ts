import { expect, test } from 'vitest';
import { directoryConnectPrompt, directoryInputs, loadConnectorDirectory } from './connectorDirectory';

test('the directory is read once, and each of its servers has an id of its own', async () => {
  const first = loadConnectorDirectory();
  const directory = await first;
  expect(loadConnectorDirectory()).toBe(first);
  expect(new Set(directory.entries.map(({ id }) => id)).size).toBe(directory.entries.length);
  expect(directoryInputs(directory)).toHaveLength(directory.entries.length);
  expect(directoryInputs({ sources: [], entries: [] })).toEqual([]);
});

test('the prompt names the address that is known, and the secrets', async () => {
  const [entry] = (await loadConnectorDirectory()).entries;
  if (!entry) throw new Error('The directory is empty.');
  const prompt = (fields: Partial<typeof entry>) =>
    directoryConnectPrompt({ ...entry, name: 'N', homepage: '', remoteUrl: null, secrets: [], ...fields });
  const begins = '请用 mcp skill 帮我连接「N」这个 MCP 服务。';
  expect(prompt({}).startsWith(`${begins}运行方式用`)).toBe(true);
  expect(prompt({ homepage: 'https://n.example', remoteUrl: '' })).toContain(
    `${begins}项目主页：https://n.example。运行方式用`,
  );
  const secrets = [
    { env: 'KEY', name: 'n.key' },
    { env: '', name: 'n.id' },
  ];
  const whole = prompt({ homepage: 'https://n.example', remoteUrl: 'https://n.example/mcp', secrets });
  expect(whole).toContain(
    '远程地址：https://n.example/mcp。需要的密钥（用 request_secret 向我索取，不要让我在对话里输入）：KEY、n.id。运行方式用',
  );
});
