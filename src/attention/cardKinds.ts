/**
 * What differs between the kinds of decision cards. A new kind gets its row here and its body in
 * `components/decisions/DecisionBody`. A function that is about one kind alone, such as `questionFromCard`, names it.
 */

export type CardKind = {
  /** Whether the card waits for the user: only then is it counted, listed and offered for later. */
  waits: boolean;
  /** The choice that declines it, which also takes the words of a typed reply along. Null if it has none. */
  refusal: string | null;
  /** What the user enters: one of its answers, or a value for the machine's vault alone. */
  takes: 'answer' | 'secure-input';
  /** Whether the line about its source gives the reason: a permission always has one. */
  reason: 'always' | 'if-given' | 'never';
};

const ORDINARY: CardKind = { waits: true, refusal: null, takes: 'answer', reason: 'if-given' };

export const CARD_KINDS = {
  permission: { ...ORDINARY, refusal: 'deny', reason: 'always' },
  question: { ...ORDINARY, refusal: 'dismiss' },
  confirm: { ...ORDINARY, refusal: 'reject' },
  handoff: { ...ORDINARY, refusal: 'decline', reason: 'never' },
  // Words decline it too, by an operation of its own.
  secret: { ...ORDINARY, takes: 'secure-input' },
  suggestion: { ...ORDINARY, waits: false },
  unknown: ORDINARY,
} as const satisfies Record<string, CardKind>;

export type DecisionCardKind = keyof typeof CARD_KINDS;

export const isCardKind = (name: string): name is DecisionCardKind => Object.hasOwn(CARD_KINDS, name);
