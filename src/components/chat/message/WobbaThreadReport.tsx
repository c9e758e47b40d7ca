/** The result of a child thread: its title line, the beginning of its text, and the files that it names. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useOpenWobbaThread } from '@/components/navigation/conversationRelations';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { dispatchLineTitle } from '@/components/tools/views/planReading';
import { Text } from '@/components/ui/Text';
import { THREAD_LINE_LABEL_INSET, ThreadLineRow } from '@/components/ui/ThreadLineRow';
import { dispatchResultSessionId } from '@/sync/personas/texts/dispatchLine';
import { reportPreview } from '@/sync/personas/texts/replyText';
import { type ThreadReport, wobbaReportTitle } from '@/sync/personas/texts/threadReports';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { formatThreadLocationLabel } from '@/sync/personas/workspaces/locationLabels';
import { EMPTY_MESSAGES } from '@/sync/store/emptyRecords';
import { useSessionHomeDir } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { ui } from '@/theme/sizeTokens';
import { rememberEach } from '@/utils/remember';
import { HumanErrorNotice } from '../errors/HumanErrorNotice';
import { classifyTerminalFailure } from '../errors/humanError';
import { WobbaFileChips } from './WobbaFileChips';

type WobbaThreadReportProps = {
  /** The persona whose main thread contains the report. */
  wobbaId: string | null;
  report: ThreadReport;
  sessionId: string;
  headerLabel: string | null;
};

/** The titles with which a conversation has started its threads, by thread: an archived one has no record here. */
const startedTitles = rememberEach(
  (messages: readonly DisplayMessage[]) =>
    new Map(
      messages.flatMap((message) =>
        message.kind === 'tool-call' && message.tool.name === 'dispatch_task'
          ? [[dispatchResultSessionId(message.tool.result), dispatchLineTitle(message.tool.input, null)]]
          : [],
      ),
    ),
);

export function WobbaThreadReport({ wobbaId, report, sessionId, headerLabel }: WobbaThreadReportProps) {
  const { childSessionId, status, result } = report;
  const thread = useWobbaStore(({ threadsByWobba }) =>
    threadsByWobba.get(wobbaId ?? '')?.find(({ threadId }) => threadId === childSessionId),
  );
  const sessionTitle = useStorage(({ sessions, sessionMessages }) => {
    const child = sessions.get(childSessionId ?? '');
    if (child) return child.projection?.title || child.metadata?.name;
    const messages = sessionMessages.get(sessionId)?.messages ?? EMPTY_MESSAGES;
    return childSessionId && startedTitles(messages).get(childSessionId);
  });
  const homeDir = useSessionHomeDir(sessionId);
  const openWobbaThread = useOpenWobbaThread();
  const open = () => {
    if (!childSessionId) return;
    if (wobbaId) openWobbaThread(wobbaId, childSessionId);
    else openConversation(childSessionId);
  };

  const id = childSessionId ?? 'unknown';
  const title = wobbaReportTitle(thread?.title || sessionTitle, headerLabel, result);
  return (
    <View testID={`thread-report-${id}`}>
      <ThreadLineRow
        threadId={id}
        title={title}
        status={status}
        locationLabel={formatThreadLocationLabel({ ...thread, homeDir })}
        onPress={open}
        disabled={!childSessionId}
        testID={`thread-report-line-${id}`}
      />
      <View style={styles.underLabel}>
        {status === 'failed' ? (
          <View testID={`thread-report-failure-${id}`}>
            <HumanErrorNotice raw={result} kind={classifyTerminalFailure(result)} title={title} />
          </View>
        ) : (
          !!result && (
            <>
              <Text selectable numberOfLines={3} style={styles.preview}>
                {reportPreview(result)}
              </Text>
              <WobbaFileChips sessionId={sessionId} text={result} />
            </>
          )
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  underLabel: { paddingLeft: THREAD_LINE_LABEL_INSET, paddingRight: ui.space[4] },
  preview: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
