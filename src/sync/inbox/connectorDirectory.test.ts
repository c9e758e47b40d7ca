/*
 * Loads the bundled directory for real and checks that it is read once, then runs altered copies
 * of its first entry through the functions that make hub rows and the connect prompt. Overriding
 * the fields that matter keeps those cases independent of what the list says, as long as it holds
 * an entry. The row cases also set the app's language, since the shown description depends on it.
 */
import { expect, test } from 'vitest';
import { setCurrentLanguage } from '@/text';
import type { LanguageCode } from '@/text/languageCodes';
import notes from '../../../scripts/connectorNotes.json';
import {
  directoryConnectPrompt,
  directoryInputs,
  fillerDescription,
  loadConnectorDirectory,
} from './connectorDirectory';

test('the directory is read once, and each of its servers has an id of its own', async () => {
  const first = loadConnectorDirectory();
  const directory = await first;
  // `toBe` compares the promises themselves, so a second import would fail here even with equal
  // contents.
  expect(loadConnectorDirectory()).toBe(first);
  expect(new Set(directory.entries.map(({ id }) => id)).size).toBe(directory.entries.length);
  expect(directory.entries.map(({ name }) => name).slice(0, notes.opening.length)).toEqual(
    notes.opening.map(({ name }) => name),
  );
  expect(directoryInputs(directory)).toHaveLength(directory.entries.length);
  expect(directoryInputs({ sources: [], entries: [] })).toEqual([]);
});

test.each<[LanguageCode, string, string]>([
  ['en', '', ''],
  ['en', 'web search', 'web search'],
  ['zh-Hans', '', fillerDescription('数据类', 'N')],
  ['zh-Hans', 'web search', 'web search'],
])(
  'in %s, a server that the list describes as %j and that has no Chinese description',
  async (language, words, shown) => {
    const [entry] = (await loadConnectorDirectory()).entries;
    if (!entry) throw new Error('The directory is empty.');
    setCurrentLanguage(language);
    // Both texts are replaced: the filler gives way to the list's own words in either language,
    // and without such words it stays in Chinese but is dropped in English.
    const described = { ...entry, description: fillerDescription('数据类', 'N'), sourceDescription: words };
    const [input] = directoryInputs({ sources: [], entries: [described] });
    expect(input?.description).toBe(shown);
  },
);

test('the prompt names the address that is known, the secrets, and the name by which the hub knows the server', async () => {
  const [entry] = (await loadConnectorDirectory()).entries;
  if (!entry) throw new Error('The directory is empty.');
  const prompt = (fields: Partial<typeof entry>) =>
    directoryConnectPrompt({
      ...entry,
      id: 'docker:n',
      name: 'N',
      homepage: '',
      remoteUrl: null,
      secrets: [],
      ...fields,
    });
  const begins = '请用 mcp skill 帮我连接「N」这个 MCP 服务。';
  expect(prompt({}).startsWith(`${begins}运行方式用`)).toBe(true);
  // Without a remote address the homepage stands in for it; the last case has both, and there the
  // remote address wins.
  expect(prompt({ homepage: 'https://n.example', remoteUrl: '' })).toContain(
    `${begins}项目主页：https://n.example。运行方式用`,
  );
  expect(prompt({})).toContain('服务器名称请用「n」。');
  // The second secret has no variable name, so the prompt lists it as `n.id`.
  const secrets = [
    { env: 'KEY', name: 'n.key' },
    { env: '', name: 'n.id' },
  ];
  const whole = prompt({ homepage: 'https://n.example', remoteUrl: 'https://n.example/mcp', secrets });
  expect(whole).toContain(
    '远程地址：https://n.example/mcp。需要的密钥（用 request_secret 向我索取，不要让我在对话里输入）：KEY、n.id。运行方式用',
  );
});
