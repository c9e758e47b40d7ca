/** The colours that agent-made interface gives a state. */
const TONE_COLORS: ReadonlyMap<string, string> = new Map([
  ['info', '#4F7DF3'],
  ['success', '#27AE60'],
  ['warning', '#F2994A'],
  ['danger', '#EB5757'],
  ['neutral', '#828282'],
]);

export function toneColor(tone: unknown, fallback: string): string {
  return (typeof tone === 'string' && TONE_COLORS.get(tone)) || fallback;
}
