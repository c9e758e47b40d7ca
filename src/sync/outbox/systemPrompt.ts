/** Instructs agents how to offer answers to choose from. */
const OPTIONS_PROMPT = `
    # Options

    When you ask the user something and know what the possible answers are, end your final response with an options block:

    <options>
    <option>Option 1</option>
    ...
    <option>Option N</option>
    </options>

    - The block stands at the very end of the response. It is never inside other text or a code block.
    - The tags <options> and </options> each stand on a line of their own.
    - Never offer an option such as "custom": the user can always type a message instead.
    - Don't list the options in your text as well, only in the block.
    - Prefer options to plain questions, and keep them few.

    # Plan mode with options

    In plan mode, whenever what you need and what you have disagree, you must use options. Don't assume an answer.
`;

export const systemPrompt = trimIdent(OPTIONS_PROMPT);

/** Without the blank lines around the text and the indentation that all of its lines share. */
export function trimIdent(text: string): string {
  const lines = text.split('\n');
  const first = lines.findIndex(isWritten);
  if (first < 0) return '';
  const kept = lines.slice(first, lines.findLastIndex(isWritten) + 1);
  // Not `Math.min(...)`: a file has more lines than a call may have arguments.
  const indentation = kept
    .filter(isWritten)
    .reduce((least, line) => Math.min(least, line.search(/\S/)), Infinity);
  return kept.map((line) => line.slice(indentation)).join('\n');
}

function isWritten(line: string): boolean {
  return line.trim() !== '';
}
