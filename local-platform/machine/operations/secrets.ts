/*
 * Carries the dialog in which a user enters a secret that was asked for, from listing the prompts
 * to submitting or cancelling one. The steps belong to the machine's secrets part; submitting and
 * cancelling both may return a card, which is then handed to turns so that the agent can continue.
 * The secret arrives sealed and is passed on as it came.
 */
import { z } from 'zod';
import type { Card } from '../cards';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * The handlers work with promptId. The machine and session ids are required too, though they may
 * be null, and preflight echoes them back.
 */
const PlaceSchema = z.object({
  promptId: z.string(),
  machineId: z.string().nullable(),
  sessionId: z.string().nullable(),
});

export const secretOperations = ({ secrets, turns }: MachineParts): Operations => {
  /** The turn that requested the secret may be over. The agent then goes on in a new one. */
  const goOn = (card: Card | null) => {
    // Without a card there is nothing to take up, and the reply is still a success.
    if (card) turns.takeUp(card);
    return { success: true };
  };
  return {
    'secret-prompt-list': operation(NO_PARAMS, () => ({ success: true, data: { prompts: secrets.list() } })),

    'secret-prompt-preflight': operation(PlaceSchema, (place) => ({
      success: true,
      data: { ...place, ...secrets.preflight(place.promptId) },
    })),

    'secret-prompt-begin': operation(PlaceSchema, async ({ promptId }) => ({
      success: true,
      data: await secrets.begin(promptId),
    })),

    'secret-prompt-submit': operation(
      PlaceSchema.extend({ challengeId: z.string(), sealed: z.string() }),
      async ({ promptId, challengeId, sealed }) => goOn(await secrets.submit(promptId, challengeId, sealed)),
    ),

    'secret-prompt-cancel': operation(PlaceSchema.extend({ reply: z.string().optional() }), (params) =>
      goOn(secrets.cancel(params.promptId, params.reply ?? null)),
    ),
  };
};
