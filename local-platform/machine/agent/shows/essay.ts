/*
 * Adds numbered paragraphs until the wanted length is reached, then gives the whole text in one
 * answer. Paragraphs are never cut, so the essay can run somewhat over.
 */
import { Chance } from '../../transcript/chance';
import { paragraph } from '../../transcript/readyWords';
import type { Show } from '../show';

/** Takes a good half minute at the normal pace. */
const USUAL_CHARS = 15_000;
/**
 * Caps the number from the user, which would otherwise set the size of the text without limit.
 */
const MOST_CHARS = 200_000;

export const essay: Show = {
  words: ['essay'],
  about: 'writes one long answer; a number after it says how many characters',
  example: 'essay 3000',
  run(steps, { words }) {
    const length = Math.min(MOST_CHARS, Number(/essay\s+(\d+)/i.exec(words)?.[1] ?? USUAL_CHARS));
    const chance = new Chance('essay');
    let text = '';
    for (let number = 1; text.length < length; number += 1) {
      text += `**${number}.** ${paragraph(chance, String(number))}\n\n`;
    }
    return steps.say(`${text}That is the end of the essay.`);
  },
};
