/** What the user themselves wrote of a sent message, apart from what the app wrote around it for the agent. */
import { parseShareMessage, SHARE_UNTRUSTED_MARKER } from '@/sync/share/shareMessage';
import { SKILL_TAG, splitSkillBlocks, withSkillNames } from '@/sync/submissions/skillBlocks';
import type { UserTextMessage } from '@/sync/transcript/reducer/reducerTypes';
import { answerStart } from '@/utils/hiddenValues';

type SentText = Pick<UserTextMessage, 'text' | 'displayText'>;

type Parts = {
  /** The paths of files, and the activated skills. */
  before: string;
  words: string;
  /** What another app shared, or the answer of an interface. */
  after: string;
  skillNames: readonly string[];
};

export function ownWords(message: SentText): string {
  return partsOf(message).words.trim();
}

/** The message with other words, as the agent gets it and as its bubble shows it. */
export function withOwnWords(message: SentText, written: string): SentText {
  const words = written.trim();
  const { before, after, skillNames } = partsOf(message);
  if (words === ownWords(message)) return { text: message.text.trim(), displayText: message.displayText };
  const text = [before.trim(), words, after.trim()].filter(Boolean).join('\n\n');
  return { text, displayText: text === words ? undefined : withSkillNames(skillNames, words) };
}

function partsOf({ text, displayText = text }: SentText): Parts {
  const { names, words } = splitSkillBlocks(text.slice(Math.max(0, text.indexOf(SKILL_TAG))));
  const skillNames = withSkillNames(names, words) === displayText ? names : [];
  const shown = text.endsWith(displayText) ? displayText : text;
  const written = skillNames.length > 0 ? words : shown;
  const afterAt = parseShareMessage(written)
    ? written.lastIndexOf(`\n\n${SHARE_UNTRUSTED_MARKER}`)
    : answerStart(written);
  return {
    before: text.slice(0, text.length - written.length),
    words: afterAt < 0 ? written : written.slice(0, afterAt),
    after: afterAt < 0 ? '' : written.slice(afterAt),
    skillNames,
  };
}
