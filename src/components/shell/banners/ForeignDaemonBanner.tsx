/** Warns that the daemon behind this window is not the app's own, and offers to replace it. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { BannerCard } from './Banner';
import { describeForeignDaemon } from './foreignDaemon';
import { useForeignDaemon } from './useForeignDaemon';

/** These colours are the same in every theme. */
const COLORS = { warning: '#E8710A', onWarning: '#FFFFFF', error: '#D93025' };

export function ForeignDaemonBanner({ testID = 'foreign-daemon-banner' }: { testID?: string }) {
  const { colors } = useUnistyles().theme;
  const { status, restarting, restartError, restart } = useForeignDaemon();
  if (!status) return null;

  const { title, body, facts, reasons } = describeForeignDaemon(status);
  return (
    <BannerCard testID={testID} borderColor={COLORS.warning} maxWidth={560} style={styles.card}>
      <View style={styles.heading}>
        <Icon name="warning-outline" size={20} color={COLORS.warning} />
        <Text accessibilityRole="alert" style={styles.title}>
          {title}
        </Text>
      </View>
      <Text style={styles.body}>{body}</Text>
      {reasons.length > 0 && <Text style={styles.reasons}>{reasons.join(' · ')}</Text>}
      <View style={styles.facts}>
        {facts.map((fact) => (
          <Text key={fact} selectable style={styles.fact}>
            {fact}
          </Text>
        ))}
      </View>
      <Text style={styles.note}>{t('foreignDaemon.restartNote')}</Text>
      {restartError !== null && (
        <Text
          accessibilityRole="alert"
          selectable
          style={[styles.error, { color: inkOf(COLORS.error, colors) }]}
        >
          {t('common.labelled', { label: t('foreignDaemon.restartFailed'), value: restartError })}
        </Text>
      )}
      <Button
        label={restarting ? t('foreignDaemon.restarting') : t('foreignDaemon.restart')}
        leading={restarting && <ActivityIndicator size="small" color={COLORS.onWarning} />}
        disabled={restarting}
        onPress={restart}
        style={styles.button}
        textStyle={styles.buttonLabel}
        testID={`${testID}-restart`}
      />
    </BannerCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { padding: ui.space[4] },
  heading: { flexDirection: 'row', gap: ui.space[2] },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text, flex: 1 },
  body: { ...ui.type.secondary, color: theme.colors.text },
  reasons: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
  facts: { padding: ui.space[2], borderRadius: ui.radius.control, backgroundColor: theme.colors.surfaceHigh },
  fact: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  error: ui.type.caption,
  button: { backgroundColor: COLORS.warning, borderRadius: ui.radius.pill },
  buttonLabel: { color: COLORS.onWarning },
}));
