import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { touchGap } from '@/components/ui/hitArea';
import { Text } from '@/components/ui/Text';
import { TEXT_BUTTON_HEIGHT, TextButton } from '@/components/ui/TextButton';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { dutySourceName } from '@/sync/session/sessionPresentation';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { EmailEventRow } from './EmailEventRow';
import { emailView } from './emailView';
import { EventNote, eventStyles, RawToggle } from './eventParts';
import {
  type ExternalSourceDelivery,
  type ExternalSourceEvent,
  SUMMARY_MAX_CHARS,
} from './externalSourceDelivery';

type ExternalSourceEventCardProps = {
  delivery: ExternalSourceDelivery;
  messageId: string;
  /** Of the conversation. */
  metadata: Metadata | null | undefined;
};

/** The events that a connector delivered, in place of the message that carries them. */
export function ExternalSourceEventCard({ delivery, messageId, metadata }: ExternalSourceEventCardProps) {
  const [showInstructions, setShowInstructions] = useState(false);
  const testID = `external-event-${messageId}`;
  const rows = delivery.events.map((event, index) => ({
    event,
    mail: emailView(event),
    id: `${testID}-${index}`,
  }));
  return (
    <View style={styles.card} testID={testID}>
      {rows.map(({ event, mail, id }) => {
        const source = event.source ? dutySourceName(event.source, metadata) : '?';
        const received = t('externalEvent.received', { source });
        return mail ? (
          <EmailEventRow
            key={id}
            event={event}
            mail={mail}
            received={received}
            machineId={metadata?.machineId ?? null}
            testID={id}
          />
        ) : (
          <GenericEventRow key={id} event={event} received={received} testID={id} />
        );
      })}
      {delivery.preamble !== '' && (
        <View style={styles.instructions}>
          <TextButton
            label={t(showInstructions ? 'externalEvent.hideInstructions' : 'externalEvent.showInstructions')}
            expanded={showInstructions}
            isLink
            onPress={() => setShowInstructions(!showInstructions)}
            testID={`${testID}-instructions`}
          />
          {showInstructions && (
            <Text selectable style={eventStyles.secondary}>
              {delivery.preamble}
            </Text>
          )}
        </View>
      )}
    </View>
  );
}

/** An event that is not an email. */
function GenericEventRow({
  event,
  received,
  testID,
}: {
  event: ExternalSourceEvent;
  received: string;
  testID: string;
}) {
  const [showRaw, setShowRaw] = useState(false);
  return (
    <View style={eventStyles.row} testID={testID}>
      <EventNote icon="mail-unread-outline">{received}</EventNote>
      <Text selectable numberOfLines={showRaw ? undefined : 3} style={eventStyles.body}>
        {event.summary ?? event.payload.slice(0, SUMMARY_MAX_CHARS)}
      </Text>
      <RawToggle event={event} showRaw={showRaw} setShowRaw={setShowRaw} testID={testID} />
    </View>
  );
}

const CARD_GAP = ui.space[3];

const styles = StyleSheet.create((theme) => ({
  card: {
    alignSelf: 'stretch',
    gap: CARD_GAP,
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.panelLow,
  },
  instructions: { marginTop: touchGap(TEXT_BUTTON_HEIGHT, CARD_GAP) - CARD_GAP },
}));
