import { useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { TextButton } from '@/components/ui/TextButton';
import { t } from '@/text';
import { CodeView } from '../ToolPieces';
import { expandCount } from './searchText';

/** The beginning of what a tool has found, and all of it on request. */
export function TextPreview({ text, previewChars }: { text: string; previewChars: number }) {
  const [expanded, setExpanded] = useState(false);
  const isWhole = expanded || text.length <= previewChars;
  return (
    <>
      <CodeView code={isWhole ? text : text.slice(0, previewChars)} />
      {!isWhole && (
        <TextButton
          label={t('tools.expandCharacterPreview', { count: expandCount(text) })}
          expanded={false}
          onPress={() => setExpanded(true)}
          style={styles.more}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ more: { alignSelf: 'center' } });
