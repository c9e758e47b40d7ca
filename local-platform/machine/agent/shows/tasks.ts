/*
 * Puts work on the persona's list and moves it along, by way of threads, notes, a flow and a
 * schedule. `errands` starts threads and adds items that have none, `flow` starts one thread and
 * walks through nodes of which one points to it, and `reminder` leaves a task with the scheduler.
 * Each ends with a spoken line, which is left out when the turn is stopped or a step throws before
 * it.
 */
import type { Show } from '../show';

/**
 * Each of the five nodes of the flow waits this long, so a full run takes about 20 seconds.
 */
const STEP_MS = 4000;

/** Each thread ends in its own way: one asks a question, one works for a minute, one fails, one returns its result. */
const THREADS: [title: string, task: string][] = [
  ['Choose a plant for the sunny bed', 'decide with me'],
  ['Dig the pond', 'take long'],
  ['Ask the weather service', 'fail, please'],
  ['Count the flower pots', 'think about flower pots'],
];

/** These appear in the progress of the persona whose conversation it is. */
export const errands: Show = {
  words: ['errands', 'to-do'],
  about: 'puts work of every kind on my list, with threads that ask, run, fail and finish',
  example: 'do my errands',
  async run(steps) {
    // `dispatch` returns once the thread has started, not when it is done, so the four threads can
    // overlap.
    for (const [title, task] of THREADS) await steps.dispatch(title, task);
    // No thread works on the notes from here on. They differ in status and in whom they wait for.
    steps.note({
      title: 'Invite the neighbours',
      todoStatus: 'in_progress',
      waitingOn: 'user',
      ask: 'On which day?',
    });
    steps.note({ title: 'Repair the mower', todoStatus: 'in_progress', waitingOn: 'external' });
    steps.note({ title: 'Rake the leaves' });
    steps.note({ title: 'Water the beds', todoStatus: 'completed' });
    await steps.say('It is all on my list now. Press my face at the top to follow it.');
  },
};

export const flow: Show = {
  words: ['flow', 'orchestrate'],
  about: 'takes the steps of a flow, which you can follow above the conversation',
  example: 'show me a flow',
  async run(steps) {
    // This comes first because the node `draw` needs the thread's id. The flow doesn't wait for
    // that thread to finish.
    const draftId = await steps.dispatch('Draw the garden', 'think about the garden');
    // `runFlow` takes the nodes in the order of the array and doesn't read the edges, so “retry”
    // doesn't run `draw` again. If a wait is stopped, the running node becomes “failed” and the
    // later ones stay “pending”.
    await steps.runFlow(
      {
        title: 'Plan the garden',
        nodes: [
          { id: 'measure', label: 'Measure', status: 'pending' },
          { id: 'soil', label: 'Test the soil', status: 'pending' },
          {
            id: 'draw',
            label: 'Draw',
            status: 'pending',
            sessionId: draftId,
            iteration: 1,
            maxIterations: 3,
          },
          { id: 'check', label: 'Check', status: 'pending' },
          { id: 'shop', label: 'Shopping list', status: 'pending' },
        ],
        edges: [
          { from: 'measure', to: 'draw', edgeType: '' },
          { from: 'soil', to: 'draw', edgeType: '' },
          { from: 'draw', to: 'check', edgeType: '' },
          { from: 'check', to: 'draw', edgeType: 'retry' },
          { from: 'check', to: 'shop', edgeType: 'conditional' },
        ],
      },
      () => steps.wait(STEP_MS),
    );
    await steps.say('The flow is through: the garden is planned.');
  },
};

const REMIND_AFTER_MS = 60_000;

export const reminder: Show = {
  words: ['remind', 'schedule'],
  about: 'schedules a task that runs in a minute',
  example: 'remind me in a minute',
  async run(steps) {
    // The time comes from the machine's clock, not from `Date`: at 12:00:00 it gives 12:01:00,
    // written in UTC.
    await steps.schedule({
      name: 'Reminder',
      task_prompt: 'think about what the user wanted to remember',
      schedule: { kind: 'at', at: new Date(steps.now() + REMIND_AFTER_MS).toISOString() },
    });
    await steps.say('In a minute I think of it, in a conversation of its own.');
  },
};
