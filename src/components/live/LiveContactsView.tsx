/** The contacts that the user can call, for a screen to embed. Renders nothing while calls are off. */
import { router } from 'expo-router';
import { IconButton } from '@/components/ui/IconButton';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { LoadedView } from '@/components/ui/LoadedView';
import { useReturn } from '@/hooks/useReturn';
import { dial } from '@/live/activeCall';
import { formatDuration } from '@/live/formatDuration';
import { incomingCallHref } from '@/live/incomingCall';
import { type LiveContact, liveApi } from '@/live/liveApi';
import { useLiveEnabled } from '@/live/useFeatureGates';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal/modalManager';
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';
import { failureText } from '@/utils/errorText';
import { ContactAvatar } from './ContactAvatar';

export function LiveContactsView() {
  const contacts = useKeyedLoad(useLiveEnabled() ? 'contacts' : null, liveApi.contacts);
  // Calls may have been made meanwhile.
  useReturn(contacts.reload);
  return (
    <LoadedView load={contacts}>
      {(list) => (
        <ItemGroup title={t('i18nLive.contacts')} testID="live-contacts">
          {list.map((contact) => (
            <ContactItem key={contact.id} contact={contact} />
          ))}
        </ItemGroup>
      )}
    </LoadedView>
  );
}

function ContactItem({ contact }: { contact: LiveContact }) {
  const { id, name } = contact;
  const call = () =>
    dial(contact).catch((error: unknown) => Modal.alert(t('i18nLive.cannotConnect'), failureText(error)));
  return (
    <Item
      title={name}
      subtitle={latestOf(contact)}
      leftElement={<ContactAvatar contact={contact} />}
      leftElementSize={40}
      onPress={() => router.push(incomingCallHref({ contactId: id }))}
      rightElement={
        <IconButton
          icon="call"
          label={t('i18nLive.callName', { name })}
          hitSlop={10}
          onPress={() => void call()}
          testID={`live-dial-${id}`}
        />
      }
      testID={`live-contact-${id}`}
    />
  );
}

function latestOf({ pendingReports, lastCall }: LiveContact): string {
  if (pendingReports) return t('i18nLive.pendingCount', { count: pendingReports });
  if (!lastCall) return t('i18nLive.noCalls');
  const { startedAt, durationSecs } = lastCall;
  return t('i18nLive.lastCall', {
    time: formatTimeOrMoment(startedAt),
    duration: formatDuration(durationSecs),
  });
}
