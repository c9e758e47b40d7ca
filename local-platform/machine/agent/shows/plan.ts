/*
 * Shows how plans appear: one that is ticked off step by step, one with a long list of finished
 * tasks, and one that needs a yes first. Each call of `steps.plan` hands over the whole list with
 * a status for each item. `proposal` presents the same steps as `plan`, and runs that show once
 * the user agrees.
 */
import type { PlanItem } from '../../sessionRecord';
import type { Show } from '../show';

const STEPS = ['Measure the beds', 'Choose the plants', 'Draw the plan', 'Write the shopping list'];
const STEP_MS = 1500;

/** The plan while the item at `current` is in progress. All items are done when `current` lies behind the last one. */
const planAt = (current: number): PlanItem[] =>
  STEPS.map((content, index) => ({
    id: `step-${index + 1}`,
    content,
    status: index < current ? 'completed' : index === current ? 'in_progress' : 'pending',
  }));

export const plan: Show = {
  words: ['plan'],
  about: 'makes a plan and ticks its steps off',
  example: 'make a plan',
  async run(steps) {
    await steps.say('Here is how I will go about it. Press my face at the top to follow my **Progress**.', {
      interim: true,
    });
    // The loop runs once more than there are steps. With four steps the last round has `current`
    // at 4, which marks all of them completed, and needs no pause after it.
    for (let current = 0; current <= STEPS.length; current += 1) {
      await steps.plan(planAt(current));
      if (current < STEPS.length) await steps.wait(STEP_MS);
    }
    await steps.say('All steps are done.');
  },
};

const CHORES_DONE = 120;

/** A long list, such as agents have after weeks of work. */
export const chores: Show = {
  words: ['chores'],
  about:
    'has a long plan, of which most is done; “old chores” also stops keeping tasks, as older computers do',
  example: 'show me your chores',
  async run(steps, message) {
    const done = Array.from(
      { length: CHORES_DONE },
      (_, index): PlanItem => ({
        id: `chore-${index + 1}`,
        content: `Water bed ${index + 1}`,
        status: 'completed',
      }),
    );
    // The three open tasks come before the 120 finished ones. The closing sentence says “three are
    // left” in fixed words, so it has to change along with them.
    await steps.plan([
      { id: 'weeds', content: 'Pull the weeds between the beans', status: 'in_progress' },
      { id: 'hose', content: 'Mend the hose', status: 'pending' },
      {
        id: 'leaves',
        content: 'Rake the leaves and cover the north bed with them before the first frost',
        status: 'pending',
      },
      ...done,
    ]);
    // Only the whole word counts: “old chores” turns the keeping of tasks off, “golden chores”
    // does not. Any other request for chores turns it on again.
    const keepsTasks = !/\bold\b/i.test(message.words);
    steps.keepTasks(keepsTasks);
    await steps.say(
      keepsTasks
        ? `${CHORES_DONE} chores are done, three are left.`
        : 'The details of a Wobba now show its to-dos and decisions. Open the app anew to see them.',
    );
  },
};

/** Proposes a plan before it acts, as agents do in plan mode. */
export const proposal: Show = {
  words: ['propose', 'proposal'],
  about: 'proposes a plan and waits for your yes',
  example: 'propose a plan first',
  async run(steps, message) {
    const proposed = `## The plan\n\n${STEPS.map((step, index) => `${index + 1}. ${step}`).join('\n')}`;
    const { denied } = await steps.callTool('ExitPlanMode', { plan: proposed }, 'each-time', () => ({
      output: 'The user agreed to the plan.',
    }));
    // Three outcomes: `undefined` means agreed, a text is the reason for the no, and an empty
    // value is a no without a reason.
    if (denied === undefined) await plan.run(steps, message);
    else
      await steps.say(
        denied ? `Then I think again about this: “${denied}”` : 'Then I wait for a better idea.',
      );
  },
};
