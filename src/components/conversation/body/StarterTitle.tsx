import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { contentColumnStyle } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** The question above the composer of an empty conversation. */
export function StarterTitle({
  wobbaName,
}: {
  /** Undefined outside a persona's main conversation. */
  wobbaName: string | undefined;
}) {
  return (
    <>
      <View style={styles.space} />
      <View style={[contentColumnStyle(), styles.question]} testID="empty-conversation">
        <Text role="heading" style={styles.title}>
          {titleOf(wobbaName?.trim())}
        </Text>
      </View>
    </>
  );
}

function titleOf(wobbaName: string | undefined): string {
  if (wobbaName === undefined) return t('newSessionStarter.title');
  return wobbaName
    ? t('newSessionStarter.wobbaTitle', { name: wobbaName })
    : t('newSessionStarter.wobbaNeutralTitle');
}

const styles = StyleSheet.create((theme) => ({
  // Keeps the question just above the composer, and lets it wrap out of sight where it doesn't fit.
  space: { flexGrow: 1, width: '100%' },
  question: { paddingHorizontal: ui.space[6], paddingVertical: ui.space[5] },
  title: {
    ...ui.type.hero,
    ...semiBoldText(),
    textAlign: 'center',
    color: theme.colors.text,
    // This avoids a single word on the last line.
    _web: { textWrap: 'balance' },
  },
}));
