import type { Show } from '../show';

const SAMPLE = `# A page of everything

An answer can hold **bold**, *italic*, ~~struck~~ and \`inline code\`, a [link](https://example.com), and a line
that is long enough to wrap on a phone and perhaps on a narrow window as well.

## Lists

1. First things first
2. Then the second
   - with a branch
   - and another one
3. And a third

- [x] Something done
- [ ] Something left to do

## A table

| Bed | Plant | Water a week | Ready in |
|:----|:------|-------------:|:--------:|
| 1 | Tomatoes | 18 l | August |
| 2 | Beans | 12 l | July |
| 3 | Carrots | 6 l | September |

## Code

\`\`\`ts
export function waterFor(beds: Bed[], rainMm: number): number {
  const needed = beds.reduce((sum, bed) => sum + bed.litres, 0);
  return Math.max(0, needed - rainMm * 0.8);
}
\`\`\`

> A quotation stands a little aside.

---

That was the end of the page.`;

export const markdown: Show = {
  words: ['markdown', 'format'],
  about: 'an answer with headings, lists, a table, code and a link',
  example: 'markdown, slow',
  run: (steps) => steps.say(SAMPLE),
};
