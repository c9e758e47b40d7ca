import { revealHidden } from './revealHidden';

type Words = { title: string; message?: string };

/** Chinese, Japanese and Korean characters take the room of two. */
const WIDE = /[\u2e80-\ud7ff]/g;

/**
 * The words of a dialog that the user answers. They may name things that somebody else named, and all of them must be
 * seen: dialogs cut a title after two lines, so one that may be longer moves into the message. The answer's own label
 * stands in its place.
 */
export function wholeQuestion(
  { title, message }: Words,
  buttons: readonly { text: string; style?: string }[],
  titleMaxChars: number,
): Words {
  const isWhole = !title.includes('\n') && title.replace(WIDE, '00').length <= titleMaxChars;
  const answers = buttons.filter(({ style }) => style !== 'cancel');
  const heading = answers.length === 1 ? answers[0]?.text : undefined;
  const shownMessage = isWhole ? message : [title, message].filter(Boolean).join('\n\n');
  return {
    title: revealHidden((!isWhole && heading) || title),
    message: shownMessage && revealHidden(shownMessage),
  };
}
