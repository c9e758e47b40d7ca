/** What a voice call leaves in a conversation: its record, and what the user asked for while it lasted. */

import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { useWobbaBubbleMaxWidth, wobbaBubbleStyles } from '@/components/ui/bubble/WobbaBubble';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import {
  type CallRecord,
  callRecordIdsIn,
  callSummaryPoints,
  type PhoneDelegation,
} from '@/sync/personas/texts/callRecords';
import { EMPTY_MESSAGES } from '@/sync/store/emptyRecords';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { rememberEach } from '@/utils/remember';

const recordedCalls = rememberEach(callRecordIdsIn);

export function CallRecordBubble({ record }: { record: CallRecord }) {
  const maxWidth = useWobbaBubbleMaxWidth();
  return (
    <PlainPressable
      onPress={() => openConversation(record.callSessionId)}
      testID="call-record"
      feedback="fill"
      style={[wobbaBubbleStyles.user, styles.bubble, { maxWidth }]}
    >
      <CallHeading>{`${t('i18nSession.call')} ${record.duration}`}</CallHeading>
      {callSummaryPoints(record).map((point, place) => (
        <Text key={place} numberOfLines={2} style={ui.type.body}>{`• ${point}`}</Text>
      ))}
    </PlainPressable>
  );
}

/** Disappears once the call's record is there, which says the same. */
export function PhoneInstructionsBubble({
  delegation,
  sessionId,
}: {
  delegation: PhoneDelegation;
  sessionId: string;
}) {
  const maxWidth = useWobbaBubbleMaxWidth();
  const isRecorded = useStorage(({ sessionMessages }) =>
    recordedCalls(sessionMessages.get(sessionId)?.messages ?? EMPTY_MESSAGES).has(
      delegation.callSessionId ?? '',
    ),
  );
  if (isRecorded) return null;
  return (
    <View testID="call-instructions" style={[wobbaBubbleStyles.user, styles.bubble, { maxWidth }]}>
      <CallHeading>{t('i18nSession.callInstructions')}</CallHeading>
      <Text selectable style={ui.type.body}>
        {delegation.words}
      </Text>
    </View>
  );
}

function CallHeading({ children }: { children: ReactNode }) {
  const { theme } = useUnistyles();
  return (
    <View style={styles.heading}>
      <Icon name="call" size={14} color={theme.colors.text} />
      <Text style={styles.headingText}>{children}</Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bubble: { alignSelf: 'flex-end', gap: 2, marginHorizontal: ui.space[4], marginBottom: ui.space[3] },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  headingText: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
}));
