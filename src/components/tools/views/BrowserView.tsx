/** A command that an agent gave its browser, and what came of it. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useResolvedImagePath } from '@/components/media/useResolvedImages';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CodeView, ToolSectionView } from '../ToolPieces';
import { inputOf, textIn } from '../toolRule';
import type { ToolViewProps } from '../toolViewTypes';
import { useUnfolded } from '../useUnfolded';
import {
  browserDataText,
  browserResultData,
  browserScreenshotPath,
  readArgs,
  summarizeData,
} from './browserResults';
import { IconLine } from './IconLine';
import { ToolPicture } from './ToolPicture';

const DATA_PREVIEW_LINES = 14;

export function BrowserView({ tool, sessionId }: ToolViewProps) {
  const { command } = inputOf(tool);
  const args = readArgs(tool.input);
  if (tool.state === 'error') return null;
  if (tool.state === 'completed') {
    return <Outcome args={args} command={command} result={tool.result} sessionId={sessionId} />;
  }
  const name = textIn(command);
  return (
    <View style={styles.column}>
      <Text style={styles.working}>{name ? `${name}…` : t('status.working')}</Text>
      {args.length > 0 && (
        <Text numberOfLines={2} style={styles.note}>
          {args.map(([key, value]) => `${key}: ${value}`).join('  ·  ')}
        </Text>
      )}
    </View>
  );
}

type OutcomeProps = { args: [string, string][]; command: unknown; result: unknown; sessionId?: string };

function Outcome({ args, command, result, sessionId }: OutcomeProps) {
  const data = browserResultData(result);
  const summary = summarizeData(command, data);
  const { uri } = useResolvedImagePath(browserScreenshotPath(data), sessionId);
  return (
    <View style={styles.column}>
      {args.map(([key, value]) => (
        <View key={key} style={styles.argument}>
          <Text style={styles.note}>{key}</Text>
          <Text numberOfLines={1} style={styles.value}>
            {value}
          </Text>
        </View>
      ))}
      {!!summary && <IconLine icon="return-down-forward-outline" text={summary} />}
      {uri ? <ToolPicture uri={uri} /> : <DataText text={browserDataText(data)} />}
    </View>
  );
}

function DataText({ text }: { text: string }) {
  const [times, setTimes] = useUnfolded('preview');
  if (!text) return null;
  const lines = text.split('\n');
  const isWhole = times > 0 || lines.length <= DATA_PREVIEW_LINES;
  return (
    <ToolSectionView>
      <CodeView code={isWhole ? text : lines.slice(0, DATA_PREVIEW_LINES).join('\n')} />
      {!isWhole && (
        <TextButton
          label={t('tools.expandLinePreview', { count: lines.length })}
          expanded={false}
          onPress={() => setTimes(1)}
          style={styles.more}
        />
      )}
    </ToolSectionView>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: { gap: ui.space[2], paddingBottom: ui.space[3] },
  working: { ...ui.type.label, color: theme.colors.text },
  note: { ...ui.type.label, color: theme.colors.textSecondary },
  argument: { flexDirection: 'row', gap: ui.space[2] },
  value: { ...ui.type.label, flex: 1, minWidth: 0, color: theme.colors.text },
  more: { marginTop: ui.space[2] },
}));
