/** The image that a tool has made or is still making in the background. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useResolvedImagePath } from '@/components/media/useResolvedImages';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { TextPieces } from '@/components/ui/TextPieces';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';
import { CodeView } from '../ToolPieces';
import { toolCardPresentation } from '../toolCardPresentation';
import { toolFullViewStyles } from '../toolFullViewStyles';
import { inputOf, textIn } from '../toolRule';
import { hasToolValue, toolValueText } from '../toolText';
import type { ToolViewProps } from '../toolViewTypes';
import { extractImageFromAny, extractRunId } from './extractImage';
import { ToolPicture, ToolPictureFooter } from './ToolPicture';
import { useRunLogImage } from './useRunLogImage';

const FILE_NAME = 'generated-image.png';
const RUN_LOG_TAIL_CHARS = 2000;

export function ImageGenerationView({ tool, metadata = null, sessionId }: ToolViewProps) {
  const { result } = tool;
  const ownImage = extractImageFromAny(result);
  const runId = extractRunId(result);
  const run = useRunLogImage(metadata?.machineId, ownImage ? null : runId);
  const image = ownImage ?? run.image;
  const path = image?.kind === 'path' ? image.path : undefined;
  const file = useResolvedImagePath(path, sessionId);
  const uri = image?.kind === 'uri' ? image.uri : file.uri;
  const error = run.error ?? file.error;

  if (uri) {
    const prompt = textIn(inputOf(tool).prompt);
    return (
      <View>
        <ToolPicture
          uri={uri}
          fileName={FILE_NAME}
          expiredText={t('tools.imageUnavailable')}
          style={styles.picture}
        />
        <ToolPictureFooter uri={uri} fileName={FILE_NAME}>
          {image?.label ? (
            <Text selectable numberOfLines={1} style={styles.path}>
              {image.label}
            </Text>
          ) : (
            !!prompt && (
              <Text numberOfLines={1} style={styles.prompt}>
                {prompt}
              </Text>
            )
          )}
        </ToolPictureFooter>
      </View>
    );
  }
  return (
    <View style={styles.column}>
      {tool.state !== 'error' && <Status isLoading={file.loading} isRunning={runId !== null} />}
      {!!path && (
        <Text selectable style={styles.path}>
          {path}
        </Text>
      )}
      {!!error && <FailureText color="textDestructive">{error}</FailureText>}
      {toolCardPresentation({ tool, metadata })?.hasError ? (
        <View style={toolFullViewStyles.errorContainer}>
          <TextPieces text={toolValueText(result)} style={toolFullViewStyles.errorText} />
        </View>
      ) : (
        runId === null && hasToolValue(result) && <CodeView code={toolValueText(result)} />
      )}
      {!!run.log && <CodeView code={run.log.slice(-RUN_LOG_TAIL_CHARS)} />}
    </View>
  );
}

function Status({ isLoading, isRunning }: { isLoading: boolean; isRunning: boolean }) {
  const { colors } = useUnistyles().theme;
  const words = isLoading ? 'tools.imageLoading' : isRunning ? 'tools.imageStarted' : 'tools.imageWaiting';
  return (
    <View style={styles.status}>
      {isLoading || isRunning ? (
        <ActivityIndicator size="small" />
      ) : (
        <Icon name="image-outline" size={18} color={colors.textSecondary} />
      )}
      <Text style={styles.statusText}>{t(words)}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  picture: { height: 320 },
  column: { gap: ui.space[2], paddingBottom: ui.space[3] },
  status: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  statusText: { ...ui.type.label, flexShrink: 1, color: theme.colors.textSecondary },
  path: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  prompt: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
