/**
 * The scenes of which a ready-made conversation is composed. Each is a list of rows that can be computed one by one.
 */
import type { Chance } from './chance';
import { paintedPicture } from './picture';
import { FILES, fileText, paragraph, reply, request } from './readyWords';
import { agentRecord, type RowDraft, type StreamItem } from './rows';

/** One occurrence of a scene. All ids in it begin with its id. */
export type Pass = { id: string; chance: Chance };

/**
 * The id is left out because it is passed to the maker separately, as `rowId`. A maker can use it
 * inside the record, but doesn't return it as a field.
 */
type RowContent = Omit<RowDraft, 'id'>;
export type RowMaker = (pass: Pass, rowId: string) => RowContent;

const PICTURE_SIZE = 24;

const agent = (text: string): RowContent => ({ role: 'assistant', text });

/**
 * Turns a maker of stream items into a maker of rows, with the item stored as JSON in an assistant
 * row. Each item must name `type` as its first field: `rowShape` finds the type with a pattern
 * that expects it directly after `"data":{`, and `JSON.stringify` keeps the order of the fields.
 */
const item =
  (make: (pass: Pass, rowId: string) => StreamItem): RowMaker =>
  (pass, rowId) =>
    agent(agentRecord(make(pass, rowId)));

const user: RowMaker = ({ chance }) => ({ role: 'user', text: request(chance) });
const thought = item(({ chance }) => ({ type: 'thinking', text: paragraph(chance, 'thought', 5) }));
const answer = item(({ chance }, id) => ({ type: 'message', id, message: reply(chance) }));
const remark = item(({ chance }, id) => ({
  type: 'message',
  id,
  message: paragraph(chance, 'remark', 1),
  interim: true,
}));
/**
 * Both records carry the id of the pass and not that of their row, so that the end can be matched
 * with its beginning. `rowShape` hides them, since their types are neither shown nor steps.
 */
const begins = item(({ id }) => ({ type: 'task_started', id }));
const ends = item(({ id }) => ({ type: 'task_complete', id, status: 'completed' }));

/**
 * Both halves of a call in one value: the call row takes `name` and `input`, the result row
 * `output` and `isError`.
 */
type Call = { name: string; input: unknown; output: unknown; isError?: boolean };

/** A call and its result. The label distinguishes several calls in one scene. */
function call(label: string, make: (chance: Chance) => Call, chain?: string): [RowMaker, RowMaker] {
  // Rows of a helper point to the call that started it. With the pass id `p7` and the chain
  // `task`, the parent is `p7-task`, which is the `callId` that the call labelled `task` gets
  // below.
  const side = ({ id }: Pass) => (chain ? { isSidechain: true, parentToolUseId: `${id}-${chain}` } : {});
  return [
    item((pass, rowId) => {
      // `make` runs once for this row and again for the result, because either row can be computed
      // without the other. It must therefore depend on nothing but `chance`, or the input and the
      // output would no longer belong together.
      const { name, input } = make(pass.chance);
      // Built in the same way in the result row, which is how the two find each other. Two calls
      // with the same label in one scene would share this id.
      const callId = `${pass.id}-${label}`;
      return { type: 'tool-call', callId, name, input, id: rowId, ...side(pass) };
    }),
    item((pass, rowId) => {
      const { output, isError = false } = make(pass.chance);
      const callId = `${pass.id}-${label}`;
      return { type: 'tool-result', callId, output, id: rowId, isError, ...side(pass) };
    }),
  ];
}

const shell = call('shell', (chance) => {
  // One draw decides both the form of the output and `isError`: a failure is a plain string, a
  // success an object with `stdout`. `lightRow` shortens only outputs that are strings.
  const failed = chance.number('failed', 6) === 0;
  const passed = chance.number('tests', 60);
  return {
    name: 'Bash',
    input: { command: chance.pick('command', ['npm test', 'git status', 'ls -la src']) },
    output: failed
      ? 'water.test.ts: expected 12 litres, got 0'
      : { stdout: `${passed} passed\n`, stderr: '' },
    isError: failed,
  };
});

/**
 * A draw of 0 for `size` gives a file of 300 lines. Each line has at least 40 characters, so the
 * output has over 12,000 and `lightRow` cuts it at 4096. Otherwise a draw of 10 for `lines` gives
 * 14 lines, which stay whole.
 */
const read = call('read', (chance) => ({
  name: 'Read',
  input: { file_path: chance.pick('file', FILES) },
  output: fileText(chance, 'text', chance.number('size', 12) === 0 ? 300 : 4 + chance.number('lines', 30)),
}));

