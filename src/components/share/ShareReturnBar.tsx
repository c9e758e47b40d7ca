/** Offers, for a moment after a share was sent, to go back to the app that it came from. */
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { returnToSource } from '@/sync/share/shareInbox';
import { RETURN_BAR_MS, useShareReturn } from '@/sync/share/shareReturn';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { returnToText, SHARE_TEXTS } from './shareTexts';

export function ShareReturnBar() {
  const { source, at, set } = useShareReturn();
  const { top } = useSafeAreaInsets();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a second share from the same app begins the time anew
  useEffect(() => {
    if (source === null) return;
    const timer = setTimeout(() => set(null), RETURN_BAR_MS);
    return () => clearTimeout(timer);
  }, [source, at, set]);

  if (source === null) return null;
  const goBack = () => {
    set(null);
    void returnToSource();
  };
  return (
    <View style={[styles.place, { top: top + ui.space[2] }]}>
      <View style={styles.pill} testID="share-return-bar">
        <Text style={styles.sent}>{SHARE_TEXTS.sent}</Text>
        <Button
          label={returnToText(source)}
          variant="secondary"
          size="compact"
          onPress={goBack}
          style={styles.back}
          testID="share-return"
        />
        <Button
          label={SHARE_TEXTS.stay}
          variant="ghost"
          size="compact"
          onPress={() => set(null)}
          testID="share-return-dismiss"
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  place: {
    position: 'absolute',
    right: ui.space[3],
    left: ui.space[3],
    zIndex: 900,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  pill: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[2],
    paddingRight: ui.space[2],
    paddingLeft: ui.space[4],
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surface,
    boxShadow: '0 4px 16px rgba(0, 0, 0, 0.16)',
  },
  sent: { ...ui.type.label, ...semiBoldText() },
  back: { flexShrink: 1 },
}));
