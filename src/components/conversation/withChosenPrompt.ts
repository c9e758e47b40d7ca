/**
 * Puts the chosen prompt before the user's own text. It replaces only the unedited prompt of an earlier choice among
 * `offered`.
 */
export function withChosenPrompt(prompt: string, draft: string, offered: readonly string[]): string {
  const earlier = offered.find((other) => other && `${draft}\n\n`.startsWith(`${other}\n\n`));
  const typed = earlier ? draft.slice(earlier.length + 2) : draft;
  return typed.trim() ? `${prompt}\n\n${typed}` : prompt;
}
