/*
 * Shows a long text cut to its first characters, with a button below it that reveals the rest. A
 * press sets the count from useUnfolded to 1, which shows the whole text and removes the button.
 */
import { StyleSheet } from 'react-native-unistyles';
import { TextButton } from '@/components/ui/TextButton';
import { t } from '@/text';
import { CodeView } from '../ToolPieces';
import { useUnfolded } from '../useUnfolded';
import { expandCount } from './searchText';

/** The beginning of what a tool has found, and all of it on request. */
export function TextPreview({ text, previewChars }: { text: string; previewChars: number }) {
  const [times, setTimes] = useUnfolded('preview');
  // A text of exactly previewChars characters is whole: with a limit of 1000, a length of 1000
  // gets no button and 1001 does.
  const isWhole = times > 0 || text.length <= previewChars;
  return (
    <>
      <CodeView code={isWhole ? text : text.slice(0, previewChars)} />
      {!isWhole && (
        <TextButton
          label={t('tools.expandCharacterPreview', { count: expandCount(text) })}
          expanded={false}
          onPress={() => setTimes(1)}
          style={styles.more}
        />
      )}
    </>
  );
}

const styles = StyleSheet.create({ more: { alignSelf: 'center' } });
