import { expect, test } from 'vitest';
import { completeEntries, readChineseList, readRegistryServer } from './connectorLists';

const COMMIT = '0123456789abcdef0123456789abcdef01234567';

const LIST = `## 🌱 花园 · Weather & Beds
Some words | that are no table.

| App | Server | Notes |
|---|---|---|
| 天气 | 🏢 [\`garden/rain\`](https://github.com/garden/rain) ⭐7 · 👥 [other](https://github.com/a/b) | rain |
| 种子 | 👥 [guide](https://seeds.example/mcp/start?x=1) | — |
| 工具 | — none yet · [bot](https://github.com/a/bot) | |

| Client | Where |
|---|---|
| App | [site](https://app.example) |
`;

test('the Chinese list gives the servers of its tables, and nothing of its other tables', () => {
  expect(readChineseList(LIST, COMMIT)).toMatchObject([
    {
      id: 'china:garden__rain',
      name: '天气',
      category: 'life',
      sourceRef: 'README.md#-花园--weather--beds@0123456789ab',
      homepage: 'https://github.com/garden/rain',
      iconUrl: 'https://github.com/garden.png?size=64',
      official: true,
      sourceDescription: 'rain',
    },
    {
      id: 'china:seeds.example-mcp-start',
      iconUrl: 'https://seeds.example/favicon.ico',
      official: false,
      sourceDescription: '',
    },
  ]);
});

test('the registry gives servers to start and servers to reach', () => {
  const read = (yaml: string) => readRegistryServer('servers/x/server.yaml', yaml, COMMIT);
  expect(
    read(`
name: beds
meta: { category: database }
about: { title: Garden Beds, icon: "javascript:alert(1)" }
source: { project: https://github.com/garden/beds.git }
config: { secrets: [{ name: beds.key, env: BEDS_KEY, example: x }, 7] }`),
  ).toMatchObject({
    id: 'docker:garden__beds',
    name: 'Garden Beds',
    category: 'dev',
    transport: 'stdio',
    remoteUrl: null,
    iconUrl: '',
    secrets: [{ name: 'beds.key', env: 'BEDS_KEY' }],
  });
  const remote = read('name: r\ntype: remote\nremote: { transport_type: sse, url: https://r.example/sse }');
  expect(remote).toMatchObject({ id: 'docker:r.example-sse', name: 'r', transport: 'sse', homepage: '' });
  expect(read('name: nowhere')).toBeNull();
  expect(read('- a list')).toBeNull();
});

test('our notes complete the entries; two servers of one repository keep apart', () => {
  const [entry] = readChineseList(LIST, COMMIT);
  if (!entry) throw new Error('Nothing was read.');
  const long = { ...entry, name: '很'.repeat(30) };
  const notes = { verified: ['china:garden__rain-2'], descriptions: { 天气: '会下雨吗' } };
  expect(completeEntries([entry, long], notes)).toMatchObject([
    { id: 'china:garden__rain', description: '会下雨吗', verified: false },
    {
      id: 'china:garden__rain-2',
      description: `生活类连接器，让 Wobba 调用「${'很'.repeat(24)}…」`,
      verified: true,
    },
  ]);
});
