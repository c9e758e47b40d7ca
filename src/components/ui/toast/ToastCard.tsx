import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';
import { semiBoldText, Typography } from '@/theme/typography';
import { Button } from '../Button';
import { Icon, type IconName } from '../icons/Icon';
import { Surface } from '../Surface';
import { Text } from '../Text';
import { dismissToast, type Toast } from './toastPresenter';

export function ToastCard({ toast }: { toast: Toast }) {
  const { theme } = useUnistyles();
  const [icon, color] = glyphOf(toast, theme.colors);
  const action = toast.type === 'action' ? toast : null;

  const runAction = () => {
    dismissToast();
    action?.onAction?.();
  };

  return (
    <Surface border testID={action?.testID} style={styles.card}>
      <View style={styles.icon}>
        <Icon name={icon} size={20} color={color} />
      </View>
      <View style={styles.column}>
        {!!toast.title && <Text style={styles.title}>{toast.title}</Text>}
        {!!toast.message && <Text style={styles.message}>{toast.message}</Text>}
        {!!action?.actionLabel && (
          <Button
            label={action.actionLabel}
            size="compact"
            variant="secondary"
            onPress={runAction}
            focusVisibleRing
            style={styles.button}
            testID={action.testID && `${action.testID}-action`}
          />
        )}
      </View>
      {/* A touch dismisses the notice, unless it was meant for the button. */}
      {!action?.actionLabel && (
        <Pressable style={StyleSheet.absoluteFill} tabIndex={-1} accessible={false} onPress={dismissToast} />
      )}
    </Surface>
  );
}

function glyphOf(toast: Toast, { success, textSecondary, box }: ThemeColors): [IconName, string] {
  switch (toast.type) {
    case 'success':
      return ['checkmark-circle', success];
    case 'error':
      return ['alert-circle-outline', box.error.border];
    case 'progress':
      return ['hourglass-outline', textSecondary];
    case 'action':
      return [toast.icon, box.warning.border];
  }
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: ui.space[3],
    width: '92%',
    maxWidth: 460,
    boxShadow: `0 ${ui.space[1]}px ${ui.radius.control}px rgba(0,0,0,0.12)`,
  },
  icon: { marginTop: 1 },
  column: { flex: 1, minWidth: 0, gap: ui.space[1] },
  title: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  message: { ...ui.type.label, ...Typography.default(), color: theme.colors.textSecondary },
  button: { alignSelf: 'flex-start', marginTop: ui.space[2] },
}));
