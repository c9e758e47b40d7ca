/** The whole input of a call that waits for permission. A change to a file and a plan show as in the call's card. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import type { DetailRow } from '@/attention/cardTitles';
import { ErrorBoundary } from '@/components/ui/ErrorBoundary';
import { useViewSource } from '@/components/ui/onDemand';
import { DetailRows } from '@/components/ui/request/DetailRows';
import { dockStyles } from '@/components/ui/request/dockStyles';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { getToolViewComponent } from '../toolViewRegistry';

export function RequestDetails({ tool, rows }: { tool: ToolCall; rows: readonly DetailRow[] }) {
  const rowsInView = rows.filter(({ isInView }) => isInView);
  const ToolView = useViewSource(rowsInView.length > 0 ? getToolViewComponent(tool.name) : undefined);
  const plain = <DetailRows rows={rowsInView} />;
  return (
    <>
      <DetailRows rows={rows.filter(({ isInView }) => !isInView)} testID="permission-details" />
      {ToolView ? (
        <ErrorBoundary content={tool.input} fallback={plain}>
          <View style={[dockStyles.summary, styles.view]}>
            <ToolView tool={tool} messages={[]} />
          </View>
        </ErrorBoundary>
      ) : (
        plain
      )}
    </>
  );
}

// The section of the tool's view ends with a margin.
const styles = StyleSheet.create({ view: { paddingBottom: 0 } });
