/*
 * Two shows answer with a fenced block of JSON that describes a panel: `panel` sends a garden
 * planner with controls, `charts` a set of diagrams with fixed figures. The documents are plain
 * data, and sums that depend on the controls stay text in braces, which nothing here works out.
 * Both documents go through `fence`, which wraps them in a block marked `ui`, and then reach the
 * user in a single `steps.say`.
 */
import type { Show } from '../show';

/** The cubic metres of earth for this many square metres of beds, two shovels deep. */
const EARTH = 'beds * 1.2 * 0.4';
/**
 * Six beds take 84 litres a day in a dry summer and 48 otherwise. The text is pasted into longer
 * formulas, such as the weekly one that adds `* 7 * 0.9`, so it must stay a product with the
 * choice in parentheses. The `+75 %` in the planner is 14 / 8 - 1, and has to follow when either
 * number changes.
 */
const LITRES = 'beds * (dry ? 14 : 8)';

/**
 * With the starting state a bed gets 240 / 6 = 40 €, so the warning stays away; nine beds leave
 * about 27 € and bring it up. Tomatoes then cost 21 * 6 = 126 €, more than half of 240, which
 * highlights their row. The `map` calls run here and leave one formula for each month: July needs
 * 6 * 8 * 7 * 1 = 336 litres, and rain gives 6 * 56 * 0.3 = 100.8. The 56 is a week at 8 litres,
 * so a dry summer raises the need but not the rain.
 */
const PLANNER = {
  title: 'Your garden, {beds} beds',
  state: { beds: 6, budget: 240, plants: ['tomatoes', 'beans'] },
  body: [
    { type: 'slider', bind: 'beds', label: 'Beds', min: 2, max: 12, display: '{beds}' },
    {
      type: 'slider',
      bind: 'budget',
      label: 'Budget',
      min: 50,
      max: 500,
      step: 10,
      display: '{fmt(budget)} €',
    },
    {
      type: 'select',
      bind: 'plants',
      label: 'What shall grow?',
      multiple: true,
      options: [
        { label: 'Tomatoes', value: 'tomatoes' },
        { label: 'Beans', value: 'beans' },
        { label: 'Carrots', value: 'carrots' },
        { label: 'Pumpkins', value: 'pumpkins' },
      ],
    },
    { type: 'toggle', bind: 'dry', label: 'Expect a dry summer' },
    {
      type: 'grid',
      columns: 3,
      minWidth: 100,
      children: [
        { type: 'metric', label: 'Earth', value: `{fixed(${EARTH}, 1)} m³`, caption: 'two shovels deep' },
        {
          type: 'metric',
          label: 'Water a day',
          value: `{${LITRES}} l`,
          delta: "{dry ? '+75 %' : ''}",
          invert: true,
          caption: 'in an ordinary summer',
        },
        { type: 'metric', label: 'For each bed', value: '{fixed(budget / beds, 0)} €' },
      ],
    },
    {
      type: 'callout',
      tone: 'warning',
      if: 'budget / beds < 30',
      title: 'That is tight',
      value: 'Earth and seeds alone come to about 30 € a bed.',
    },
    {
      type: 'chart',
      kind: 'area',
      title: 'Water, in litres a week',
      labels: ['April', 'May', 'June', 'July', 'August', 'September'],
      series: [
        {
          name: 'Needed',
          values: [0.4, 0.6, 0.9, 1, 0.95, 0.6].map((share) => `{${LITRES} * 7 * ${share}}`),
        },
        { name: 'Rain', values: [0.5, 0.5, 0.45, 0.3, 0.3, 0.4].map((share) => `{beds * 56 * ${share}}`) },
      ],
    },
    {
      type: 'table',
      // Highlights what would take more than half of the money.
      highlight: 'row.cost > budget / 2',
      columns: [
        { key: 'name', label: 'Plant' },
        { key: 'weeks', label: 'Weeks', align: 'right' },
        { key: 'cost', label: 'All beds, €', align: 'right' },
      ],
      rows: [
        { name: 'Tomatoes', weeks: 16, price: 21 },
        { name: 'Beans', weeks: 10, price: 8 },
        { name: 'Carrots', weeks: 14, price: 4.5 },
        { name: 'Pumpkins', weeks: 18, price: 12 },
      ].map((row) => ({ ...row, cost: '{row.price * beds}' })),
    },
    {
      type: 'buttons',
      children: [
        {
          type: 'button',
          label: 'Plan it like this',
          message: 'Plan my garden: {beds} beds with {join(plants)}, for {budget} €.',
          disabled: 'plants.length == 0',
        },
        { type: 'button', label: 'Start small', set: { beds: 3, budget: 100 } },
        {
          type: 'button',
          label: 'Copy the numbers',
          action: 'copy',
          text: `{beds} beds, {${LITRES}} l a day`,
        },
        { type: 'button', label: 'Read on', url: 'https://example.com/gardens' },
      ],
    },
  ],
};

