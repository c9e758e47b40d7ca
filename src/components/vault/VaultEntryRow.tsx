/**
 * One password or key: what it is for, and what can be done with it. Its value shows only on request, and for a short
 * time.
 */
import { useRef } from 'react';
import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { Text } from '@/components/ui/Text';
import { useInactiveButton } from '@/components/ui/useInactiveButton';
import type { RevealBlock } from '@/sync/vault/vaultEntryList';
import type { VaultEntry } from '@/sync/vault/vaultRecords';
import { vaultEntryMeta } from '@/sync/vault/vaultTexts';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { VaultActionButton } from './VaultActionButton';

const HIDDEN_VALUE = '••••••';
const REVEAL_SLOP = 12;

type VaultEntryRowProps = {
  entry: VaultEntry;
  block: RevealBlock | null;
  /** Null while it is hidden. */
  value: string | null;
  revealing: boolean;
  busy: boolean;
  onReveal: () => void;
  onCopy: () => void;
  onReenter: () => void;
  onDescribe: () => void;
  onDelete: () => void;
};

export function VaultEntryRow({
  entry,
  block,
  value,
  revealing,
  busy,
  onReveal,
  onCopy,
  onReenter,
  onDescribe,
  onDelete,
}: VaultEntryRowProps) {
  const { colors } = useUnistyles().theme;
  const { id, description } = entry;
  return (
    <SettingsCard testID={`secret-row-${id}`}>
      <View style={styles.head}>
        <View style={styles.nameLine}>
          <Icon name="key-outline" size={16} color={colors.textSecondary} />
          <Text numberOfLines={1} style={styles.name}>
            {id}
          </Text>
        </View>
        <View style={styles.end}>
          {value === null && (
            <Text aria-hidden style={styles.dots}>
              {HIDDEN_VALUE}
            </Text>
          )}
          <RevealControl
            id={id}
            block={block}
            isRevealed={value !== null}
            revealing={revealing}
            onPress={onReveal}
          />
        </View>
      </View>
      {value !== null && (
        <View style={styles.valuePlace}>
          <View style={styles.valueBox} testID={`secret-value-${id}`}>
            <Text selectable style={styles.value} testID={`secret-value-text-${id}`}>
              {value}
            </Text>
            <VaultActionButton
              icon="copy-outline"
              label={t('settingsUi.copyValue')}
              onPress={onCopy}
              testID={`secret-copy-${id}`}
            />
          </View>
          <Text style={styles.note}>{t('settingsUi.revealAutoHide')}</Text>
        </View>
      )}
      <Text numberOfLines={2} style={[styles.purpose, !description && styles.noPurpose]}>
        {description ?? t('settingsUi.noPurpose')}
      </Text>
      <Text style={styles.note}>{vaultEntryMeta(entry)}</Text>
      <View style={styles.buttons}>
        <VaultActionButton
          icon="refresh"
          label={t('settingsUi.reenter')}
          disabled={busy}
          onPress={onReenter}
          testID={`secret-reenter-${id}`}
        />
        <VaultActionButton
          icon="create-outline"
          label={t('settingsUi.purpose')}
          disabled={busy}
          onPress={onDescribe}
          testID={`secret-describe-${id}`}
        />
        <VaultActionButton
          icon="trash-outline"
          tone="danger"
          label={t('common.delete')}
          accessibilityLabel={t('common.labelled', { label: t('common.delete'), value: id })}
          disabled={busy}
          onPress={onDelete}
          testID={`secret-delete-${id}`}
        />
      </View>
    </SettingsCard>
  );
}

function RevealControl({
  id,
  block,
  isRevealed,
  revealing,
  onPress,
}: {
  id: string;
  block: RevealBlock | null;
  isRevealed: boolean;
  revealing: boolean;
  onPress: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const button = useRef<View>(null);
  const inactive = block !== null || revealing;
  const disabledProp = useInactiveButton(button, inactive);
  const label =
    block === 'remote'
      ? t('settingsUi.revealOnlyOnComputer')
      : block === 'unsupported'
        ? t('settingsUi.revealUnsupported')
        : t(isRevealed ? 'settingsUi.hideValue' : 'settingsUi.showValue');
  const icon = block ? 'desktop-outline' : isRevealed ? 'eye-off-outline' : 'eye-outline';
  return (
    <Pressable
      ref={button}
      accessibilityRole="button"
      accessibilityLabel={`${label}: ${id}`}
      aria-busy={revealing}
      disabled={disabledProp}
      tabIndex={block ? -1 : 0}
      hitSlop={REVEAL_SLOP}
      onPress={inactive ? undefined : onPress}
      style={[styles.reveal, block && styles.blocked]}
      testID={`secret-reveal-${id}`}
    >
      {revealing ? (
        <ActivityIndicator size="small" color={colors.textSecondary} />
      ) : (
        <Icon name={icon} size={16} color={colors.textSecondary} />
      )}
      <Text style={styles.revealLabel}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  // On a phone there is no room beside a long name, so the control wraps below it.
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: ui.space[3] },
  nameLine: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    flexGrow: 1,
    flexShrink: 1,
    maxWidth: '100%',
  },
  end: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], minHeight: ui.space[6] },
  name: { ...ui.type.body, ...Typography.mono(), flexShrink: 1, minWidth: 0, color: theme.colors.text },
  dots: { ...ui.type.label, color: theme.colors.textSecondary },
  reveal: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    flexShrink: 0,
    ...hitArea(REVEAL_SLOP),
  },
  blocked: { opacity: 0.55 },
  revealLabel: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  valuePlace: { gap: ui.space[1] },
  // The button stays in sight beside a value of many lines.
  valueBox: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHighest,
  },
  value: {
    ...ui.type.code,
    ...Typography.mono(),
    flex: 1,
    alignSelf: 'center',
    minWidth: 0,
    color: theme.colors.text,
  },
  purpose: { ...ui.type.bodySmall, color: theme.colors.text },
  noPurpose: { color: theme.colors.textSecondary },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  buttons: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: ui.space[2],
    rowGap: ui.space[3],
    marginTop: ui.space[1],
  },
}));
