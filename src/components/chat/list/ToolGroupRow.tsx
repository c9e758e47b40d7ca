/** A run of the agent's working steps: its trail, and when it is expanded, the steps in full. */

import { type Ref, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useStorage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { mergeToolGroupDetails } from '@/sync/transcript/items/toolDetails';
import { type ToolGroupItem, toolGroupExpandCatchUp } from '@/sync/transcript/items/toolGroup';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { loadToolGroupDetails } from '@/sync/transcriptLoader/toolGroupDetails';
import { ui } from '@/theme/sizeTokens';
import { chatColumn } from '../chatColumn';
import { MessageView } from '../message/MessageView';
import { ToolStepTrail } from '../steps/ToolStepTrail';
import { formatToolGroupSummary } from '../steps/toolSteps';
import { ListNote } from './ListNotes';
import { RowBoundary } from './RowBoundary';

type GroupProps = { group: ToolGroupItem; sessionId: string; metadata: Metadata | null };

type HeaderProps = { group: ToolGroupItem; expanded: boolean; onToggle: () => void; ref?: Ref<View> };

export function ToolGroupHeader({ group, expanded, onToggle, ref }: HeaderProps) {
  return (
    <View ref={ref} collapsable={false} style={styles.header}>
      <ToolStepTrail
        steps={group.steps}
        fallbackTitle={formatToolGroupSummary(group.summary)}
        expanded={expanded}
        onPress={onToggle}
      />
    </View>
  );
}

export function ToolGroupDetails({ group, sessionId, metadata }: GroupProps) {
  const { details, isLoading } = useLoadedDetails(sessionId, group);
  const isCatchingUp = useCatchUp(sessionId, group);
  const rows = group.canLazyLoad ? mergeToolGroupDetails(group.messages, details) : group.messages;
  return (
    <>
      {(isCatchingUp || (isLoading && rows.length === 0)) && <ListNote loading />}
      {rows.map((message) => (
        <RowBoundary key={message.id} content={message}>
          <MessageView message={message} metadata={metadata} sessionId={sessionId} />
        </RowBoundary>
      ))}
    </>
  );
}

/** The store keeps only the outline of finished calls. */
function useLoadedDetails(sessionId: string, { canLazyLoad, persistedMessageUnits }: ToolGroupItem) {
  const unitsKey = canLazyLoad
    ? persistedMessageUnits.map(({ dependencyIds }) => dependencyIds.join('\u0001')).join('\u0002')
    : null;
  // After a failure the outlines stay, and the next expanding tries again.
  const { data, loading } = useKeyedLoad(unitsKey === null ? null : [sessionId, unitsKey], () =>
    loadToolGroupDetails(sessionId, persistedMessageUnits),
  );
  // A group that grows keeps the details of its earlier calls while the new ones load.
  const [details, setDetails] = useState<readonly DisplayMessage[]>([]);
  if (data && data !== details) setDetails(data);
  return { details, isLoading: loading };
}

/** A group that has missed its end has the transcript loaded again, once. */
function useCatchUp(sessionId: string, group: ToolGroupItem): boolean {
  const thinking = useStorage((state) => state.sessions.get(sessionId)?.thinking === true);
  const isBehind = toolGroupExpandCatchUp(group, thinking);
  const hasAsked = useRef(false);
  useEffect(() => {
    if (!isBehind || hasAsked.current) return;
    hasAsked.current = true;
    sync.reloadSessionMessages(sessionId);
  }, [isBehind, sessionId]);
  return isBehind;
}

const styles = StyleSheet.create({
  header: { ...chatColumn, paddingHorizontal: ui.space[4], marginBottom: ui.space[2] },
});
