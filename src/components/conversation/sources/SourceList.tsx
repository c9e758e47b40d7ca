/** The content of the header's popover: the connectors that are mounted in the conversation, or those that can be. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { connectorSourceDisplayName } from '@/sync/inbox/connectorNames';
import { mountedConversationTitleOf } from '@/sync/inbox/mountedTitles';
import { inboxSourceLists } from '@/sync/ops/inboxSources';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { storage } from '@/sync/store/storage';
import { getCurrentLanguage, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { loadInboxSources, mountSource, unmountSource } from './mountSource';
import type { SessionSourcesPopoverProps } from './SessionSourcesPopover';
import { type InboxSources, type SourceCandidate, sourceMountCandidates } from './sourceCandidates';

/** The popover waits this long for the names of the connectors. */
const LOAD_TIMEOUT_MS = 4000;
const NO_SOURCES: InboxSources = { statuses: [], sessions: [], subscriptions: [], templates: [] };

export function SourceList({
  machineId,
  sessionId,
  mountedSources,
  hasWidePermissions,
  onClose,
}: SessionSourcesPopoverProps & { onClose: () => void }) {
  const { textLink } = useUnistyles().theme.colors;
  const [isChoosing, setChoosing] = useState(mountedSources.length === 0);
  const load = useKeyedLoad(machineId, loadInboxSources, { deadlineMs: LOAD_TIMEOUT_MS });
  useReaderChanges(inboxSourceLists, machineId, load.reload);
  const inbox = load.data ?? (load.error ? NO_SOURCES : null);
  const language = getCurrentLanguage();
  const failure = load.error && (
    <LoadErrorState
      variant="banner"
      error={load.error}
      onRetry={() => void load.reload()}
      retrying={load.loading}
    />
  );

  if (!isChoosing) {
    return (
      <View style={popoverListStyles.list}>
        <Title text={t('inbox.headerSourcesTitle')} />
        {!inbox && <Text style={styles.note}>…</Text>}
        {inbox &&
          mountedSources.map((source) => {
            const name = connectorSourceDisplayName(source, inbox, language);
            return (
              <SourceRow
                key={source}
                name={name}
                hint={t('inbox.sourceUnbind')}
                state={inbox.statuses.find((status) => status.source === source)?.state}
                isMounted
                onPress={() => {
                  onClose();
                  void unmountSource({ machineId, sessionId }, source, name);
                }}
              />
            );
          })}
        {failure}
        <View style={popoverListStyles.divider} />
        <PlainPressable
          feedback="fill"
          onPress={() => setChoosing(true)}
          style={popoverListStyles.row}
          testID="mount-source"
        >
          <Icon name="add-circle-outline" size={18} color={textLink} />
          <Text style={popoverListStyles.name}>{t('inbox.headerMountAction')}</Text>
        </PlainPressable>
      </View>
    );
  }

  const candidates =
    inbox && sourceMountCandidates(inbox, { sessionId, mountedSources, language, nameOfSession });
  const unmounted = candidates?.filter(({ boundSessionId }) => !boundSessionId) ?? [];
  const mountedElsewhere = candidates?.filter(({ boundSessionId }) => boundSessionId) ?? [];
  const rowOf = (candidate: SourceCandidate) => (
    <SourceRow
      key={candidate.source}
      name={candidate.displayName}
      hint={hintOf(candidate)}
      state={candidate.state}
      onPress={() => {
        onClose();
        void mountSource({ machineId, sessionId, hasWidePermissions }, candidate);
      }}
    />
  );
  return (
    <View style={popoverListStyles.list}>
      <Title text={t('inbox.mountPickerTitle')} />
      {!candidates && <Text style={styles.note}>…</Text>}
      {failure ||
        (candidates?.length === 0 && <Text style={styles.note}>{t('inbox.mountPickerEmpty')}</Text>)}
      {unmounted.length > 0 && (
        <Text style={popoverListStyles.heading}>{t('inbox.mountPickerUnmountedGroup')}</Text>
      )}
      {unmounted.map(rowOf)}
      {unmounted.length > 0 && mountedElsewhere.length > 0 && <View style={popoverListStyles.divider} />}
      {mountedElsewhere.length > 0 && (
        <Text style={popoverListStyles.heading}>{t('inbox.mountPickerMountedElsewhereGroup')}</Text>
      )}
      {mountedElsewhere.map(rowOf)}
    </View>
  );
}

function hintOf({ platformLabel, boundSessionId, boundSessionName, source }: SourceCandidate): string {
  if (!boundSessionId) return platformLabel;
  return `${platformLabel} · ${t('inbox.mountPickerBoundHint', { session: boundSessionName ?? source })}`;
}

function nameOfSession(sessionId: string): string | undefined {
  const session = storage.getState().sessions.get(sessionId);
  const { wobbas } = useWobbaStore.getState();
  return mountedConversationTitleOf(sessionId, session, wobbas) ?? (session && getSessionName(session));
}

function Title({ text }: { text: string }) {
  return (
    <Text accessibilityRole="header" style={styles.title}>
      {text}
    </Text>
  );
}

function SourceRow({
  name,
  hint,
  state,
  isMounted = false,
  onPress,
}: {
  name: string;
  hint: string;
  state: string | undefined;
  isMounted?: boolean;
  onPress: () => void;
}) {
  const { colors } = useUnistyles().theme;
  return (
    <PlainPressable feedback="fill" onPress={onPress} style={popoverListStyles.row} testID="source-row">
      <StatusDot size={7} color={colorOfState(state, colors)} />
      <View style={popoverListStyles.words}>
        <Text numberOfLines={1} style={popoverListStyles.name}>
          {name}
        </Text>
        <Text numberOfLines={2} style={popoverListStyles.hint}>
          {hint}
        </Text>
      </View>
      {isMounted && <Icon name="close-circle" size={17} color={colors.textSecondary} />}
    </PlainPressable>
  );
}

function colorOfState(
  state: string | undefined,
  colors: { success: string; warning: string; textSecondary: string },
): string {
  if (state === 'receiving') return colors.success;
  return state === 'reconnecting' ? colors.warning : colors.textSecondary;
}

const styles = StyleSheet.create((theme) => ({
  title: {
    ...ui.type.label,
    ...semiBoldText(),
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[2],
    color: theme.colors.text,
  },
  note: {
    ...ui.type.secondary,
    paddingHorizontal: ui.space[2],
    paddingBottom: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
