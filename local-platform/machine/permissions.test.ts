/*
 * Tests when the agent may run commands, edit files and ask questions, and what reaches it after
 * each kind of answer. Every test gets its own machine and conversation, sends a message that
 * makes the agent act, and answers the request through reply where one is expected. Most then wait
 * until the conversation is idle and look at its items or at the files. Where a test doesn't call
 * reply, the agent has to get by without an answer.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startTestMachine, type TestMachine } from './testMachine';

let machine: TestMachine;
let session: string;

beforeEach(async () => {
  machine = await startTestMachine();
  session = await machine.newSession();
});
afterEach(() => machine.end());

/** Waits for the agent's request and answers it. */
async function reply(answer: Record<string, unknown>) {
  let id = '';
  await machine.clock.until(() => {
    // The newest state counts, since older events can still list requests that have been answered.
    // The agent's state is JSON text inside the event, with its open requests keyed by id.
    const state = machine.sentEvents.findLast(({ name }) => name === 'update-state')?.payload.agentState;
    // Takes the first open request. Without a state or a request, the default sets id to the empty
    // text again and the wait goes on.
    [id = ''] = Object.keys(state ? JSON.parse(String(state)).requests : {});
    return id !== '';
  });
  // Read before the answer is sent, while the request is still open. Tests use the returned
  // request to check which tool and arguments the agent asked for.
  const { requests } = (await machine.session(session)).agentState;
  await machine.call(session, 'permission', { id, ...answer });
  return requests[id];
}

/**
 * A function, because the folder differs for each test's machine.
 */
const marker = () => join(machine.folder, 'garden-planner', 'marker');

// The first command stays in the workspace and runs. Plan mode stops the second although its
// sandbox is unrestricted. The third also names a path outside the workspace, which stops the
// whole command, so even the marker inside is not created.
it.each([
  ['bypassPermissions', 'workspace_write', 'run touch marker', true],
  ['plan', 'unrestricted', 'run touch marker', false],
  ['bypassPermissions', 'workspace_write', 'run touch marker ../../elsewhere', false],
])('in the mode %s with the sandbox %s, “%s” is done without asking: %s', async (...row) => {
  const [mode, policy, message, isDone] = row;
  await machine.call(session, 'set-permission-mode', { mode });
  await machine.call(session, 'set-sandbox-policy', { policy });
  await machine.send(session, message);
  // Without this wait, a missing marker could just mean that the command hasn't run yet.
  await machine.idle(session);
  expect(existsSync(marker())).toBe(isDone);
});

// The two refusals differ in what follows. “denied” gives the agent a failed tool result with the
// reason as its output, and the turn goes on to one more item. “abort” ends the turn, so
// turn_aborted is the last item.
it('runs no command without permission', async () => {
  await machine.send(session, 'run touch marker');
  expect(await reply({ approved: false, decision: 'denied', reason: 'not now' })).toMatchObject({
    tool: 'Bash',
    arguments: { command: 'touch marker' },
  });
  await machine.idle(session);
  expect(existsSync(marker())).toBe(false);
  const items = await machine.items(session);
  expect(items.at(-2)).toMatchObject({ type: 'tool-result', isError: true, output: 'not now' });

  await machine.send(session, 'run touch marker');
  await reply({ approved: false, decision: 'abort' });
  await machine.idle(session);
  expect(existsSync(marker())).toBe(false);
  expect((await machine.items(session)).at(-1)).toMatchObject({ type: 'turn_aborted' });
});

it('sends a running command the line that it asks for, and lets the agent go on without waiting for the command', async () => {
  // Searches the whole payload as JSON, so the text may stand in any field.
  const messageWith = (text: string) =>
    machine.waitForEvent('message-appended', (payload) => JSON.stringify(payload).includes(text));
  // The first read takes the name. The second gets no input and keeps the command running, so that
  // there is still something to send to the background.
  await machine.send(session, `run printf 'Name? '; read name; printf "Hi $name. More? "; read more`);
  await reply({ approved: true });
  await messageWith('terminalInteraction');
  const callId = (await machine.items(session)).find(({ type }) => type === 'tool-call')?.callId;
  const answer = { id: `${callId}:6`, response: { action: 'accept', content: { text: 'Ada' } } };
  await machine.call(session, 'elicitation', answer);
  // The first answer has used up the question, so the same one is refused the second time.
  await expect(machine.call(session, 'elicitation', answer)).rejects.toThrow('no command waits');
  await messageWith('Hi Ada. More?');

  await machine.call(session, 'send-to-background', { callId });
  // The conversation becomes idle although the command still waits at its second read. The tool
  // result is then a note that it goes on, not its final output.
  await machine.idle(session);
  const result = (await machine.items(session)).find(({ type }) => type === 'tool-result');
  expect(result?.output).toMatchObject({ stdout: expect.stringContaining('goes on in the background') });
});

