/** What an answer can hold besides words: code, formulas and diagrams. */
import type { Show } from '../show';

const CODE = `The same question, asked in four languages. In TypeScript:

\`\`\`ts
type Bed = { plant: string; litres: number; sunny?: boolean };

/** How much water the beds need today, once the rain is counted. */
export function waterFor(beds: Bed[], rainMm: number): number {
  const needed = beds.reduce((sum, bed) => sum + bed.litres * (bed.sunny ? 1.5 : 1), 0);
  return Math.max(0, needed - rainMm * 0.8);
}
\`\`\`

In Python:

\`\`\`python
def water_for(beds, rain_mm=0):
    # Rain counts for four fifths.
    needed = sum(bed["litres"] for bed in beds)
    return max(0, needed - rain_mm * 0.8)
\`\`\`

From a database:

\`\`\`sql
SELECT plant, SUM(litres) AS litres FROM beds WHERE sunny = TRUE GROUP BY plant ORDER BY litres DESC;
\`\`\`

And its settings:

\`\`\`yml
watering:
  at: "06:30"   # before the sun is high
  beds: [1, 2, 5]
  when_dry: true
\`\`\`

What no language claims stays plain:

\`\`\`
tomatoes ... 18 l
beans ...... 12 l
\`\`\`
`;

const FORMULA = String.raw`A bed of radius $r$ holds $A = \pi r^2$ of earth, and after $n$ days the soil keeps $w_n = w_0 e^{-\lambda n}$ of its water. Over a whole summer that is

$$
W = \int_0^{T} w_0\, e^{-\lambda t}\, dt = \frac{w_0}{\lambda} \left( 1 - e^{-\lambda T} \right)
$$

For several beds it is easier with a matrix:

$$
\begin{pmatrix} w_1 \\ w_2 \\ w_3 \end{pmatrix} =
\begin{pmatrix} 0.8 & 0.1 & 0 \\ 0.1 & 0.7 & 0.2 \\ 0 & 0.2 & 0.9 \end{pmatrix}
\begin{pmatrix} r_1 \\ r_2 \\ r_3 \end{pmatrix}, \qquad r_i \in \mathbb{R}_{\geq 0}
$$

The plan for dry days has two cases:

$$
\text{litres}(d) = \begin{cases} 0 & \text{if it rained on day } d \\ 12 + \sqrt{d} & \text{otherwise} \end{cases}
$$

One week adds up to $d_1 + d_2 + d_3 + d_4 + d_5 + d_6 + d_7 + \lambda (w_1 + w_2 + w_3 + w_4 + w_5 + w_6 + w_7)$ litres.

A formula with a mistake shows its source: $\frac{1}{$ is not finished.
`;

const DIAGRAM = `This is how a day in the garden goes:

\`\`\`mermaid
flowchart LR
  A[Look at the sky] --> B{Will it rain?}
  B -- yes --> C[Stay inside]
  B -- no --> D[Fill the can]
  D --> E[Water the beds]
  E --> F[Look again in the evening]
\`\`\`

And this is who talks to whom:

\`\`\`mermaid
sequenceDiagram
  participant You
  participant Agent
  participant Pump
  You->>Agent: Water the beans
  Agent->>Pump: 12 litres
  Pump-->>Agent: done
  Agent-->>You: The beans are happy
\`\`\`
`;

export const code: Show = {
  words: ['code'],
  about: 'code in several languages',
  example: 'code',
  run: (steps) => steps.say(CODE),
};

export const formula: Show = {
  words: ['formula', 'formulas'],
  about: 'formulas, in a line and on lines of their own',
  example: 'a formula',
  run: (steps) => steps.say(FORMULA),
};

export const diagram: Show = {
  words: ['diagram'],
  about: 'two diagrams',
  example: 'a diagram',
  run: (steps) => steps.say(DIAGRAM),
};
