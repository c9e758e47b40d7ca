/** The skills that the user's organisation hands out, how their latest sync went, and a new one on request. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { Section } from '@/components/ui/SectionHeading';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import {
  type EnterpriseSkillsStatus,
  machineEnterpriseSkillsStatus,
  machineEnterpriseSkillsSync,
} from '@/sync/ops/skills';
import { enterpriseStatusView } from '@/sync/skills/skillListViews';
import { t } from '@/text';
import { formatMoment } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';

export type EnterpriseSkillsGroupProps = {
  machineId: string | undefined;
  /** The status that came with the list of skills. */
  listed: EnterpriseSkillsStatus | undefined;
  children: ReactNode;
};

export function EnterpriseSkillsGroup({ machineId, listed, children }: EnterpriseSkillsGroupProps) {
  // Some machines don't send the status with the list: there it takes a request of its own.
  const requested = useKeyedLoad(listed ? null : machineId, (id) => machineEnterpriseSkillsStatus(id));
  const { run, busy } = useAction({ key: machineId });
  const { colors } = useUnistyles().theme;
  const view = enterpriseStatusView(listed ?? requested.data);

  const sync = () => {
    if (!machineId) return;
    void run(() => machineEnterpriseSkillsSync(machineId), {
      onDone: () => requested.reload(),
      // The new status shows the failure, or that only the answer was lost.
      onFailure: () => void requested.reload(),
    });
  };

  const details = [view.publicKeyId && `${t('skills.enterpriseKeyId')} ${view.publicKeyId}`, view.detail];
  const detailLine = details.filter(Boolean).join(' · ');
  const message = [
    t(view.messageKey),
    view.lastSuccessAt && `${t('skills.enterpriseLastSync')} ${formatMoment(view.lastSuccessAt)}`,
  ]
    .filter(Boolean)
    .join(' · ');
  return (
    <Section
      title={t('skills.enterpriseGroup')}
      leading={<Icon name="business-outline" size={16} color={colors.groupped.sectionTitle} />}
      end={
        view.canSync && (
          <Button
            label={t(busy ? 'skills.enterpriseSyncing' : 'skills.enterpriseSyncNow')}
            variant="secondary"
            size="compact"
            loading={busy}
            onPress={sync}
            testID="enterprise-sync"
          />
        )
      }
      testID="enterprise-skills"
    >
      <View style={styles.status}>
        {view.tone === 'error' ? (
          <FailureText color="textDestructive" style={ui.type.bodySmall}>
            {message}
          </FailureText>
        ) : (
          <Text style={styles.line}>{message}</Text>
        )}
        {!!detailLine && (
          <Text numberOfLines={2} style={styles.line}>
            {detailLine}
          </Text>
        )}
      </View>
      {children}
    </Section>
  );
}

const styles = StyleSheet.create((theme) => ({
  status: { paddingHorizontal: ui.space[3] },
  line: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
