/** What an agent did on the screen of a computer or a phone. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { screenSizeText } from '@/components/media/toolResultImages';
import { useToolResultImageUri } from '@/components/media/useResolvedImages';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { inputOf } from '../toolRule';
import type { ToolViewProps } from '../toolViewTypes';
import { parseScreenResult } from './browserResults';
import { ToolPicture } from './ToolPicture';

export function ComputerUseView({ tool, sessionId }: ToolViewProps) {
  const outcome = parseScreenResult(tool.state === 'completed' ? tool.result : undefined);
  const image = typeof outcome === 'string' ? null : outcome;
  const { uri } = useToolResultImageUri(image, sessionId);
  if (tool.state === 'running') {
    const { action } = inputOf(tool);
    const isLooking = action === 'screenshot' || action === 'snapshot';
    return <Text style={styles.note}>{t(isLooking ? 'tools.takingScreenshot' : 'tools.executing')}</Text>;
  }
  if (typeof outcome === 'string') {
    return outcome ? (
      <Text numberOfLines={2} style={styles.note}>
        {outcome}
      </Text>
    ) : null;
  }
  if (!uri) return null;
  const size = screenSizeText(outcome);
  return (
    <View style={styles.column}>
      <ToolPicture uri={uri} opens={false} />
      {!!size && <Text style={styles.size}>{size}</Text>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  // A padding would show half of the line that is cut.
  note: { ...ui.type.label, marginBottom: ui.space[3], color: theme.colors.textSecondary },
  column: { gap: ui.space[1], paddingBottom: ui.space[3] },
  size: { ...ui.type.caption, textAlign: 'right', color: theme.colors.textSecondary },
}));
