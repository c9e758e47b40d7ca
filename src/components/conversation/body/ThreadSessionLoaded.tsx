/** All of a known conversation below its header. It serves one session all its life. */
import { WobbaGlassTopInsetContext } from '@/components/wobba/glassTopInset';
import type { Session } from '@/sync/store/types';
import { AgentContentView } from '../AgentContentView';
import { ConversationComposer } from '../composer/ConversationComposer';
import { TranscriptArea } from './TranscriptArea';
import { useSessionBodyLifecycle } from './useSessionBodyLifecycle';

export function ThreadSessionLoaded({
  session,
  wobbaName,
  readOnlyReason,
}: {
  session: Session;
  wobbaName: string | undefined;
  readOnlyReason: string | undefined;
}) {
  useSessionBodyLifecycle(session);
  return (
    // The header stands above the body and covers nothing of it.
    <WobbaGlassTopInsetContext value={0}>
      <AgentContentView
        content={<TranscriptArea session={session} offline={!!readOnlyReason} wobbaName={wobbaName} />}
        input={
          <ConversationComposer session={session} wobbaName={wobbaName} readOnlyReason={readOnlyReason} />
        }
      />
    </WobbaGlassTopInsetContext>
  );
}
