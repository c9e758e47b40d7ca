/** Offers to connect the user's ChatGPT subscription, if the list has none of its models. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { CONTINUE_WITH_CHATGPT } from '../SubscriptionOAuthWebViewModal';

const BADGE_SIZE = 28;

export function ChatGPTSignInRow({ isBusy, onPress }: { isBusy: boolean; onPress: () => void }) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  return (
    <View>
      <Text style={styles.heading}>{t('i18nSettings.subscriptionVendor', { vendor: 'ChatGPT' })}</Text>
      <PlainPressable
        aria-label={CONTINUE_WITH_CHATGPT}
        aria-busy={isBusy}
        disabled={isBusy}
        feedback="fill"
        onPress={() => {
          hapticsLight();
          onPress();
        }}
        style={[styles.row, isBusy && styles.busy]}
        testID="profile-picker-connect-chatgpt"
      >
        <View style={styles.badge}>
          <Icon name="log-in-outline" size={16} color={text} />
        </View>
        <Text style={styles.label}>{CONTINUE_WITH_CHATGPT}</Text>
        {isBusy ? (
          <ActivityIndicator size="small" color={textSecondary} />
        ) : (
          <Icon name="chevron-forward" size={16} color={textSecondary} />
        )}
      </PlainPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  heading: {
    ...ui.type.label,
    ...semiBoldText(),
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    color: theme.colors.textSecondary,
  },
  row: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
  },
  busy: { opacity: 0.65 },
  badge: {
    width: BADGE_SIZE,
    height: BADGE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  label: { ...ui.type.body, flex: 1, color: theme.colors.ink.textLink },
}));
