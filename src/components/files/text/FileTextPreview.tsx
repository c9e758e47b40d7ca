/** Previews a text file. Markdown shows formatted, or as source if the reader prefers. It fills its parent. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { onDemand } from '@/components/ui/onDemand';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { fileExtension } from '@/utils/filePreview';
import { MeasuredArea } from '../MeasuredArea';
import { isMarkdownPath, textPreviewMode } from './textPreviewMode';

/**
 * Picks the component out of its module, which is imported on demand: a plain text file needs no
 * Markdown code.
 */
const MarkdownView = onDemand(async () => (await import('@/components/markdown/MarkdownView')).MarkdownView);
const FileSourceViewport = onDemand(async () => (await import('./FileSourceViewport')).FileSourceViewport);

export type FileTextPreviewProps = {
  text: string;
  /** The path or just the name: its extension decides the language. */
  path: string;
  /** Called for a link that was pressed in the formatted text. */
  onLink: (href: string) => void;
};

export function FileTextPreview({ text, path, onLink }: FileTextPreviewProps) {
  // Holds the path whose source was asked for, not a flag. If the same instance gets `b.md` after
  // the source of `a.md` was chosen, the paths differ and `b.md` starts formatted, without an
  // effect to reset the choice.
  const [sourceOf, setSourceOf] = useState<string | null>(null);
  const wantsSource = sourceOf === path;
  const isMarkdown = isMarkdownPath(path);
  // The check for the source comes first, since `textPreviewMode` may go through each line of the
  // text at a render. A Markdown file can still fail it: with 65,537 units, `a.md` keeps its pills
  // with the preview selected, but shows the notice and its source.
  const isFormatted = !wantsSource && textPreviewMode(path, text) === 'markdown';
  return (
    <View style={styles.preview} testID="file-text-preview">
      {isMarkdown && (
        <View style={styles.choice}>
          <ChoicePill label={t('files.preview')} selected={!wantsSource} onPress={() => setSourceOf(null)} />
          <ChoicePill label={t('files.source')} selected={wantsSource} onPress={() => setSourceOf(path)} />
        </View>
      )}
      {isMarkdown && !wantsSource && !isFormatted && (
        <Text style={styles.notice}>{t('files.markdownSourceFallback')}</Text>
      )}
      {isFormatted ? (
        <MeasuredArea>
          {(height) => <MarkdownView markdown={text} viewportHeight={height} onDocumentLink={onLink} />}
        </MeasuredArea>
      ) : (
        <FileSourceViewport text={text} language={fileExtension(path)} />
      )}
    </View>
  );
}

/**
 * `minHeight: 0` lets the preview shrink below the height of its content in a browser, so that the
 * area inside can scroll.
 */
const styles = StyleSheet.create((theme) => ({
  preview: { flex: 1, minHeight: 0 },
  choice: {
    flexDirection: 'row',
    gap: ui.space[2],
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[2],
  },
  notice: {
    ...ui.type.secondary,
    paddingHorizontal: ui.space[4],
    paddingBottom: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
