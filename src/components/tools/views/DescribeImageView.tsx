/** An agent's question about an image, and the answer. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { LineEnd } from '@/components/ui/LineEnd';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { ToolSectionView } from '../ToolPieces';
import { inputOf, textIn } from '../toolRule';
import type { ToolViewProps } from '../toolViewTypes';
import { useUnfolded } from '../useUnfolded';

const DESCRIBE_PREVIEW_CHARS = 1200;

export function DescribeImageView({ tool }: ToolViewProps) {
  const { question, file_path } = inputOf(tool);
  const questionText = textIn(question);
  const path = textIn(file_path);
  const answer = tool.state !== 'running' && typeof tool.result === 'string' ? tool.result : '';
  const showsPath = path && (answer || tool.state === 'running');
  return (
    <View style={styles.column}>
      {!!questionText && <Text style={styles.question}>{questionText}</Text>}
      {!!answer && <Answer text={answer} />}
      {showsPath && <LineEnd style={styles.path}>{path}</LineEnd>}
    </View>
  );
}

function Answer({ text }: { text: string }) {
  const [times, setTimes] = useUnfolded('preview');
  const isWhole = times > 0 || text.length <= DESCRIBE_PREVIEW_CHARS;
  return (
    <ToolSectionView>
      <Text selectable style={styles.answer}>
        {isWhole ? text : text.slice(0, DESCRIBE_PREVIEW_CHARS)}
      </Text>
      {!isWhole && (
        <TextButton
          label={t('tools.describeImageShowAll', { count: text.length })}
          expanded={false}
          isLink
          onPress={() => setTimes(1)}
          style={styles.more}
        />
      )}
    </ToolSectionView>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: { gap: ui.space[2], paddingBottom: ui.space[3] },
  question: { ...ui.type.label, color: theme.colors.textSecondary },
  answer: { ...ui.type.bodySmall, color: theme.colors.text },
  path: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  more: { marginTop: ui.space[2] },
}));
