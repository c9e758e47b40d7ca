/*
 * Shows four ways to ask the user something: within the conversation, by a poll, and by a card
 * with one question or several. Each waits for the outcome and turns it into one closing sentence,
 * except that an unanswered card ends its show in silence. The answers come back in different
 * shapes, so each show reads its own. `PLANT` is shared by the poll and both cards.
 */
import type { QuestionItem } from '../../questions';
import type { Show } from '../show';

const OPTIONS = [
  { label: 'Tomatoes', description: 'Much sun, much water' },
  { label: 'Beans', description: 'They climb, and need a stick each' },
  { label: 'Carrots', description: 'Patient, and happy in sand' },
];

/**
 * The id comes back in the answers: `poll` reads `answers.plant`, and `decision` looks for choice
 * ids that begin with `plant=`. Change all three together. `recommended` repeats the label of an
 * option, and is also what the poll decides on by itself.
 */
const PLANT: QuestionItem = {
  id: 'plant',
  header: 'Plant',
  question: 'Which plant gets the sunny bed?',
  multiSelect: false,
  recommended: 'Tomatoes',
  options: OPTIONS,
};

const choices = (labels: string[]) => labels.map((label) => ({ label, description: '' }));

/**
 * Several choices become “Spade and Rake”, a single one its own text.
 */
const said = (choice: unknown) => (Array.isArray(choice) ? choice.join(' and ') : String(choice));

/** A question within the conversation. */
export const question: Show = {
  words: ['ask', 'question'],
  about: 'asks you a question with options',
  example: 'ask me something',
  async run(steps) {
    const answers = await steps.ask([
      { header: 'Plant', question: 'What shall we plant first?', multiSelect: false, options: OPTIONS },
      {
        header: 'Tools',
        question: 'Which tools do you have?',
        multiSelect: true,
        options: ['Spade', 'Rake', 'Watering can'].map((label) => ({ label, description: '' })),
      },
    ]);
    // Without answers the list is empty, which leads to the other sentence below. The name hides
    // the helper `choices` within this function.
    const choices = Object.values(answers ?? {}).map(said);
    await steps.say(
      choices.length > 0
        ? `You chose ${choices.join(', and ')}. That will do nicely.`
        : 'No answer is an answer too.',
    );
  },
};

/** A question that reaches the user wherever they are in the app. */
export const poll: Show = {
  words: ['choose', 'poll'],
  about: 'asks a question beside the conversation, and goes on by itself if you let it pass',
  example: 'choose with me',
  async run(steps) {
    const outcome = await steps.poll([PLANT]);
    if (outcome.kind === 'answered') {
      // Words of the user's own win over the options they ticked. The defaults cover an answer
      // that has only one of the two, or no entry for this question.
      const { selected = [], other = null } = outcome.answers.plant ?? {};
      await steps.say(`The sunny bed goes to: ${other ?? said(selected)}.`);
    } else if (outcome.kind === 'dismissed' && outcome.reply) {
      await steps.say(`You wrote: “${outcome.reply}” I take that as the answer.`);
    } else {
      // Reached when the poll ends without an answer, and also when it is dismissed without a
      // reply.
      await steps.say(`Then I decide: ${PLANT.recommended}.`);
    }
  },
};

export const decision: Show = {
  words: ['decide', 'decision'],
  about: 'raises a decision card, which you answer by a tap or in your own words',
  example: 'decide with me',
  async run(steps) {
    const answer = await steps.askByCard({
      kind: 'question',
      title: PLANT.question,
      fact: { questions: [PLANT] },
    });
    if (!answer) return;
    // A tap on beans arrives as `plant=Beans`. An answer in the user's own words matches no option
    // and gets the other sentence.
    const picked = OPTIONS.find(({ label }) => answer.choiceIds.includes(`plant=${label}`));
    await steps.say(picked ? `${picked.label} it is.` : 'Not one of mine, but a good idea. So it shall be.');
  },
};

export const interview: Show = {
  words: ['interview', 'several questions'],
  about: 'raises a card with several questions',
  example: 'interview me',
  async run(steps) {
    const questions: QuestionItem[] = [
      PLANT,
      {
        id: 'tools',
        header: 'Tools',
        question: 'Which tools do you have?',
        multiSelect: true,
        recommended: 'Spade',
        options: choices(['Spade', 'Rake', 'Watering can']),
      },
      {
        id: 'day',
        header: 'Day',
        question: 'When shall we begin?',
        multiSelect: false,
        recommended: 'Saturday',
        options: choices(['Today', 'Saturday', 'When it is warmer']),
      },
    ];
    const answer = await steps.askByCard({
      kind: 'question',
      title: 'Plan the vegetable garden',
      rationale: 'Three questions, and I can write the plan.',
      fact: { questions },
    });
    if (!answer) return;
    // The card counts as dismissed if this id is among the choices; the answers themselves are not
    // read here.
    const isDismissed = answer.choiceIds.includes('dismiss');
    await steps.say(
      isDismissed ? 'Then I plan it as I think best.' : 'Thank you. I have all I need for the plan.',
    );
  },
};
