/** The multiple-choice questions that an agent asks, and the user's answers while they are being given. */
import { z } from 'zod';
import { t } from '@/text';
import { listOf, numberOrNull, optionalText, textOrNull } from '@/utils/lenient';
import { hasPassedFor } from '@/utils/otherClocks';

const UserQuestionItemSchema = z
  .object({
    id: z.string(),
    header: optionalText,
    question: z.string(),
    multiSelect: z.boolean().catch(false),
    recommended: optionalText,
    options: listOf(z.object({ label: z.string().min(1), description: z.string().catch('') })),
  })
  .refine(({ options }) => options.length > 0)
  .transform(({ header, recommended, ...item }) => ({
    ...item,
    header: header ?? item.id,
    recommended: (item.options.find(({ label }) => label === recommended) ?? item.options[0])?.label ?? '',
  }));

const UserQuestionSchema = z.object({
  id: z.string(),
  machineId: textOrNull.transform((id) => id || null),
  sessionId: textOrNull,
  /** The tool call that asks. */
  callId: textOrNull,
  questions: listOf(UserQuestionItemSchema),
  createdAt: numberOrNull,
  deadlineAt: z.number().catch(Number.MAX_SAFE_INTEGER),
  /** The machine gives the user more time. */
  held: z.boolean().catch(false),
});

export type UserQuestionItem = z.infer<typeof UserQuestionItemSchema>;
export type UserQuestion = Omit<z.infer<typeof UserQuestionSchema>, 'createdAt'> & { createdAt: number };

export type UserQuestionDraft = {
  /** Labels, in the order they were picked. */
  selected: readonly string[];
  other: string;
  note: string;
};

/** By the id of the question's item. */
export type UserQuestionDrafts = ReadonlyMap<string, UserQuestionDraft>;

type Questions = readonly UserQuestion[];

/** Null when none of its items can be read. */
export function parseUserQuestion(value: unknown, now = Date.now()): UserQuestion | null {
  const { data } = UserQuestionSchema.safeParse(value);
  return data && data.questions.length > 0 ? { ...data, createdAt: data.createdAt ?? now } : null;
}

export function emptyDraft(): UserQuestionDraft {
  return { selected: [], other: '', note: '' };
}

/** The line under a question: nothing is ever decided for the user, whether in time or too late. */
export function questionCountdownText({ machineId, deadlineAt }: UserQuestion, now: number): string {
  const isOver = hasPassedFor(machineId, deadlineAt, now);
  return t(isOver ? 'i18nSession.decisionExpired' : 'i18nSession.decisionWaiting');
}

/** A note alone is no answer. */
export function isDraftAnswered(draft: UserQuestionDraft | null | undefined): boolean {
  return !!draft && (draft.selected.length > 0 || draft.other.trim() !== '');
}

export function toggleOption(
  { multiSelect }: UserQuestionItem,
  draft: UserQuestionDraft,
  label: string,
): UserQuestionDraft {
  const others = draft.selected.filter((other) => other !== label);
  if (others.length < draft.selected.length) return { ...draft, selected: multiSelect ? others : [] };
  return multiSelect
    ? { ...draft, selected: [...others, label] }
    : { ...draft, selected: [label], other: '' };
}

/** The answer to one item as machines take it: a free answer stands in the place of a single choice. */
export function settleDraft({ multiSelect }: UserQuestionItem, draft: UserQuestionDraft = emptyDraft()) {
  const other = draft.other.trim();
  return { selected: other && !multiSelect ? [] : draft.selected, other, note: draft.note.trim() };
}

/** By item id, as the operation that answers a question sends them. */
export function buildAnswers({ questions }: UserQuestion, drafts: UserQuestionDrafts) {
  return Object.fromEntries(
    questions.map((item) => {
      const { selected, other, note } = settleDraft(item, drafts.get(item.id));
      return [item.id, { selected, other: other || null, note: note || null }];
    }),
  );
}

export function pruneExpiredQuestions(questions: Questions, now: number): Questions {
  const open = questions.filter(({ machineId, deadlineAt }) => !hasPassedFor(machineId, deadlineAt, now));
  return open.length === questions.length ? questions : open;
}

export function reduceUserQuestionEvent(
  questions: Questions,
  action: string,
  question: UserQuestion | null,
): Questions {
  const known = questions.find(({ id }) => id === question?.id);
  if (!question) return questions;
  if (action === 'created') return known ? questions : [...questions, question];
  if (!known) return questions;
  if (action !== 'held') return questions.filter((other) => other !== known);
  const extended = { ...known, deadlineAt: question.deadlineAt, held: true };
  return questions.map((other) => (other === known ? extended : other));
}

/** Questions that no view shows, and that therefore need a notice. */
export function selectUnclaimedQuestions(
  questions: Questions,
  claims: ReadonlyMap<string, number>,
): UserQuestion[] {
  return questions.filter(({ sessionId }) => !sessionId || !claims.has(sessionId));
}
