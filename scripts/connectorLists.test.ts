/*
 * Checks how the two public server lists become directory entries. Small samples of the Chinese
 * list's Markdown and the registry's YAML go through their readers, and entries from the Chinese
 * list then go through the step that adds notes, order and unique ids. Nothing is fetched, so the
 * samples carry the edge cases themselves.
 */
import { expect, test } from 'vitest';
import { completeEntries, readChineseList, readRegistryServer } from './connectorLists';

const COMMIT = '0123456789abcdef0123456789abcdef01234567';

/**
 * Only the first two rows of the first table count. The paragraph has a pipe but doesn't start
 * with one, the third row's server cell begins with a dash, and the last table lacks the Server
 * column.
 */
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

test('only the tables of servers are read from the Chinese list', () => {
  // The array's length is compared too, so an extra entry fails. In the anchor, the symbols vanish
  // but the spaces around them stay, which is why "花园 · Weather" gives two dashes.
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

test('the registry contains local servers and remote servers', () => {
  const read = (yaml: string) => readRegistryServer('servers/x/server.yaml', yaml, COMMIT);
  // The word database fits the signs of both dev and data, and dev wins because it is tested
  // first. The icon is dropped as it is no web address, and so is the 7 among the secrets.
  expect(
    read(`
name: beds
meta: { category: database }
about: { title: Garden Beds, icon: "javascript:alert(1)" }
source: { project: https://github.com/garden/beds.git }
config: { secrets: [{ name: beds.key, env: BEDS_KEY, example: x }, 7] }`),
  ).toMatchObject({
    id: 'docker:beds',
    name: 'Garden Beds',
    category: 'dev',
    transport: 'stdio',
    remoteUrl: null,
    iconUrl: '',
    secrets: [{ name: 'beds.key', env: 'BEDS_KEY' }],
  });
  const remote = read('name: r\ntype: remote\nremote: { transport_type: sse, url: https://r.example/sse }');
  expect(remote).toMatchObject({ id: 'docker:r', name: 'r', transport: 'sse', homepage: '' });
  // A server with neither a repository nor a remote address has nothing to point to. An archived
  // one is refused even though its remote address is valid.
  expect(read('name: nowhere')).toBeNull();
  expect(read('- a list')).toBeNull();
  expect(read('name: old\nabout: { title: Old (Archived) }\nremote: { url: https://r.example }')).toBeNull();
});

// A folder without a branch is looked up under HEAD. The Dockerfile's folder stands in for a
// missing directory, as src/maps does, unless its name speaks of Docker or deployment:
// ./docker/Dockerfile leaves just the repository.
test.each([
  ['project: https://github.com/a/b', 'https://github.com/a/b'],
  ['project: https://github.com/a/b, branch: next', 'https://github.com/a/b/tree/next'],
  ['project: https://github.com/a/b, directory: src/maps', 'https://github.com/a/b/tree/HEAD/src/maps'],
  [
    'project: https://github.com/a/b, branch: v2, dockerfile: src/maps/Dockerfile',
    'https://github.com/a/b/tree/v2/src/maps',
  ],
  ['project: https://github.com/a/b, dockerfile: ./docker/Dockerfile', 'https://github.com/a/b'],
])('the source { %s } is found at %s', (source, homepage) => {
  const yaml = `name: maps\nsource: { ${source} }`;
  expect(readRegistryServer('servers/maps/server.yaml', yaml, COMMIT)).toMatchObject({
    id: 'docker:maps',
    homepage,
  });
});

test('the directory begins with our own servers, completed with data from the lists, followed by all others', () => {
  const entries = readChineseList(LIST, COMMIT);
  const notes = {
    verified: ['china:garden__rain'],
    descriptions: { 天气: '会下雨吗' },
    opening: [
      { name: '很'.repeat(30), category: 'life' },
      { name: '天气', category: 'data' },
    ],
  };
  // Two opening entries and four listed ones make six, of which three remain, since a repeated
  // pair of id and name is dropped. The opening comes first, so its category data replaces life.
  const listedTwice = [...entries, ...entries];
  expect(completeEntries(listedTwice, notes)).toMatchObject([
    { id: `china:${'很'.repeat(30)}`, description: `生活类连接器，让 Wobba 调用「${'很'.repeat(24)}…」` },
    { id: 'china:garden__rain', category: 'data', official: true, description: '会下雨吗', verified: true },
    { name: '种子' },
  ]);
});

test('the mark of a tested server never applies to another server with the same page', () => {
  const [entry] = readChineseList(LIST, COMMIT);
  if (!entry) throw new Error('Nothing was read.');
  const notes = { verified: ['china:garden__rain__天气'], descriptions: {}, opening: [] };
  const marked = (names: string[]) =>
    completeEntries(
      names.map((name) => ({ ...entry, name })),
      notes,
    )
      .filter(({ verified }) => verified)
      .map(({ name }) => name);
  // Two names on one page share an id, so each gets its name appended, and the mark fits 天气 in
  // either order. Alone, 雨 keeps the plain id, which isn't in the verified list.
  expect([marked(['天气', '雨']), marked(['雨', '天气']), marked(['雨'])]).toEqual([['天气'], ['天气'], []]);
});
