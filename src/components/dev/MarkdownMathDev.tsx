/** Formulas in a message's text. `?theme=dark` and `?theme=light` switch the theme while the page is open. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { ScrollView } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MarkdownView } from '@/components/markdown/MarkdownView';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { storedThemePreference } from '@/theme/storedTheme';
import { chooseRuntimeTheme } from '@/theme/styleRuntime';
import { MATH_SAMPLE } from './fixtures/mathSample';

/**
 * Renders the formula sample below a caption that names the theme in effect. An effect applies a
 * valid `theme` parameter to the running app, and its cleanup returns to the stored preference.
 * The caption reads the theme from Unistyles and not from the parameter, so it shows what was
 * really applied.
 */
export function MarkdownMathDev() {
  const { theme: requested } = useLocalSearchParams<{ theme?: string }>();
  const { theme } = useUnistyles();
  const paddingBottom = useListEndInset() + ui.space[8];

  useEffect(() => {
    // A missing or other value, such as `?theme=blue`, leaves the theme alone, and without a
    // cleanup nothing is restored later either.
    if (requested !== 'dark' && requested !== 'light') return;
    chooseRuntimeTheme(requested);
    // The preference is read at cleanup, so a change made while the page was open counts. When the
    // parameter goes from dark to light, React runs this before the next effect, and light is
    // applied last.
    return () => chooseRuntimeTheme(storedThemePreference());
  }, [requested]);

  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom }]}
      testID="markdown-math-dev"
    >
      <ContentColumn style={styles.column}>
        <Text style={styles.caption} testID="markdown-math-theme">
          {`markdown math · ${theme.dark ? 'dark' : 'light'}`}
        </Text>
        <MarkdownView markdown={MATH_SAMPLE} />
      </ContentColumn>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  content: { paddingVertical: ui.space[4] },
  column: { gap: ui.space[3] },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
