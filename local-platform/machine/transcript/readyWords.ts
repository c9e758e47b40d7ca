/** The texts of the ready-made conversations: two people who talk about a garden planner. */
import type { Chance } from './chance';

/**
 * A list with at least one entry, so that a pick from it can't come up empty.
 */
type Words = readonly [string, ...string[]];

export const FILES: Words = [
  'src/beds.ts',
  'src/water.ts',
  'src/plants/catalogue.ts',
  'src/screens/Calendar.tsx',
  'data/plants.csv',
  'docs/soil.md',
  'tests/water.test.ts',
];

const REQUESTS: Words = [
  'Can you look at why the calendar is empty on Mondays?',
  'Please add a field for the soil type to every bed.',
  'The water plan gives me 0 litres for the greenhouse. Is that right?',
  'What would you change first in this code?',
  'Rename “plot” to “bed” everywhere, also in the texts.',
  'Wie würdest du die Pflanzen sortieren? Nach Namen oder nach Erntezeit?',
  'Make the list faster, it stutters with 2,000 plants.',
  'Thanks! And now the same for the herbs 🌿',
  'ok',
  'I tried it on my phone and the third column is cut off. Can the table scroll sideways, or should we rather ' +
    'leave a column out there? I would prefer to see the water first, then the harvest, and the names always.',
];

/**
 * A plain answer consists of these sentences alone. None may start with `{` or `BLOCKS:`, because
 * `readStreamItem` would try to parse the row as JSON, or `readableText` would treat it as a list
 * of blocks.
 */
const SENTENCES: Words = [
  'The bed keeps its plants in the order in which they were planted.',
  'Rain counts from midnight, which is why the morning looked dry.',
  'I checked the numbers against last summer and they agree within a litre.',
  'There is one place that still reads the old name, and I left it for the import.',
  'A plant without a harvest month now stands at the end of the list.',
  'That makes the first screen appear before the catalogue is loaded.',
  'The greenhouse has no rain at all, so that its water comes from the tank alone.',
  'Both tests pass, and the slow one takes a third of the time.',
  'You may want to look at the wording before others see it.',
  'Nothing else changed.',
];

/**
 * Without a dash, which `list` adds.
 */
const POINTS: Words = [
  '**Beds** are sorted by their number',
  '`litresPerWeek` is rounded to whole litres',
  'the [calendar](https://example.com/calendar) opens at today',
  'old plans are read as before',
  'a missing soil type reads as *loam*',
];

/**
 * Each entry opens and closes its own fence, since `reply` puts it between paragraphs as it is.
 * The languages are not among those that the search removes as interfaces, so this code can be
 * found.
 */
const CODE: Words = [
  '```ts\nexport const dryBeds = (beds: Bed[]) => beds.filter((bed) => bed.moisture < 0.2);\n```',
  '```python\nfor bed in beds:\n    bed.water(litres=bed.needs - rain)\n```',
  '```sh\nnpm test -- water\n```',
  '```json\n{ "bed": 4, "plant": "beans", "litres": 12 }\n```',
];

export const request = (chance: Chance) => chance.pick('request', REQUESTS);

/**
 * Each draw has a name of its own under the label, so paragraphs of one pass need different labels
 * to differ. With the label `rest` and a draw of 2 for `rest/count`, the text has three sentences,
 * named `rest/0` to `rest/2`. A sentence can occur twice, because the picks don't know of each
 * other.
 */
export function paragraph(chance: Chance, label: string, most = 4): string {
  const count = 1 + chance.number(`${label}/count`, most);
  return Array.from({ length: count }, (_, index) => chance.pick(`${label}/${index}`, SENTENCES)).join(' ');
}

/**
 * The lines are joined by single line breaks, as a Markdown table ends at a blank line. In search
 * results the rule under the header disappears, and a row such as `| 1 | Kale | 12 l |` reads `1 ·
 * Kale · 12 l`.
 */
function table(chance: Chance): string {
  const rows = Array.from({ length: 2 + chance.number('rows', 5) }, (_, index) => {
    const litres = 2 + chance.number(`litres/${index}`, 30);
    return `| ${index + 1} | ${chance.pick(`plant/${index}`, ['Beans', 'Tomatoes', 'Kale', 'Mint'])} | ${litres} l |`;
  });
  return ['| Bed | Plant | Water |', '|---|---|--:|', ...rows].join('\n');
}

/**
 * Has at least two points; the same point can be picked more than once.
 */
const list = (chance: Chance) =>
  Array.from(
    { length: 2 + chance.number('points', 4) },
    (_, index) => `- ${chance.pick(`point/${index}`, POINTS)}`,
  ).join('\n');

/** An answer. It always has a paragraph, often a list, a table or code, and sometimes a long text with headings. */
export function reply(chance: Chance): string {
  const parts = [paragraph(chance, 'reply')];
  if (chance.number('long', 8) === 0) {
    parts.push(
      '## In detail',
      paragraph(chance, 'detail', 9),
      '### What remains',
      paragraph(chance, 'rest', 6),
    );
  }
  // One draw chooses at most one extra: 0 a list, 1 a table, 2 code with a closing paragraph. Any
  // other value adds nothing.
  const extra = chance.number('extra', 6);
  if (extra === 0) parts.push(list(chance));
  if (extra === 1) parts.push(table(chance));
  if (extra === 2) parts.push(chance.pick('code', CODE), paragraph(chance, 'after', 2));
  // The blank line between parts keeps a table, a heading or a list from running into the
  // paragraph before it.
  return parts.join('\n\n');
}

/**
 * Numbers the lines from 1, right-aligned to four places. A first line with a draw of 12 reads `
 * 1  export const bed1 = { litres: 12 };`. Each line draws under its own index, and 0 lines give
 * an empty text.
 */
export function fileText(chance: Chance, label: string, lines: number): string {
  return Array.from({ length: lines }, (_, index) => {
    const litres = chance.number(`${label}/${index}`, 40);
    return `${String(index + 1).padStart(4)}  export const bed${index + 1} = { litres: ${litres} };`;
  }).join('\n');
}
