/** The row of a persona's thread, with its context menu. The thread is renamed in place. */
import { type ReactNode, useRef, useState } from 'react';
import { type TextInputKeyPressEvent, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useNavigateToSession } from '@/components/navigation/useNavigateToSession';
import { TextField } from '@/components/ui/FormField';
import { touchSize } from '@/components/ui/hitArea';
import type { WobbaThread } from '@/sync/personas/wobbaRecords';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { buildThreadWorkspaceContextMenu, saveThreadName } from '../contextMenus';
import { RowWithMenu } from './RowWithMenu';
import { closeThread, refreshThreads, type ThreadScope } from './threadActions';

/** Includes the machine that the user is on. The persona's id is empty if the conversation belongs to no persona. */
export type ThreadOwner = ThreadScope & { localMachineId?: string | null | undefined };

export function ThreadMenuRow({
  thread: { threadId, workdir, machine, workdirExists },
  label,
  owner,
  repoOpenPath,
  repoExists,
  leading,
  children,
}: {
  thread: Pick<WobbaThread, 'threadId' | 'workdir' | 'machine' | 'workdirExists'>;
  label: string;
  owner: ThreadOwner;
  /** The project folder under which the thread is listed, if any. */
  repoOpenPath?: string | null;
  repoExists?: boolean;
  /** Stays visible while the thread is being renamed. */
  leading: ReactNode;
  /** Called with whether the menu's button covers the row's end, and with a function that opens the menu for a long press. */
  children: (hasButton: boolean, openMenu: () => void) => ReactNode;
}) {
  const { machineId, localMachineId } = owner;
  const [isRenaming, setRenaming] = useState(false);
  const [wasRenaming, setWasRenaming] = useState(false);
  const pinned = useStorage(({ sessions }) => sessions.get(threadId)?.metadata?.pinned ?? false);
  const navigate = useNavigateToSession();

  const rename = async (answer: string | null) => {
    setRenaming(false);
    setWasRenaming(true);
    const name = answer?.trim();
    if (!name || name === label || !machineId) return;
    await saveThreadName(threadId, name, machineId);
    await refreshThreads(owner);
  };
  const buildMenu = () =>
    buildThreadWorkspaceContextMenu({
      threadId,
      threadTitle: label,
      pinned,
      machineId,
      localMachineId,
      rawThreadWorkdir: workdir,
      workdirExists: workdirExists ?? repoExists,
      fallbackOpenPath: repoOpenPath,
      threadMachine: machine,
      onRename: machineId ? () => setRenaming(true) : undefined,
      onNavigateToSession: navigate,
      onAfterArchive: () => {
        closeThread(threadId);
        return refreshThreads(owner);
      },
    });

  if (!isRenaming)
    return (
      <RowWithMenu buildMenu={buildMenu} replacesField={wasRenaming}>
        {children}
      </RowWithMenu>
    );
  return (
    <View style={styles.renaming}>
      {leading}
      <NameField name={label} onEnd={(answer) => void rename(answer)} />
    </View>
  );
}

function NameField({ name, onEnd }: { name: string; onEnd: (answer: string | null) => void }) {
  const [draft, setDraft] = useState(name);
  // Ending unmounts the field, which may blur it and call `end` again.
  const hasEnded = useRef(false);
  const end = (answer: string | null) => {
    if (hasEnded.current) return;
    hasEnded.current = true;
    onEnd(answer);
  };
  const onKeyPress = ({ nativeEvent }: TextInputKeyPressEvent) => {
    const { key, isComposing }: { key: string; isComposing?: boolean } = nativeEvent;
    if (key === 'Escape' && !isComposing) end(null);
  };
  return (
    <TextField
      autoFocus
      selectTextOnFocus
      accessibilityLabel={t('thread.renameAction')}
      value={draft}
      onChangeText={setDraft}
      onSubmitEditing={() => end(draft)}
      onBlur={() => end(draft)}
      onKeyPress={onKeyPress}
      containerStyle={styles.field}
      style={styles.name}
      testID="thread-name"
    />
  );
}

const styles = StyleSheet.create({
  renaming: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingLeft: ui.space[2],
  },
  // As high as the row that it replaces.
  field: { flex: 1, minHeight: touchSize(ui.control.compact) },
  name: {
    ...ui.type.secondary,
    minHeight: touchSize(ui.control.compact),
    paddingHorizontal: ui.space[2],
    paddingVertical: 0,
  },
});
