/** Offers to turn off older browsing skills, which compete with the built-in browser, all at once. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { Modal } from '@/modal/modalManager';
import { askAbout } from '@/sync/machines/machineInWords';
import { machineSetSkillEnabled, type Skill } from '@/sync/ops/skills';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { failureText } from '@/utils/errorText';

const REPLACED_BY_BROWSER = 'norvo_builtin_browser';

export type LegacyBrowserSkillsNoticeProps = {
  machineId: string;
  skills: readonly Skill[];
  /** Called once the machine has been asked to turn off each of them, whether or not it did. */
  onDisabled: () => Promise<void>;
};

export function LegacyBrowserSkillsNotice({ machineId, skills, onDisabled }: LegacyBrowserSkillsNoticeProps) {
  const { colors } = useUnistyles().theme;
  const { run, busy } = useAction({ key: machineId });
  const names = skills.map(({ name, id }) => name || id).join(', ');

  const disable = async () => {
    const isConfirmed = await Modal.confirm(
      t('skills.legacyBrowserConfirmTitle'),
      askAbout(machineId, t('skills.legacyBrowserConfirmMessage', { names })),
      { confirmText: t('skills.legacyBrowserDisableAction'), destructive: true },
    );
    if (!isConfirmed) return;
    await run(
      async () => {
        const failures = await disableAll(machineId, skills);
        await onDisabled();
        return { success: failures.length === 0, error: failures.join('\n') };
      },
      { failureTitle: t('skills.legacyBrowserDisableFailedTitle') },
    );
  };

  return (
    <Surface tone="grouped" border style={styles.card} testID="legacy-browser-skills">
      <View style={styles.tile}>
        <Icon name="globe-outline" size={20} color={colors.text} />
      </View>
      <View style={styles.words}>
        <Text style={styles.title}>{t('skills.legacyBrowserNoticeTitle')}</Text>
        <Text style={styles.body}>{t('skills.legacyBrowserNoticeBody', { names })}</Text>
        <Button
          label={t(busy ? 'skills.legacyBrowserDisabling' : 'skills.legacyBrowserDisableAction')}
          size="compact"
          loading={busy}
          onPress={() => void disable()}
          style={styles.button}
          testID="legacy-browser-disable"
        />
      </View>
    </Surface>
  );
}

/** Turns them off one after the other, and goes on after a failure. */
async function disableAll(machineId: string, skills: readonly Skill[]): Promise<string[]> {
  const failures: string[] = [];
  for (const { id } of skills) {
    const { success, error } = await machineSetSkillEnabled(machineId, id, false, REPLACED_BY_BROWSER);
    if (success === false) failures.push(failureText(error));
  }
  return failures;
}

const styles = StyleSheet.create((theme) => ({
  card: { flexDirection: 'row', gap: ui.space[3] },
  tile: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHighest,
  },
  words: { flex: 1, minWidth: 0, gap: ui.space[1] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  body: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  button: { alignSelf: 'flex-start', marginTop: ui.space[2] },
}));
