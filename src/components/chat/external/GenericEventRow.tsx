import { useState } from 'react';
import { View } from 'react-native';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { EventNote, eventStyles, RawToggle } from './eventParts';
import { type ExternalSourceEvent, SUMMARY_MAX_CHARS } from './externalSourceDelivery';

export function GenericEventRow({ event, testID }: { event: ExternalSourceEvent; testID: string }) {
  const [showRaw, setShowRaw] = useState(false);
  return (
    <View style={eventStyles.row} testID={testID}>
      <EventNote icon="mail-unread-outline">
        {t('externalEvent.received', { source: event.source || '?' })}
      </EventNote>
      <Text selectable numberOfLines={showRaw ? undefined : 3} style={eventStyles.body}>
        {event.summary ?? event.payload.slice(0, SUMMARY_MAX_CHARS)}
      </Text>
      <RawToggle event={event} showRaw={showRaw} setShowRaw={setShowRaw} testID={testID} />
    </View>
  );
}
