/** The skills that the user's organisation hands out, how their latest sync went, and a new one on request. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import {
  type EnterpriseSkillsStatus,
  machineEnterpriseSkillsStatus,
  machineEnterpriseSkillsSync,
} from '@/sync/ops/skills';
import { enterpriseStatusView } from '@/sync/skills/skillListViews';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { SkillGroupLabel } from './SkillGrid';

export type EnterpriseSkillsGroupProps = {
  machineId: string | undefined;
  /** The status that came with the list of skills. */
  listed: EnterpriseSkillsStatus | undefined;
  onSynced: () => Promise<void>;
  children: ReactNode;
};

export function EnterpriseSkillsGroup({ machineId, listed, onSynced, children }: EnterpriseSkillsGroupProps) {
  const { colors } = useUnistyles().theme;
  // Machines that don't send it with the list are asked for it.
  const asked = useKeyedLoad(listed ? null : machineId, (id) => machineEnterpriseSkillsStatus(id));
  const { run, busy } = useAction({ key: machineId });
  const view = enterpriseStatusView(listed ?? asked.data);

  const sync = () => {
    if (!machineId) return;
    void run(() => machineEnterpriseSkillsSync(machineId), {
      onDone: () => Promise.all([onSynced(), asked.reload()]),
      // The status says how it went.
      onFailure: () => {},
    });
  };

  const details = [view.publicKeyId && `${t('skills.enterpriseKeyId')} ${view.publicKeyId}`, view.detail];
  const detailLine = details.filter(Boolean).join(' · ');
  return (
    <View style={styles.group} testID="enterprise-skills">
      <View style={styles.header}>
        <Icon name="business-outline" size={16} color={colors.textSecondary} />
        <SkillGroupLabel>{t('skills.enterpriseGroup')}</SkillGroupLabel>
        {view.canSync && (
          <Button
            label={t(busy ? 'skills.enterpriseSyncing' : 'skills.enterpriseSyncNow')}
            variant="secondary"
            size="compact"
            loading={busy}
            onPress={sync}
            style={styles.sync}
            testID="enterprise-sync"
          />
        )}
      </View>
      <View>
        <Text style={[styles.status, view.tone === 'error' && styles.error]}>
          {t(view.messageKey)}
          {!!view.lastSuccessAt &&
            ` · ${t('skills.enterpriseLastSync')} ${new Date(view.lastSuccessAt).toLocaleString()}`}
        </Text>
        {!!detailLine && (
          <Text numberOfLines={2} style={styles.status}>
            {detailLine}
          </Text>
        )}
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  group: { gap: ui.space[2] },
  header: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  sync: { marginLeft: 'auto' },
  status: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  error: { color: theme.colors.textDestructive },
}));
