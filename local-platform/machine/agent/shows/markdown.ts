/** A page of everything that markdown can hold. Code, formulas and diagrams have shows of their own, with more of them. */
import { sampleId } from '../../../samples';
import type { Show } from '../show';

/**
 * Since this is a template string, backticks and backslashes of the page are escaped: `\\pi` here
 * reaches the page as `\pi`. Spaces at the start of a line count as markdown. The content of step
 * 9 is indented by three and that of step 10 by four, because the longer number pushes the text
 * further in; with less, the code block would fall out of its step. The reference link in the
 * second paragraph depends on the definition in the last line.
 */
const page = (file: string) => `# A page of everything

An answer can hold **bold**, *italic*, ***both***, ~~struck~~ and \`inline code\`.

It links to [pages](https://example.com), to a bare address such as https://example.com/garden, to a [mailbox](mailto:garden@example.com?subject=Beans) and by [reference][plan].

A price like $5 or $6 is no formula, but $e^{i\\pi} = -1$ is one.

## Lists

1. First things first
2. Then the second
   - with a branch
   - and another one, whose words are so many that they need a second line on a phone and perhaps elsewhere
     1. with a twig
3. And a third

- [x] Something done
- [ ] Something left to do

### Steps with more to say

9. **Look at the beds**

   Note which of them are dry.

10. **Open the tap**

    \`\`\`sh
    water --beds 1,3 --litres 24
    \`\`\`

11. Close it again.

## A table

| Bed | Plant | Water a week | Ready in |
|:----|:------|-------------:|:--------:|
| 1 | **Tomatoes** | 18 l | August |
| 2 | Beans | 12 l | [July](https://example.com/july) |
| 3 | Carrots | 6 l | \`September\` |

## Code

\`\`\`ts
export function waterFor(beds: Bed[], rainMm: number): number {
  const needed = beds.reduce((sum, bed) => sum + bed.litres, 0);
  return Math.max(0, needed - rainMm * 0.8);
}
\`\`\`

## Quotations

> A quotation stands a little aside.
>
> It may have a second paragraph.
> > And another voice in it.

## Files

A paragraph that is nothing but a file becomes a card:

\`${file}:12\`

[Letter.pdf](norvo-file://${sampleId('Letter.pdf')})

[Evening sky.jpg](norvo-file://${sampleId('Evening sky.jpg')})

---

#### A small heading

That was the end of the page.

[plan]: https://example.com/plan "The plan"`;

export const markdown: Show = {
  words: ['markdown', 'format'],
  about: 'an answer with headings, lists, a table, code, quotations, links and files',
  example: 'markdown, slow',
  // The page adds `:12` to this path, so with a working folder `/work` the card's text is
  // `/work/README.md:12`. The path needs the real folder, which is why the page is a function and
  // not a constant.
  run: (steps) => steps.say(page(`${steps.workdir}/README.md`)),
};
