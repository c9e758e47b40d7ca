/** The telemetry events of clients, in the format that they promise. */
import { z } from 'zod';

const ClientEventSchema = z.strictObject({
  name: z.string().regex(/^[a-z0-9_.:-]{1,64}$/),
  ok: z.boolean().optional(),
  ms: z.int().min(0).max(3_600_000).optional(),
  count: z.int().min(0).max(1_000_000).optional(),
  error: z.string().max(500).optional(),
  screen: z.string().max(128).optional(),
  props: z
    .record(z.string().regex(/^[a-zA-Z0-9_]{1,32}$/), z.union([z.string().max(200), z.number(), z.boolean()]))
    .refine((props) => Object.keys(props).length <= 12, 'more than 12 entries')
    .optional(),
  at: z.int().min(0).optional(),
});

export const ClientEventBatchSchema = z.object({
  session: z.string().length(8),
  user: z.string().max(64).optional(),
  app: z.object({ version: z.string(), build: z.string(), platform: z.string(), os: z.string() }),
  events: z.array(ClientEventSchema).min(1).max(40),
});

export type ClientEvent = z.infer<typeof ClientEventSchema>;