it('allows one command line for the conversation, and no other', async () => {
  await machine.send(session, 'run echo one');
  await reply({ approved: true, decision: 'approved_for_session', allowTools: ['Bash(echo one)'] });
  await machine.idle(session);
  // Sent without a reply: the permission from the first turn has to cover it. The two equal
  // results below show that the command really ran both times.
  await machine.send(session, 'run echo one');
  await machine.idle(session);
  const results = (await machine.items(session)).filter((item) => item.type === 'tool-result');
  expect(results.map(({ output }) => output)).toEqual(Array(2).fill({ stdout: 'one\n', stderr: '' }));
  await machine.send(session, 'run echo two');
  // Reply returns only once a request exists, so this line also proves that the other command was
  // not covered.
  expect(await reply({ approved: true })).toMatchObject({ arguments: { command: 'echo two' } });
  await machine.idle(session);
});

it('gives a command the passwords that it refers to, and hides them in its output', async () => {
  const reference = 'secret://vault/seed-shop/account';
  // Uses the reference twice: echo shows what becomes of the password in the output, and wc counts
  // the bytes that the command really received.
  await machine.send(session, `run echo ${reference}; printf %s ${reference} | wc -c`);
  await reply({ approved: true });
  await machine.idle(session);
  const result = (await machine.items(session)).find(({ type }) => type === 'tool-result');
  // The reference has 32 characters, so the count of 14 shows that the command got the password
  // itself. The dots show that the output was masked afterwards.
  expect(result?.output).toEqual({ stdout: '••••••\n14\n', stderr: '' });
});

it('ends a running command when the turn is stopped', async () => {
  // The sleep keeps the command running until the abort.
  await machine.send(session, 'run echo begun; sleep 60; touch marker');
  await reply({ approved: true });
  await machine.call(session, 'abort');
  // There is no wait for idle, so the stopped result has to be among the items as soon as the
  // abort call returns.
  expect((await machine.items(session)).at(-2)).toMatchObject({ type: 'tool-result', output: 'Stopped' });
});

it('allows all edits with one answer, and edits the real file', async () => {
  await machine.send(session, 'edit');
  // The answer also changes the mode of the conversation, so the second edit below needs no reply.
  await reply({ approved: true, mode: 'acceptEdits' });
  await machine.idle(session);
  await machine.send(session, 'edit');
  await machine.idle(session);
  expect(await machine.session(session)).toMatchObject({ permissionMode: 'acceptEdits' });
  const { content } = await machine.call(session, 'readFile', { path: 'todo.md' });
  // The file arrives as base64 and has to be decoded before its ticked boxes are counted.
  const text = Buffer.from(String(content), 'base64').toString();
  expect(text.match(/\[x\]/g)).toHaveLength(3);
});

it('passes the answer to a question on to the agent', async () => {
  await machine.send(session, 'ask');
  // The answer travels as changed input of the tool, keyed by the text of the question.
  await reply({ approved: true, updatedInput: { answers: { 'What shall we plant first?': 'Beans' } } });
  await machine.idle(session);
  expect((await machine.items(session)).at(-1)?.message).toContain('Beans');
});

// These questions are answered by calls to the machine, not by a permission, and the answers are
// keyed by an id such as “plant”. The third row calls nothing, so the agent has to go on by
// itself.
it.each([
  ['an answer', 'user-question-answer', { answers: { plant: { selected: ['Beans'] } } }, 'Beans'],
  ['a reply in the chat', 'user-question-dismiss', { reply: 'none of them' }, 'none of them'],
  ['no answer in time', null, {}, 'Then I decide'],
])('goes on after a question beside the conversation with %s', async (_, method, answer, expected) => {
  await machine.send(session, 'choose');
  // The list could still be empty before this event, and there would be no question id to answer.
  await machine.waitForEvent('user-question-updated');
  const { data } = await machine.onMachine<{ data: { questions: { id: string }[] } }>('user-question-list');
  if (method) await machine.onMachine(method, { questionId: data.questions[0]?.id, ...answer });
  await machine.idle(session);
  expect((await machine.items(session)).at(-1)?.message).toContain(expected);
  // However the question ended, it must not stay in the list.
  expect(await machine.onMachine('user-question-list')).toMatchObject({ data: { questions: [] } });
});
