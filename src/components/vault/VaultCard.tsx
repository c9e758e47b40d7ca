/** Whether a machine has a vault, and whether it is open. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { Text } from '@/components/ui/Text';
import type { VaultState } from '@/sync/vault/vaultRecords';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { VaultActionButton } from './VaultActionButton';

const WORDS = {
  uninitialized: {
    icon: 'alert-circle-outline',
    title: 'settingsUi.vaultUninitialized',
    body: 'settingsUi.vaultCreateHint',
  },
  locked: {
    icon: 'lock-closed-outline',
    title: 'settingsUi.vaultLocked',
    body: 'settingsUi.vaultLockedHint',
  },
  unlocked: {
    icon: 'lock-open-outline',
    title: 'settingsUi.vaultUnlocked',
    body: 'settingsUi.vaultUnlockedHint',
  },
} as const satisfies Record<VaultState, { icon: IconName; title: TextKey; body: TextKey }>;

type VaultCardProps = {
  state: VaultState;
  busy: boolean;
  onCreate: () => void;
  onUnlock: () => void;
  onLock: () => void;
  /** Null where there is no earlier vault to import. */
  onImport: (() => void) | null;
};

export function VaultCard({ state, busy, onCreate, onUnlock, onLock, onImport }: VaultCardProps) {
  const { colors } = useUnistyles().theme;
  const { icon, title, body } = WORDS[state];
  const color = { uninitialized: colors.text, locked: colors.warning, unlocked: colors.success }[state];
  return (
    <SettingsCard testID={`secrets-state-${state}`} style={styles.card}>
      <View style={styles.line}>
        <Icon name={icon} size={24} color={color} />
        <View style={styles.words}>
          <Text accessibilityRole="header" aria-level={2} style={styles.title}>
            {t(title)}
          </Text>
          <Text style={styles.body}>{t(body)}</Text>
        </View>
      </View>
      <View style={styles.buttons}>
        {state === 'uninitialized' && (
          <VaultActionButton
            icon="key-outline"
            tone="accent"
            label={t('settingsUi.vaultCreate')}
            disabled={busy}
            onPress={onCreate}
            testID="secrets-create"
          />
        )}
        {state === 'locked' && (
          <VaultActionButton
            icon="lock-open-outline"
            tone="accent"
            label={t('settingsUi.vaultUnlock')}
            disabled={busy}
            onPress={onUnlock}
            testID="secrets-unlock"
          />
        )}
        {state === 'unlocked' && (
          <VaultActionButton
            icon="lock-closed-outline"
            label={t('settingsUi.vaultLock')}
            disabled={busy}
            onPress={onLock}
            testID="secrets-lock"
          />
        )}
      </View>
      {state === 'uninitialized' && onImport && (
        <View style={styles.legacy} testID="secrets-legacy-import">
          <Text style={styles.body}>{t('i18nFinal.importLegacyVaultHint')}</Text>
          <View style={styles.buttons}>
            <VaultActionButton
              icon="download-outline"
              label={t('i18nFinal.importLegacyVault')}
              disabled={busy}
              onPress={onImport}
              testID="secrets-import-legacy"
            />
          </View>
        </View>
      )}
    </SettingsCard>
  );
}

/** Distance from the card's edge to its text. */
const INDENT = 24 + ui.space[3];

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[3] },
  line: { flexDirection: 'row', gap: ui.space[3] },
  words: { flex: 1, gap: ui.space[1] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  body: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2], paddingLeft: INDENT },
  legacy: {
    gap: ui.space[3],
    paddingTop: ui.space[3],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
}));
