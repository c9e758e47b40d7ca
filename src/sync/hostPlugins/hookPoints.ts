/** The moments in an agent's work at which host plugins may step in, and which of them do. */
import { z } from 'zod';
import { listOf, optionalText } from '@/utils/lenient';
import { askMachine, foldFailure, requireField } from '../ops/envelope';

const text = z.string().catch('');
const flag = z.boolean().catch(false);

const HookDeclarationSchema = z.object({
  pluginId: z.string(),
  pluginName: text,
  pluginEnabled: flag,
  /** "command", "agent", "prompt" or another kind. */
  handlerType: text,
  /** What the hook is limited to, such as the name of a tool. */
  matcher: optionalText,
  handlerDetail: optionalText,
});

const HookPointSchema = z.object({
  event: z.string(),
  /** A hook can stop the step. */
  blockable: flag,
  /** The moment has occurred before. */
  emitted: flag,
  hooks: listOf(HookDeclarationSchema),
});

const HookPointsSchema = z.object({ events: listOf(HookPointSchema), error: optionalText });

export type HookDeclaration = z.infer<typeof HookDeclarationSchema>;
export type HookPoint = z.infer<typeof HookPointSchema>;
export type HookPoints = z.infer<typeof HookPointsSchema>;

/** Never fails: an answer may contain an error together with what the machine could read. */
export function machineListHookPoints(machineId: string, workdir?: string): Promise<HookPoints> {
  return foldFailure(
    async () => {
      const answer = await askMachine(machineId, 'list-hook-points', { workdir });
      return HookPointsSchema.parse(requireField(answer, 'events', 'list-hook-points failed'));
    },
    (error): HookPoints => ({ events: [], error }),
  );
}
