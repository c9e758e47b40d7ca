/**
 * The suggestions for the word that is being typed: the commands of the conversation's agent, and the files on which it
 * works.
 */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { LineEnd } from '@/components/ui/LineEnd';
import { Text } from '@/components/ui/Text';
import { searchCommands } from '@/sync/suggestionCommands';
import { searchFiles } from '@/sync/suggestionFile';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { errorText } from '@/utils/errorText';
import { revealHidden } from '@/utils/revealHidden';
import { frontendLog } from '@/utils/tauri';
import { getActiveWordQuery } from './activeWord';
import type { Suggestion } from './suggestionList';

const MAX_SUGGESTIONS = 5;

export async function getSuggestions(
  sessionId: string,
  activeWord: string | undefined,
): Promise<Suggestion[]> {
  const query = getActiveWordQuery(activeWord);
  try {
    switch (activeWord?.charAt(0)) {
      case '/':
        return await commandSuggestions(sessionId, query);
      case '@':
        return await fileSuggestions(sessionId, query);
      default:
        return [];
    }
  } catch (error) {
    // Users can go on writing without suggestions.
    frontendLog(`No suggestions: ${errorText(error)}`, 'warn');
    return [];
  }
}

async function commandSuggestions(sessionId: string, query: string): Promise<Suggestion[]> {
  const commands = await searchCommands(sessionId, query, { limit: MAX_SUGGESTIONS });
  return commands.map((item) => ({
    key: `cmd-${item.command}`,
    text: `/${item.command}`,
    component: () => <CommandSuggestion {...item} />,
  }));
}

async function fileSuggestions(sessionId: string, query: string): Promise<Suggestion[]> {
  const files = await searchFiles(sessionId, query, { limit: MAX_SUGGESTIONS });
  return files.map(({ fullPath, ...item }) => ({
    key: `file-${fullPath}`,
    text: `@${fullPath}`,
    component: () => <FileMentionSuggestion {...item} />,
  }));
}

export function CommandSuggestion({ command, description }: { command: string; description?: string }) {
  return (
    <View style={styles.row}>
      <Text numberOfLines={1} style={styles.command}>
        {revealHidden(`/${command}`)}
      </Text>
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
  /** The path of the file's folder. */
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
      {/* A long path is cut at its start, since its end says more about the file. */}
      <LineEnd style={styles.path}>{revealHidden(filePath + fileName)}</LineEnd>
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
