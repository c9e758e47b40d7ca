/** What the header's popover lists: the connectors mounted in the conversation, or those that can be. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { connectorSourceDisplayName } from '@/sync/inbox/connectorNames';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { storage } from '@/sync/store/storage';
import { getCurrentLanguage, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { loadInboxSources, mountSource, unmountSource } from './mountSource';
import type { SessionSourcesPopoverProps } from './SessionSourcesPopover';
import { type InboxSources, type SourceCandidate, sourceMountCandidates } from './sourceCandidates';

/** The names are worth a short wait; an offline computer doesn't tell them. */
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
  const inbox = load.data ?? (load.error ? NO_SOURCES : null);
  const language = getCurrentLanguage();

  if (!isChoosing) {
    return (
      <View style={styles.list}>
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
                  void unmountSource(machineId, source, name);
                }}
              />
            );
          })}
        <View style={styles.divider} />
        <PlainPressable
          feedback="fill"
          onPress={() => setChoosing(true)}
          style={styles.row}
          testID="mount-source"
        >
          <Icon name="add-circle-outline" size={18} color={textLink} />
          <Text style={[styles.name, { color: textLink }]}>{t('inbox.headerMountAction')}</Text>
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
    <View style={styles.list}>
      <Title text={t('inbox.mountPickerTitle')} />
      {!candidates && <Text style={styles.note}>…</Text>}
      {candidates?.length === 0 && <Text style={styles.note}>{t('inbox.mountPickerEmpty')}</Text>}
      {unmounted.length > 0 && <Text style={styles.group}>{t('inbox.mountPickerUnmountedGroup')}</Text>}
      {unmounted.map(rowOf)}
      {unmounted.length > 0 && mountedElsewhere.length > 0 && <View style={styles.divider} />}
      {mountedElsewhere.length > 0 && (
        <Text style={styles.group}>{t('inbox.mountPickerMountedElsewhereGroup')}</Text>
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
  return session && getSessionName(session);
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
    <PlainPressable feedback="fill" onPress={onPress} style={styles.row} testID="source-row">
      <StatusDot size={7} color={colorOfState(state, colors)} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={2} style={styles.hint}>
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
  list: { padding: ui.space[1] },
  title: {
    ...ui.type.label,
    ...semiBoldText(),
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[2],
    color: theme.colors.text,
  },
  group: {
    ...ui.type.caption,
    ...semiBoldText(),
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    color: theme.colors.textSecondary,
  },
  note: {
    ...ui.type.secondary,
    paddingHorizontal: ui.space[2],
    paddingBottom: ui.space[2],
    color: theme.colors.textSecondary,
  },
  row: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.control,
  },
  words: { flex: 1, minWidth: 0 },
  name: { ...ui.type.secondary, color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  divider: {
    height: StyleSheet.hairlineWidth,
    margin: ui.space[1],
    backgroundColor: theme.colors.divider,
  },
}));
