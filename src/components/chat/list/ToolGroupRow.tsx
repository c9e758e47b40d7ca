/** A run of the agent's working steps: its trail, and when it is expanded, the steps in full. */
import { type Ref, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { chatColumn } from '@/components/ui/bubble/chatColumn';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useStorage } from '@/sync/store/storage';
import { sync } from '@/sync/sync';
import { mergeToolGroupDetails } from '@/sync/transcript/items/toolDetails';
import { isRunningTool, type ToolGroupItem, toolGroupExpandCatchUp } from '@/sync/transcript/items/toolGroup';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { MessageView } from '../message/MessageView';
import { ToolStepTrail } from '../steps/ToolStepTrail';
import { formatToolGroupSummary } from '../steps/toolSteps';
import { ListNote } from './ListNotes';
import { RowBoundary } from './RowBoundary';
import { useToolDetails } from './useToolDetails';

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
  const { details, isLoading } = useToolDetails(sessionId, group.persistedMessageUnits);
  const isCatchingUp = useCatchUp(sessionId, group);
  const asTheyRan = useRunningCalls(group.messages);
  const rows = mergeToolGroupDetails(mergeToolGroupDetails(group.messages, asTheyRan), details);
  return (
    <>
      {(isCatchingUp || (isLoading && rows.length === 0)) && <ListNote loading />}
      {rows.map((message) => (
        // The list keeps the reader's place by the steps too: once a call is allowed, groups merge into another row.
        <View key={message.id} {...{ dataSet: { anchorKey: message.id } }}>
          <RowBoundary content={message}>
            <MessageView message={message} metadata={metadata} sessionId={sessionId} />
          </RowBoundary>
        </View>
      ))}
    </>
  );
}

/** The calls as they were while they ran, which their cards go on showing until the details have loaded. */
function useRunningCalls(messages: readonly DisplayMessage[]): readonly DisplayMessage[] {
  const [seen, setSeen] = useState<ReadonlyMap<string, DisplayMessage>>(new Map());
  const fresh = messages.filter((message) => isRunningTool(message) && seen.get(message.id) !== message);
  if (fresh.length > 0) {
    const entries = fresh.map((message) => [message.id, message] as const);
    setSeen(new Map([...seen, ...entries]));
  }
  return [...seen.values()];
}

/** Reloads the transcript, once, for a group whose end the app has missed. */
function useCatchUp(sessionId: string, group: ToolGroupItem): boolean {
  const thinking = useStorage((state) => state.sessions.get(sessionId)?.thinking === true);
  const isBehind = toolGroupExpandCatchUp(group, thinking);
  const hasReloaded = useRef(false);
  useEffect(() => {
    if (!isBehind || hasReloaded.current) return;
    hasReloaded.current = true;
    sync.reloadSessionMessages(sessionId);
  }, [isBehind, sessionId]);
  return isBehind;
}

const styles = StyleSheet.create({
  header: { ...chatColumn, paddingHorizontal: ui.space[4], marginBottom: ui.space[2] },
});
