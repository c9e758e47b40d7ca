import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { parseToolResultImage, screenSizeText } from '@/components/media/toolResultImages';
import { useToolResultImageUri } from '@/components/media/useResolvedImages';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { ToolViewProps } from '../toolViewTypes';
import { ToolPicture, ToolPictureFooter } from './ToolPicture';

const FILE_NAME = 'screenshot.png';
const SCREENSHOT_TYPES = ['screenshot', 'browser_screenshot'];

export function ScreenshotView({ tool: { state, result }, sessionId }: ToolViewProps) {
  const image = parseToolResultImage(result, SCREENSHOT_TYPES);
  const { uri } = useToolResultImageUri(image, sessionId);
  if (state === 'running') return <Text style={styles.note}>{t('tools.takingScreenshot')}</Text>;
  if (state !== 'completed' || !image || !uri) return null;
  return (
    <View>
      <ToolPicture uri={uri} fileName={FILE_NAME} />
      <ToolPictureFooter uri={uri} fileName={FILE_NAME}>
        <Text style={styles.size}>{screenSizeText(image)}</Text>
      </ToolPictureFooter>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  note: { ...ui.type.label, paddingBottom: ui.space[3], color: theme.colors.textSecondary },
  size: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
