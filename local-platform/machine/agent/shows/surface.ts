// biome-ignore-all lint/suspicious/noTemplateCurlyInString: these are the templates of surfaces
import { z } from 'zod';
import type { Show } from '../show';

/**
 * Points to a place in the data model of the surface. Controls that hold such a path as their
 * `value` share it with every other component that names it.
 */
const at = (path: string) => ({ '@path': path });
/**
 * Describes a function for the surface to run; nothing is called here. Calls can be nested, as the
 * price does with `calc` inside `formatCurrency`.
 */
const call = (name: string, args: object) => ({ '@call': name, args });
/**
 * Placeholders such as `${/name}` are filled in from the data model by the surface. The texts must
 * therefore stand in ordinary quotes, since a template literal would try to fill them in here.
 */
const filled = (value: string) => call('formatString', { value });

/**
 * The form starts with two travellers by train with breakfast: 2 * (89 + 12) = 202. One by boat
 * without breakfast pays 64. The names are those of the top fields in the data model.
 */
const PRICE = "travellers * ((way == 'train' ? 89 : 64) + (breakfast ? 12 : 0))";

/**
 * The components form a flat list and find each other by id, beginning at `root`; a new one shows
 * up only when a parent names it among its children. The booking button checks for a name and
 * sends three fields as its `context`. The other button has a tool write its result to `/time`,
 * where the metric beside the price reads it.
 */
const tripForm = (surfaceId: string) => ({
  version: '1.0',
  createSurface: {
    surfaceId,
    dataModel: { name: '', travellers: 2, way: 'train', breakfast: true, time: '—', state: 'not booked yet' },
    components: [
      {
        id: 'root',
        component: 'Card',
        children: ['head', 'name', 'way', 'travellers', 'breakfast', 'sums', 'end'],
      },
      { id: 'head', component: 'Row', justify: 'spaceBetween', children: ['title', 'state'] },
      { id: 'title', component: 'Text', variant: 'h3', text: 'A weekend in Bergen' },
      { id: 'state', component: 'Badge', label: at('/state') },
      {
        id: 'name',
        component: 'TextField',
        label: 'Name',
        placeholder: 'As in the passport',
        value: at('/name'),
      },
      {
        id: 'way',
        component: 'ChoicePicker',
        label: 'How do you get there?',
        options: [
          { label: 'By train', value: 'train' },
          { label: 'By boat', value: 'boat' },
        ],
        value: at('/way'),
      },
      {
        id: 'travellers',
        component: 'Stepper',
        label: 'Travellers',
        min: 1,
        max: 6,
        value: at('/travellers'),
      },
      { id: 'breakfast', component: 'CheckBox', label: 'Breakfast at the hotel', value: at('/breakfast') },
      { id: 'sums', component: 'Row', align: 'stretch', children: ['price', 'time'] },
      {
        id: 'price',
        component: 'Metric',
        label: 'Price',
        value: call('formatCurrency', { value: call('calc', { expr: PRICE }), currency: 'EUR', decimals: 0 }),
        caption: call('pluralize', { count: at('/travellers'), one: 'for one', other: 'for all together' }),
      },
      {
        id: 'time',
        component: 'Metric',
        label: 'Time in Bergen',
        value: at('/time'),
        caption: 'asked of your machine',
      },
      { id: 'end', component: 'Row', align: 'start', children: ['book', 'ask'] },
      {
        id: 'book',
        component: 'Button',
        variant: 'primary',
        label: 'Book the trip',
        '@checks': [
          { condition: call('required', { value: at('/name') }), message: 'The hotel asks for a name.' },
        ],
        action: {
          event: {
            name: 'book_trip',
            userMessage: filled('Book the trip for ${/name}.'),
            context: { name: at('/name'), travellers: at('/travellers'), way: at('/way') },
          },
        },
      },
      {
        id: 'ask',
        component: 'Button',
        label: 'What time is it there?',
        action: {
          functionCall: call('callMcpTool', {
            name: 'local_time',
            arguments: { zone: 'Europe/Oslo' },
            targetDataPath: '/time',
          }),
        },
      },
    ],
  },
});

/**
 * This mirrors the button of the form: the action is its event name, and `data` has the keys of
 * its `context`. Change both sides together, or a sent form is no longer recognised and the user
 * gets a new one.
 */
