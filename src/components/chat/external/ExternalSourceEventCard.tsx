import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { EmailEventRow } from './EmailEventRow';
import { emailView } from './emailView';
import { EventAction, eventStyles } from './eventParts';
import type { ExternalSourceDelivery } from './externalSourceDelivery';
import { GenericEventRow } from './GenericEventRow';

type ExternalSourceEventCardProps = {
  delivery: ExternalSourceDelivery;
  messageId: string;
  machineId: string | null;
};

/** The events that a connector delivered, in place of the message that carries them. */
export function ExternalSourceEventCard({ delivery, messageId, machineId }: ExternalSourceEventCardProps) {
  const [showInstructions, setShowInstructions] = useState(false);
  const testID = `external-event-${messageId}`;
  const rows = delivery.events.map((event, index) => ({
    event,
    mail: emailView(event),
    id: `${testID}-${index}`,
  }));
  return (
    <View style={styles.card} testID={testID}>
      {rows.map(({ event, mail, id }) =>
        mail ? (
          <EmailEventRow key={id} event={event} mail={mail} machineId={machineId} testID={id} />
        ) : (
          <GenericEventRow key={id} event={event} testID={id} />
        ),
      )}
      {delivery.preamble !== '' && (
        <View style={styles.instructions}>
          <EventAction
            label={t(showInstructions ? 'externalEvent.hideInstructions' : 'externalEvent.showInstructions')}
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

const styles = StyleSheet.create((theme) => ({
  card: {
    alignSelf: 'stretch',
    gap: ui.space[3],
    paddingVertical: ui.space[3],
    paddingHorizontal: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.chat.panelLow,
  },
  instructions: { alignItems: 'flex-start' },
}));