/**
 * The tool name `Edit` and the field `file_path` are what `editedFile` looks for, so this call
 * counts as a change to a file, while `Read` with the same field doesn't.
 */
const edit = call('edit', (chance) => {
  const litres = chance.number('litres', 40);
  return {
    name: 'Edit',
    input: {
      file_path: chance.pick('file', FILES),
      old_string: `const litres = ${litres};`,
      new_string: `const litres = Math.max(${litres}, needed - rain);`,
    },
    output: 'The file was changed.',
  };
});

const search = call('search', (chance) => ({
  name: 'grep',
  input: { pattern: chance.pick('pattern', ['litres', 'bed', 'harvest']), path: 'src' },
  output: chance.number('found', 5) === 0 ? 'No matches found' : `${chance.pick('file', FILES)}:12: litres`,
}));

const plan = call('plan', (chance) => {
  // The number of finished steps. With 1, the first step is completed, the second in progress and
  // the third pending. With 3, all are completed and none is in progress.
  const done = chance.number('done', 4);
  const todos = ['Read the code', 'Change the beds', 'Run the tests'].map((content, index) => ({
    id: `step-${index}`,
    content,
    status: index < done ? 'completed' : index === done ? 'in_progress' : 'pending',
  }));
  return { name: 'TodoWrite', input: { todos }, output: { newTodos: todos } };
});

/**
 * Serves as the label of the call and as the chain of the helper's rows, which must agree for the
 * parent id to exist.
 */
const TASK = 'task';
/**
 * The pair is taken apart because the helper's rows stand between the call and its result.
 */
const [taskCall, taskResult] = call(TASK, (chance) => ({
  name: 'Task',
  input: { description: 'Compare the beds', prompt: paragraph(chance, 'prompt', 2) },
  output: paragraph(chance, 'summary', 2),
}));
/**
 * A message with `isSidechain` is hidden by `rowShape` and has no readable text, so the search
 * doesn't find it either.
 */
const helperSays = item(({ id, chance }, rowId) => ({
  type: 'message',
  id: rowId,
  message: paragraph(chance, 'helper', 3),
  isSidechain: true,
  parentToolUseId: `${id}-${TASK}`,
}));

const userPicture: RowMaker = ({ chance }) => ({
  role: 'user',
  text: 'This is how it looks today.',
  attachments: [
    { kind: 'image', mime_type: 'image/png', data: paintedPicture(chance.number('hue', 360), PICTURE_SIZE) },
  ],
});
/**
 * Here the picture is an item of the agent's stream, while the user's picture is an attachment of
 * the row. The two draw under different labels, as both occur in one scene.
 */
const agentPicture = item(({ chance }) => ({
  type: 'image',
  source: {
    type: 'base64',
    media_type: 'image/png',
    data: paintedPicture(chance.number('painted', 360), PICTURE_SIZE),
  },
}));

/** Older conversations also contain other forms of rows: plain text, and lists of blocks. */
const plainAnswer: RowMaker = ({ chance }) => agent(paragraph(chance, 'plain'));
/**
 * The prefix keeps the text from starting with `{`, so it isn't parsed as a stream item.
 * `rowShape` makes it a bubble, but `readableText` returns nothing for it.
 */
const blockAnswer: RowMaker = ({ id, chance }) =>
  agent(
    `BLOCKS:${JSON.stringify([
      { type: 'thinking', thinking: paragraph(chance, 'thinking', 2) },
      { type: 'text', text: paragraph(chance, 'text') },
      { type: 'tool_use', id: `${id}-block`, name: 'glob', input: { pattern: 'src/**/*.ts' } },
      { type: 'tool_result', tool_use_id: `${id}-block`, content: FILES.join('\n') },
    ])}`,
  );

/**
 * The type demands at least one scene, so the first can be read without a check. Each scene starts
 * with a row of the user, a result comes after its call, and a scene that has `begins` closes with
 * `ends`.
 */
export const SCENES: readonly [RowMaker[], ...RowMaker[][]] = [
  [user, answer],
  [user, begins, thought, answer, ends],
  [user, begins, remark, ...shell, answer, ends],
  [user, begins, thought, ...read, remark, ...edit, ...shell, answer, ends],
  [user, begins, ...search, ...read, answer, ends],
  [user, begins, ...plan, ...edit, answer, ends],
  [
    user,
    begins,
    taskCall,
    ...call(
      'look',
      (chance) => ({
        name: 'grep',
        input: { pattern: 'dry' },
        output: paragraph(chance, 'look', 1),
      }),
      TASK,
    ),
    helperSays,
    taskResult,
    answer,
    ends,
  ],
  [userPicture, answer, agentPicture],
  [user, plainAnswer],
  [user, blockAnswer, answer],
];