const bookingSchema = z.object({
  action: z.literal('book_trip'),
  data: z.object({ name: z.string(), travellers: z.number(), way: z.string() }),
  source: z.object({ widgetId: z.string() }),
});

/** The data that the form sent, if the message came from it. */
function readBooking(text: string) {
  // The envelope has to be the single line after the opening fence, as the dot does not match a
  // line break. In a message without such a block the pattern finds nothing, and the empty list
  // leaves `envelope` undefined.
  const [, envelope] = /^```norvo-submit\n(.*)$/m.exec(text) ?? [];
  // `safeParse` yields no data for an envelope of another shape, so another form's message counts
  // as no booking. The line must be valid JSON, as `JSON.parse` throws before the shape is looked
  // at.
  return envelope ? bookingSchema.safeParse(JSON.parse(envelope)).data : undefined;
}

/** Two messages that change the surface on which the form stands. */
const bookedTrip = (surfaceId: string, text: string) => [
  { version: '1.0', updateDataModel: { surfaceId, path: '/state', value: 'booked' } },
  {
    version: '1.0',
    updateComponents: {
      surfaceId,
      components: [
        { id: 'state', component: 'Badge', label: at('/state'), tone: 'success' },
        { id: 'end', component: 'Callout', tone: 'success', title: 'You are going to Bergen', text },
      ],
    },
  },
];

/**
 * Each message takes exactly one line, since JSON without indentation has no line breaks. That
 * lets several messages follow each other in one block, as the booking needs.
 */
const fence = (...messages: object[]) =>
  ['```a2ui', ...messages.map((message) => JSON.stringify(message)), '```'].join('\n');

export const surface: Show = {
  words: ['surface', 'trip'],
  about: 'draws a form that you fill in and send, and then brings it up to date',
  example: 'book a trip',
  async run(steps, { text }) {
    const booking = readBooking(text);
    if (!booking) {
      // Part of the turn's id makes the surface id, so that forms from different turns stay apart
      // and an update reaches the right one.
      const form = tripForm(`trip-${steps.turn.id.slice(0, 8)}`);
      await steps.say(
        `Fill this in, and I see to the rest.\n\n${fence(form)}\n\nThe price follows what you choose. Nothing is sent before you press the button.`,
      );
      return;
    }
    // `source.widgetId` says which form was sent, and is used as the surface id of the update.
    // That update turns the badge to “booked” and replaces the row `end` with a callout, so the
    // two buttons are no longer among the children of the form.
    const { data, source } = booking;
    const seats = `${data.travellers} × ${data.way}, in the name of ${data.name}`;
    await steps.say(
      `It is booked: ${seats}. I have noted it on the form.\n\n${fence(...bookedTrip(source.widgetId, seats))}`,
    );
  },
};

/**
 * The figures are joined to the plants by position, so the three lists must keep the same length
 * and order. The kilos add up to 118.25 and the beds to 10.
 */
const HARVEST = ['Tomatoes', 'Beans', 'Carrots', 'Pumpkins', 'Leeks', 'Chard'].map((plant, index) => ({
  plant,
  kilos: [31.5, 12, 18.25, 40, 9, 7.5][index],
  beds: [3, 1, 2, 2, 1, 1][index],
}));

/**
 * The figures agree by hand, not by calculation. The months add up to 118, as the harvest metric
 * and the progress say, and last year's to 105, which gives the +12 %. The stepper is live: ten
 * beds make 10 * 56 = 560 litres a week, and the warning appears from 13 beds on. The goal of 150
 * stands both in the data model and in the label of the progress.
 */
const WORKBENCH = {
  version: '1.0',
  createSurface: {
    surfaceId: 'harvest',
    dataModel: { beds: 10, goal: 150, harvest: HARVEST },
    components: [
      { id: 'root', component: 'Column', children: ['title', 'metrics', 'beds', 'progress', 'tabs', 'note'] },
      { id: 'title', component: 'Text', variant: 'h3', text: 'The garden this year' },
      { id: 'metrics', component: 'Row', align: 'stretch', children: ['kilos', 'water', 'weeds'] },
      {
        id: 'kilos',
        component: 'Metric',
        label: 'Harvest',
        value: '118 kg',
        delta: '+12 %',
        deltaLabel: 'on last year',
      },
      {
        id: 'water',
        component: 'Metric',
        label: 'Water a week',
        value: call('calc', { expr: "fmt(beds * 56) + ' l'" }),
        delta: '-8 %',
        deltaLabel: 'on last year',
        invert: true,
      },
      { id: 'weeds', component: 'Metric', label: 'Weeds', value: 'Many', caption: 'nobody counts them' },
      { id: 'beds', component: 'Stepper', label: 'Beds next year', min: 1, max: 20, value: at('/beds') },
      {
        id: 'progress',
        component: 'Progress',
        label: 'On the way to 150 kg',
        value: 118,
        max: at('/goal'),
        tone: 'success',
      },
      {
        id: 'tabs',
        component: 'Tabs',
        tabs: [
          { title: 'By month', child: 'chart' },
          { title: 'By plant', child: 'table' },
          { title: 'In short', child: 'facts' },
        ],
      },
      {
        id: 'chart',
        component: 'Chart',
        kind: 'bar',
        labels: ['May', 'June', 'July', 'August', 'September'],
        series: [
          { name: 'This year', values: [4, 12, 28, 45, 29] },
          { name: 'Last year', values: [3, 10, 31, 38, 23], color: 'neutral' },
        ],
      },
      {
        id: 'table',
        component: 'DataTable',
        columns: [
          { key: 'plant', label: 'Plant' },
          { key: 'kilos', label: 'Kilos', align: 'right' },
          { key: 'beds', label: 'Beds', align: 'right' },
        ],
        rows: at('/harvest'),
      },
      {
        id: 'facts',
        component: 'KeyValue',
        items: { 'Best plant': 'Pumpkins', 'Best month': 'August', 'Broken spades': 1 },
      },
      {
        id: 'note',
        component: 'Conditional',
        condition: call('calc', { expr: 'beds > 12' }),
        child: 'warning',
      },
      {
        id: 'warning',
        component: 'Callout',
        tone: 'warning',
        title: 'That is a lot of digging',
        text: filled('${/beds} beds take about three weekends.'),
      },
    ],
  },
};

export const workbench: Show = {
  words: ['workbench'],
  about: 'draws figures to work with: metrics, a chart, a table and a stepper',
  example: 'workbench',
  run: (steps) => steps.say(`Here is how the garden did.\n\n${fence(WORKBENCH)}`),
};

/**
 * The connection is started once, when the page loads, and each press waits for that same promise,
 * so an early press is not lost. A failed start or call ends in the `catch`, which shows its
 * message where the time would be. `textContent` puts the answer in as text, so markup in it is
 * not interpreted.
 */
const CLOCK_PAGE = `<title>World clock</title>
<p>What time is it in <select id="zone">
  <option value="Europe/Oslo">Bergen</option>
  <option value="Asia/Tokyo">Kyoto</option>
  <option value="America/Lima">Cusco</option>
</select>?</p>
<p><button class="primary" id="ask">Ask the machine</button> <output id="time"></output></p>
<script>
  const start = mcpApp.initialize({ name: 'clock', version: '1' });
  document.getElementById('ask').onclick = async () => {
    const time = document.getElementById('time');
    try {
      await start;
      const { content } = await mcpApp.callTool('local_time', { zone: document.getElementById('zone').value });
      time.textContent = content[0].text;
    } catch (error) {
      time.textContent = error.message;
    }
  };
</script>`;

export const resource: Show = {
  words: ['resource', 'clock'],
  about: 'calls a tool that answers with a page of its own',
  example: 'show me the clock resource',
  async run(steps) {
    // The list names the one tool that the script of the page calls. A page that calls another
    // tool has to name it here too.
    const page = {
      uri: 'ui://clock/page',
      mimeType: 'text/html',
      text: CLOCK_PAGE,
      allowedTools: ['local_time'],
    };
    // JSON turns the line breaks of the page into `\n`, so the whole page fits on the one line
    // between the fences.
    const output = ['The clock is ready.', '```mcp-ui-resource', JSON.stringify(page), '```'].join('\n');
    await steps.showTool('mcp__clock__open', {}, output);
    await steps.say('The page above asks your machine for the time when you press its button.');
  },
};
