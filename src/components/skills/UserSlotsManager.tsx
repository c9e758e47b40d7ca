/** The entries that the user has added to the app's interface: each can be switched off and on, or deleted. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Section } from '@/components/ui/SectionHeading';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useUserSlotsVisible } from '@/hooks/useUserSlots';
import type { ManageIntent } from '@/sync/uiSlots/manageDefinition';
import { objectsIn, type UserSlots } from '@/sync/uiSlots/slotState';
import {
  describeOutcome,
  manageUserEntry,
  notSavedText,
  type OutcomeNote,
  slotCopyInChinese,
} from '@/sync/uiSlots/uiSlotsManage';
import { useUiSlotsStore } from '@/sync/uiSlots/uiSlotsStore';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { asText } from '@/utils/json';

const ENGLISH = {
  title: 'My UI entries (workbench)',
  off: ' (off)',
  enable: 'Enable',
  disable: 'Disable',
  delete: 'Delete',
  retry: 'Retry',
  dismiss: 'Dismiss',
};

const CHINESE: typeof ENGLISH = {
  title: '我的界面入口（工作台）',
  off: '（已停用）',
  enable: '启用',
  disable: '停用',
  delete: '删除',
  retry: '重试',
  dismiss: '放弃',
};

export function UserSlotsManager() {
  const isVisible = useUserSlotsVisible();
  const entries = entriesOf(useUiSlotsStore(({ state }) => state));
  const [isBusy, setBusy] = useState(false);
  /** A change that was not written. */
  const [conflict, setConflict] = useState<{ intent: ManageIntent; text: string } | null>(null);
  const [note, setNote] = useState<string | null>(null);
  if (!isVisible || (entries.length === 0 && !conflict)) return null;

  const change = async (intent: ManageIntent) => {
    setBusy(true);
    const { kind, text } = await attempt(intent);
    setConflict(kind === 'retry' ? { intent, text } : null);
    if (kind !== 'retry') setNote(text);
    setBusy(false);
  };
  const copy = slotCopyInChinese() ? CHINESE : ENGLISH;

  return (
    <Section title={copy.title} testID="user-slots">
      <Surface tone="grouped" style={styles.card}>
        {conflict ? (
          <View style={[styles.row, styles.conflict]}>
            <Text accessibilityLiveRegion="polite" style={[styles.words, styles.reason]}>
              {conflict.text}
            </Text>
            <Button
              label={copy.retry}
              size="compact"
              disabled={isBusy}
              onPress={() => void change(conflict.intent)}
              testID="user-slots-retry"
            />
            <Button
              label={copy.dismiss}
              variant="ghost"
              size="compact"
              onPress={() => setConflict(null)}
              testID="user-slots-dismiss"
            />
          </View>
        ) : (
          note && (
            <Text accessibilityLiveRegion="polite" style={styles.note}>
              {note}
            </Text>
          )
        )}
        <View style={styles.card}>
          {entries.map(({ slug, entryId, title, slot, isOff }, index) => {
            const key = `${slug}/${entryId}`;
            const press = (action: ManageIntent['action']) => void change({ slug, entryId, action });
            return (
              // Nothing keeps an author from using an id twice.
              <View key={index} style={styles.row} testID={`user-slot-${key}`}>
                <Text numberOfLines={1} style={[styles.words, isOff && styles.off]}>
                  {`${title} · ${slot}${isOff ? copy.off : ''}`}
                </Text>
                <Button
                  label={isOff ? copy.enable : copy.disable}
                  variant="secondary"
                  size="compact"
                  disabled={isBusy}
                  onPress={() => press(isOff ? 'enable' : 'disable')}
                  testID={`user-slot-switch-${key}`}
                />
                <Button
                  label={copy.delete}
                  accessibilityLabel={t('common.labelled', { label: copy.delete, value: title })}
                  variant="secondary"
                  size="compact"
                  disabled={isBusy}
                  onPress={() => press('delete')}
                  testID={`user-slot-delete-${key}`}
                />
              </View>
            );
          })}
        </View>
      </Surface>
    </Section>
  );
}

async function attempt(intent: ManageIntent): Promise<OutcomeNote> {
  try {
    return describeOutcome(await manageUserEntry(intent));
  } catch (error) {
    return { kind: 'retry', text: notSavedText(failureWords(error)) };
  }
}

/** The entries with an id, by which a change can name them, whatever else is wrong with them. */
function entriesOf(slots: UserSlots) {
  return [...slots].flatMap(([slug, { manifest }]) =>
    objectsIn(manifest?.entries).flatMap(({ id, title, slot, disabled }) =>
      typeof id === 'string'
        ? { slug, entryId: id, title: asText(title ?? id), slot: asText(slot), isOff: disabled === true }
        : [],
    ),
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: ui.space[3] },
  note: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  // Beside a long reason there is no room for buttons on a phone.
  conflict: { flexWrap: 'wrap' },
  reason: { flexBasis: 300 },
  words: { ...ui.type.bodySmall, flex: 1, color: theme.colors.text },
  off: { color: theme.colors.textSecondary },
}));
