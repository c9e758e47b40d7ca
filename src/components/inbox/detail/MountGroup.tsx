/** Shows where a source of messages is mounted, and offers other conversations for it. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { useMountedConversationTitles } from '@/sync/inbox/mountedTitles';
import { getSessionName } from '@/sync/session/sessionPresentation';
import type { Session } from '@/sync/store/types';
import { getCurrentLanguage, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { ConnectorInstanceDetailProps } from './ConnectorInstanceDetail';
import { detailExtraCopy } from './detailCopy';
import { isCandidateMounted, type MountCandidate, useConnectorMountCandidates } from './mountCandidates';

export function MountGroup({
  machineId,
  entry: { sourceId, sessionId },
  session,
  mountBusySessionId,
  onOpenSession,
  onMount,
  onSelectMountSession,
  onUnmount,
}: ConnectorInstanceDetailProps & {
  /** The conversation in which the source is mounted. */
  session: Session | null;
}) {
  const copy = detailExtraCopy(getCurrentLanguage());
  const titles = useMountedConversationTitles(sessionId ? [sessionId] : []);
  const candidates = useConnectorMountCandidates(machineId);
  const offered = onSelectMountSession ? candidates : [];
  const footer = t('inbox.detailMountFooter');
  const pressCandidate = ({ sessionId: target, name }: MountCandidate, isMounted: boolean) => {
    if (isMounted) onOpenSession(target);
    else onSelectMountSession?.(target, name);
  };

  return (
    <ItemGroup
      title={t('inbox.detailMountTitle')}
      footer={offered.length > 0 ? `${copy.switchHint}\n${footer}` : footer}
    >
      {sessionId ? (
        <Item
          title={t('inbox.detailMountedOn')}
          detail={
            titles.get(sessionId) ?? (session ? getSessionName(session) : t('inbox.detailOpenConversation'))
          }
          onPress={() => onOpenSession(sessionId)}
          testID={`inbox-source-session-${sourceId}`}
        />
      ) : (
        <Item
          title={t('inbox.sourceActionMount')}
          subtitle={t('inbox.detailUnmountedHint')}
          subtitleStyle={styles.unmounted}
          onPress={onMount}
          testID={`inbox-source-mount-${sourceId}`}
        />
      )}
      {offered.map((candidate) => {
        const isMounted = isCandidateMounted(candidate, sessionId);
        const isMounting = mountBusySessionId === candidate.sessionId;
        return (
          <Item
            key={candidate.wobbaId}
            title={candidate.isDefault ? `${candidate.name} (${copy.default})` : candidate.name}
            rightElement={
              isMounted ? (
                <MountedMark label={copy.mounted} />
              ) : (
                !isMounting && <Text style={styles.action}>{t('inbox.mountAction')}</Text>
              )
            }
            loading={isMounting}
            showChevron={false}
            onPress={() => pressCandidate(candidate, isMounted)}
            testID={`inbox-source-mount-wobba-${candidate.wobbaId}`}
          />
        );
      })}
      {!!sessionId && (
        <Item
          title={t('inbox.sourceUnbind')}
          showChevron={false}
          onPress={onUnmount}
          testID={`inbox-source-unmount-${sourceId}`}
        />
      )}
    </ItemGroup>
  );
}

function MountedMark({ label }: { label: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.mark}>
      <Text style={styles.mounted}>{label}</Text>
      <Icon name="checkmark-circle" size={18} color={colors.success} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  mark: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  mounted: { ...ui.type.label, color: theme.colors.ink.success },
  unmounted: { color: theme.colors.ink.warning },
  action: { ...ui.type.label, color: theme.colors.ink.textLink },
}));
