import { use, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { UnfoldingContext } from '@/components/ui/unfolding';
import { type FullEmailMessage, machineReadEmailMessage } from '@/sync/inbox/readEmailMessage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { EmailView } from './emailView';
import { EventNote, eventStyles, LinkedText, RawToggle } from './eventParts';
import type { ExternalSourceEvent } from './externalSourceDelivery';

type EmailEventRowProps = {
  event: ExternalSourceEvent;
  mail: EmailView;
  /** Says through which source. */
  received: string;
  machineId: string | null;
  testID: string;
};

/** A mail with its preview. The whole text is read from the machine on request. */
export function EmailEventRow({ event, mail, received, machineId, testID }: EmailEventRowProps) {
  const [showRaw, setShowRaw] = useState(false);
  const [full, setFull] = useState<FullEmailMessage | 'idle' | 'loading' | 'failed'>('idle');
  const noteUnfolding = use(UnfoldingContext);
  const { source } = event;
  const { id, folder } = mail;
  const byline = [mail.from, mail.date].filter(Boolean).join(' · ');

  const read = (machine: string, address: { source: string; id: string }) => {
    setFull('loading');
    const show = (message: FullEmailMessage) => {
      noteUnfolding?.();
      setFull(message);
    };
    machineReadEmailMessage(machine, { ...address, folder }).then(show, () => setFull('failed'));
  };

  return (
    <View style={eventStyles.row} testID={`${testID}-email`}>
      <EventNote icon="mail-outline">{received}</EventNote>
      <Text selectable numberOfLines={2} style={styles.subject} testID={`${testID}-email-subject`}>
        {mail.subject || t('externalEvent.noSubject')}
      </Text>
      {byline !== '' && (
        <Text selectable numberOfLines={2} style={eventStyles.secondary}>
          {byline}
        </Text>
      )}
      {typeof full === 'object' ? (
        <>
          <LinkedText text={full.text} testID={`${testID}-email-full`} />
          {full.truncated && <Text style={eventStyles.secondary}>{t('externalEvent.fullTruncated')}</Text>}
        </>
      ) : mail.preview ? (
        <LinkedText
          text={mail.preview}
          suffix={mail.previewTruncated ? ' …' : undefined}
          testID={`${testID}-email-preview`}
        />
      ) : (
        <Text style={eventStyles.secondary}>{t('externalEvent.noPreview')}</Text>
      )}
      {mail.hasAttachment && (
        <EventNote icon="attach" lines={2}>
          {mail.attachments.join('、') || t('externalEvent.hasAttachment')}
        </EventNote>
      )}
      {full === 'failed' && (
        <FailureText testID={`${testID}-email-full-error`}>{t('externalEvent.fullFailed')}</FailureText>
      )}
      <RawToggle event={event} showRaw={showRaw} setShowRaw={setShowRaw} testID={testID}>
        {full === 'loading' && <ActivityIndicator size="small" testID={`${testID}-email-full-loading`} />}
        {(full === 'idle' || full === 'failed') && machineId && source && id && (
          <TextButton
            label={t(full === 'failed' ? 'common.retry' : 'externalEvent.readFull')}
            expanded={false}
            isLink
            onPress={() => read(machineId, { source, id })}
            testID={`${testID}-email-read-full`}
          />
        )}
        {typeof full === 'object' && (
          <TextButton
            label={t('externalEvent.collapseBody')}
            expanded
            isLink
            onPress={() => setFull('idle')}
            testID={`${testID}-email-collapse`}
          />
        )}
      </RawToggle>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  subject: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
}));
