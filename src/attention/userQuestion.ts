/** The multiple-choice questions that an agent asks. */
import { z } from 'zod';
import { listOf, optionalText } from '@/utils/lenient';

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

export type UserQuestionItem = z.infer<typeof UserQuestionItemSchema>;

/** Items without an id, a text or a labelled option are dropped. */
export function parseUserQuestionItems(value: unknown): UserQuestionItem[] {
  return listOf(UserQuestionItemSchema).parse(value);
}
