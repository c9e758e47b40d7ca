import { useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CodeView } from '../ToolPieces';
import { expandCount } from './searchText';

/** What a tool has found: its beginning, and the whole on request. */
export function TextPreview({ text, previewChars }: { text: string; previewChars: number }) {
  const [expanded, setExpanded] = useState(false);
  const isWhole = expanded || text.length <= previewChars;
  return (
    <>
      <CodeView code={isWhole ? text : text.slice(0, previewChars)} />
      {!isWhole && (
        <PlainPressable aria-expanded={false} onPress={() => setExpanded(true)} style={styles.more}>
          <Text style={styles.moreText}>
            {t('tools.expandCharacterPreview', { count: expandCount(text) })}
          </Text>
        </PlainPressable>
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  more: { alignSelf: 'center' },
  moreText: { ...ui.type.caption, color: theme.colors.textLink },
}));