export const panel: Show = {
  words: ['panel', 'planner'],
  about: 'a panel that you can work with: sliders, choices, a chart, a table and a button that answers',
  example: 'panel',
  // The blank lines between the parts put the fence on lines of its own, apart from the sentences
  // around it.
  run: (steps) =>
    steps.say(
      ['Move things until they suit you, then tell me.', fence(PLANNER), 'I wait with the shovel.'].join(
        '\n\n',
      ),
    ),
};

/**
 * Labels and values belong together by position, so each series drawn over the week needs seven
 * values in this order.
 */
const WEEK = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday'];

/**
 * There is no `state` here, since nothing in these charts depends on a control. Line and bar
 * charts take `series`, while the pie and the donut take one flat list of `values` beside their
 * labels.
 */
const CHARTS = {
  body: [
    {
      type: 'tabs',
      tabs: [
        {
          label: 'This week',
          children: [
            {
              type: 'chart',
              kind: 'line',
              title: 'Visitors',
              labels: WEEK,
              series: [
                { name: 'This week', values: [6200, 7100, 6800, 7900, 9400, 11200, 10100] },
                { name: 'Last week', values: [5800, 6600, 6900, 7000, 8100, 9900, 9700], color: 'neutral' },
              ],
            },
            {
              type: 'chart',
              kind: 'bar',
              title: 'Harvest, against last year',
              labels: ['Tomatoes', 'Beans', 'Carrots', 'Pumpkins'],
              series: [
                { name: 'Kilos more', values: [12, -4, 7, 3], color: 'success' },
                { name: 'Baskets more', values: [5, -2, 3, 1], color: 'warning' },
              ],
            },
          ],
        },
        {
          label: 'By kind',
          children: [
            {
              type: 'row',
              children: [
                {
                  type: 'chart',
                  kind: 'pie',
                  title: 'Beds',
                  labels: ['Roots', 'Fruit', 'Leaves'],
                  values: [3, 5, 2],
                },
                {
                  type: 'chart',
                  kind: 'donut',
                  title: 'Hours',
                  labels: ['Digging', 'Watering', 'Looking'],
                  values: [4, 9, 12],
                },
              ],
            },
            {
              type: 'chart',
              kind: 'bar',
              stacked: true,
              title: 'Litres',
              labels: WEEK,
              series: [
                { name: 'From the can', values: [20, 30, 0, 25, 40, 10, 0] },
                { name: 'From the sky', values: [0, 5, 60, 10, 0, 20, 45] },
              ],
            },
          ],
        },
      ],
    },
  ],
};

export const charts: Show = {
  words: ['charts', 'chart'],
  about: 'lines, areas, bars and pies',
  example: 'charts',
  run: (steps) => steps.say(`Here is how the garden did:\n\n${fence(CHARTS)}`),
};

/**
 * JSON writes a line break inside a string as `\n`, so no text in the document can start a line
 * with backticks and end the block early. Functions would be dropped on the way, which is why
 * formulas have to be strings.
 */
function fence(document: object): string {
  return ['```ui', JSON.stringify(document, null, 1), '```'].join('\n');
}
