/** One card that is answered by a button: what it asks, in detail, and the answers. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { confirmDetailsFor } from '@/attention/cardDetails';
import { askedPermission, decisionTitleFor, permissionOptionLabel } from '@/attention/cardTitles';
import type { DecisionCard } from '@/attention/decisionCard';
import { buildDetails, commandFromInput } from '@/components/tools/permission/permissionDetails';
import { Button } from '@/components/ui/Button';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { DecisionAttachmentList } from './DecisionAttachmentList';

type DecisionBodyProps = { card: DecisionCard; busy: boolean; onAnswer: (choiceId: string) => void };

export function DecisionBody({ card, busy, onAnswer }: DecisionBodyProps) {
  const { theme } = useUnistyles();
  const permission = askedPermission(card);
  const details = permission
    ? buildDetails(permission.tool, permission.input, null)
    : confirmDetailsFor(card).map((row) => ({ ...row, monospace: false }));
  const icon: IconName = commandFromInput(permission?.input)
    ? 'terminal-outline'
    : card.kind === 'confirm'
      ? 'checkmark-circle-outline'
      : 'shield-outline';
  const answers = answersTo(card);

  return (
    <Surface border style={styles.card} testID={`decision-${card.id}`}>
      <View style={styles.header}>
        <View style={styles.badge}>
          <Icon name={icon} size={18} color={theme.colors.text} />
        </View>
        <View style={styles.words}>
          <Text style={styles.title}>{decisionTitleFor(card)}</Text>
          {card.rationale && <Text style={styles.note}>{card.rationale}</Text>}
        </View>
      </View>
      {details.length > 0 && (
        <View style={styles.details}>
          {details.map(({ label, value, monospace }) => (
            <View key={label} style={styles.detail}>
              <Text style={styles.detailLabel}>{label}</Text>
              <Text selectable style={[styles.detailValue, monospace && styles.monospace]}>
                {value}
              </Text>
            </View>
          ))}
        </View>
      )}
      <DecisionAttachmentList card={card} />
      {answers ? (
        <View style={styles.answers}>
          {answers.map(({ id, label, refuses }) => (
            <Button
              key={id}
              label={label}
              variant={refuses ? 'secondary' : 'primary'}
              size="compact"
              disabled={busy}
              onPress={() => onAnswer(id)}
              testID={`decision-answer-${id}`}
            />
          ))}
        </View>
      ) : (
        <Text style={styles.note}>{t('wobbaUi.notAvailableYet')}</Text>
      )}
    </Surface>
  );
}

const REFUSALS: ReadonlySet<string> = new Set(['deny', 'dismiss']);

/** STAND-IN: null for secrets and hand-offs, since their fields and ways to the desktop are not there yet. */
function answersTo(card: DecisionCard): { id: string; label: string; refuses: boolean }[] | null {
  if (card.kind === 'secret' || card.kind === 'handoff') return null;
  if (card.kind === 'confirm') {
    return [
      { id: 'reject', label: t('common.cancel'), refuses: true },
      { id: 'confirm', label: t('settingsScheduledTasks.confirm'), refuses: false },
    ];
  }
  const tool = askedPermission(card)?.tool;
  return card.options.map((option) => ({
    id: option.id,
    label: tool ? permissionOptionLabel(option, tool) : option.label,
    refuses: REFUSALS.has(option.id),
  }));
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[4] },
  header: { flexDirection: 'row', gap: ui.space[3] },
  badge: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfacePressed,
  },
  words: { flex: 1, minWidth: 0, justifyContent: 'center' },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.secondary, color: theme.colors.textSecondary },
  details: {
    gap: ui.space[2],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfacePressed,
  },
  detail: { flexDirection: 'row', gap: ui.space[3] },
  detailLabel: { ...ui.type.caption, minWidth: 64, color: theme.colors.textSecondary },
  detailValue: { ...ui.type.caption, flex: 1, minWidth: 0, color: theme.colors.text },
  monospace: Typography.mono(),
  answers: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: ui.space[2] },
}));
