/** The rows of the composer's suggestions. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { LineEnd } from './chat/LineEnd';
import { Icon } from './ui/icons/Icon';
import { Text } from './ui/Text';

export function CommandSuggestion({ command, description }: { command: string; description?: string }) {
  return (
    <View style={styles.row}>
      <Text numberOfLines={1} style={styles.command}>{`/${command}`}</Text>
      {!!description && (
        <Text numberOfLines={1} style={styles.description}>
          {description}
        </Text>
      )}
    </View>
  );
}

export function FileMentionSuggestion({
  fileName,
  filePath,
  fileType = 'file',
}: {
  fileName: string;
  /** Of the folder that it lies in. */
  filePath: string;
  fileType?: 'file' | 'folder';
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const isFolder = fileType === 'folder';
  return (
    <View style={styles.row}>
      <View style={styles.badge}>
        <Icon name={isFolder ? 'folder' : 'document-text'} size={18} color={textSecondary} />
      </View>
      {/* Of a long path the end says most. */}
      <LineEnd style={styles.path}>{filePath + fileName}</LineEnd>
      <Text style={styles.kind}>
        {isFolder ? t('agentInput.suggestion.folderLabel') : t('agentInput.suggestion.fileLabel')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: ui.space[3], height: ui.control.large },
  command: {
    ...ui.type.bodySmall,
    ...semiBoldText(),
    flexShrink: 0,
    maxWidth: '60%',
    color: theme.colors.text,
  },
  description: { ...ui.type.label, flex: 1, color: theme.colors.textSecondary },
  badge: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHigh,
  },
  path: { ...ui.type.bodySmall, flex: 1, color: theme.colors.textSecondary },
  kind: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
