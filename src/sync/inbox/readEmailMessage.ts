import { z } from 'zod';
import { machineCallPluginRpc } from '../ops/plugins';

const FullMessageSchema = z.object({ text: z.string(), truncated: z.boolean().catch(false) });

export type FullEmailMessage = z.infer<typeof FullMessageSchema>;

/** The whole text of a mail, from the mail box on the machine. */
export async function machineReadEmailMessage(
  machineId: string,
  mail: { source: string; id: string; folder: string },
): Promise<FullEmailMessage> {
  const { data } = FullMessageSchema.safeParse(
    await machineCallPluginRpc(machineId, 'email', 'read-message', mail),
  );
  if (!data) throw new Error('read-message failed');
  return data;
}
