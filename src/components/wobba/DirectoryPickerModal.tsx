/** Lets the user choose or create a folder below the home directory of a machine. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { touchSize } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { allOf, useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineWorkspaceList, machineWorkspaceMkdir } from '@/sync/ops/workspace';
import {
  HOME,
  isValidNewDirectoryName,
  joinAbsolutePath,
  parentRelativePath,
  relativeToHome,
} from '@/sync/personas/workspaces/directoryPaths';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { formatPathRelativeToHome, resolveAbsolutePath } from '@/utils/paths';
import { revealHidden } from '@/utils/revealHidden';

/**
 * Shared by the modal and its content; only `visible` belongs to the modal alone.
 */
type PickerProps = {
  machineId: string;
  /** If the machine doesn't report it, no folder can be chosen. */
  homeDir: string | null | undefined;
  /** Absolute, or beginning with "~". */
  initialPath?: string;
  title?: string;
  onClose: () => void;
  /** Called with the absolute path. */
  onSelect: (path: string) => void;
};

const WIDTH = 640;
/**
 * The spinner and the failure text both get this height, so the card doesn't collapse while a
 * folder loads or when it fails.
 */
const LIST_MIN_HEIGHT = 220;
/**
 * Sent as the limit of the request. Entries that aren't folders are dropped afterwards, so fewer
 * may be shown.
 */
const FOLDERS_MAX = 500;

/**
 * `Picker` reads the initial path only when it mounts. The key mounts it anew when the machine,
 * the home folder or the initial path changes, so that no folder or typed name of the former place
 * is left over.
 */
export function DirectoryPickerModal({ visible, ...picker }: PickerProps & { visible: boolean }) {
  const { machineId, homeDir, initialPath, onClose } = picker;
  return (
    <AppModal visible={visible} onClose={onClose} width={WIDTH} avoidKeyboard cardStyle={styles.card}>
      <Picker key={[machineId, homeDir, initialPath].join('\n')} {...picker} />
    </AppModal>
  );
}

/**
 * Three paths play together: `requestedPath` is what the user asked for, `current` is the folder
 * that was really listed, and `path` is its absolute form, which is shown and handed out. Opening
 * a folder or its parent only sets `requestedPath`; the load that follows brings the other two
 * along.
 */
function Picker({
  machineId,
  homeDir,
  initialPath = '~',
  title = t('directoryPicker.title'),
  onClose,
  onSelect,
}: PickerProps) {
  // Paths are kept relative to the home folder, because the machine is asked for them with that
  // folder as its root.
  const [requestedPath, setRequestedPath] = useState(() =>
    relativeToHome(resolveAbsolutePath(initialPath, homeDir), homeDir),
  );
  // The machine, the home folder and the path together are the key: a change of one loads again,
  // and nothing loads while one is missing.
  const listing = useKeyedLoad(allOf(machineId, homeDir, requestedPath), (place) => listNearest(...place));
  // The answer's path comes first, because it can lie above the requested one. If `work/old` is
  // gone and `work` is listed, `work` has to be shown and chosen. Since this is known only after
  // loading, the button that uses the folder is disabled until then. After a failure, the picker
  // falls back to the home folder.
  const current = listing.data?.path ?? (listing.error ? HOME : requestedPath);
  // `HOME` is a marker and not a folder name, so it must not be joined to `homeDir`. Without a
  // home folder the initial path is only shown: the button stays disabled.
  const path = homeDir ? (current === HOME ? homeDir : joinAbsolutePath(homeDir, current)) : initialPath;
  const parent = parentRelativePath(current);

  // The one way to finish with a folder, for the footer button and for a newly created folder. So
  // creating a folder also selects it and closes the picker.
  const choose = (folder: string) => {
    onSelect(folder);
    onClose();
  };
  return (
    <>
      <AppModalHeader title={title} onClose={onClose} />
      <AppModalBody contentContainerStyle={styles.body} testID="directory-picker">
        <FormField label={t('directoryPicker.currentDirectory')}>
          <Text style={styles.path} testID="directory-picker-path">
            {revealHidden(formatPathRelativeToHome(path, homeDir))}
          </Text>
        </FormField>
        <NewFolder machineId={machineId} homeDir={homeDir} current={current} path={path} onMade={choose} />
        <View>
          <View style={styles.browse}>
            <Text style={styles.heading}>{t('directoryPicker.browse')}</Text>
            {parent !== null && (
              <Button
                label={t('directoryPicker.parentDirectory')}
                size="compact"
                variant="ghost"
                onPress={() => setRequestedPath(parent)}
                testID="directory-picker-parent"
              />
            )}
          </View>
          <Folders listing={listing} onOpen={setRequestedPath} />
        </View>
      </AppModalBody>
      <AppModalFooter>
        <ModalCancelButton onPress={onClose} />
        <Button
          label={t('directoryPicker.useCurrent')}
          disabled={!homeDir || !machineId || listing.loading}
          onPress={() => choose(path)}
          testID="directory-picker-use"
        />
      </AppModalFooter>
    </>
  );
}

/**
 * The order of the checks matters: loading hides an earlier error, and an error is told before
 * missing data, which would render nothing.
 */
function Folders({
  listing: { data, loading, error },
  onOpen,
}: {
  listing: { data: Listing | undefined; loading: boolean; error: Error | null };
  onOpen: (path: string) => void;
}) {
  const { textSecondary, groupped } = useUnistyles().theme.colors;
  if (loading) {
    return (
      <View style={styles.message}>
        <ActivityIndicator color={textSecondary} />
      </View>
    );
  }
  if (error) {
    return (
      <View style={styles.message}>
        <FailureText>{t('directoryPicker.loadFailed')}</FailureText>
      </View>
    );
  }
  // Without the computer's home folder, nothing was loaded.
  if (!data) return null;
  if (data.folders.length === 0) {
    return <Text style={styles.none}>{t('directoryPicker.noSubdirectories')}</Text>;
  }
  // A press only requests the folder. Choosing it takes the button in the footer.
  return data.folders.map(({ name, path }) => (
    <PlainPressable
      key={path}
      feedback="fill"
      onPress={() => onOpen(path)}
      style={styles.folder}
      testID={`directory-${path}`}
    >
      <Icon name="folder-outline" size={20} color={textSecondary} />
      <Text numberOfLines={1} style={styles.name}>
        {revealHidden(name)}
      </Text>
      <Icon name="chevron-forward" size={18} color={groupped.chevron} />
    </PlainPressable>
  ));
}

/**
 * Creates a folder inside the current one and passes its absolute path to `onMade`. After a
 * failure the picker stays open with the typed name, so the user can change it and try again.
 */
function NewFolder({
  machineId,
  homeDir,
  current,
  path,
  onMade,
}: {
  machineId: string;
  homeDir: string | null | undefined;
  current: string;
  /** Absolute path of the current folder. */
  path: string;
  onMade: (path: string) => void;
}) {
  const [name, setName] = useState('');
  const [error, setError] = useState('');
  const creation = useAction();
  // Tested again in `create`, because submitting from the keyboard doesn't pass through the
  // disabled button.
  const canCreate = !!homeDir && !!machineId && isValidNewDirectoryName(name);
  const create = () => {
    if (!canCreate) return;
    const folder = name.trim();
    // Relative to the home folder, which is sent as `workspaceRoot`. For a folder named `notes`,
    // the target is `notes` when the home folder is current and `work/notes` when `work` is.
    const target = current === HOME ? folder : `${current}/${folder}`;
    // Removes the message of the previous try while the new one runs.
    setError('');
    // The path that the machine reports comes first; if it is empty, the path is joined from the
    // current folder and the trimmed name. A failure shows its own words, with the general text
    // passed along as a fallback.
    void creation.run(() => machineWorkspaceMkdir(machineId, target, { workspaceRoot: homeDir }), {
      onDone: ({ absolutePath }) => onMade(absolutePath || joinAbsolutePath(path, folder)),
      onFailure: (failure) => setError(failureWords(failure, t('directoryPicker.loadFailed'))),
    });
  };
  return (
    <FormField label={t('directoryPicker.newSubdirectory')} error={error}>
      <View style={styles.newFolder}>
        <TextField
          value={name}
          onChangeText={setName}
          onSubmitEditing={create}
          placeholder={t('directoryPicker.namePlaceholder')}
          autoCapitalize="none"
          autoCorrect={false}
          error={error}
          containerStyle={styles.newName}
          testID="directory-picker-name"
        />
        <Button
          label={t('common.create')}
          variant="secondary"
          disabled={!canCreate || creation.busy}
          loading={creation.busy}
          onPress={create}
          testID="directory-picker-create"
        />
      </View>
    </FormField>
  );
}

/**
 * `path` is the folder that was listed, which may not be the requested one.
 */
type Listing = { path: string; folders: { name: string; path: string }[] };

/** If the folder no longer exists, lists the nearest one above it. */
async function listNearest(machineId: string, homeDir: string, requestedPath: string): Promise<Listing> {
  // Goes up one parent at a time. For `a/b/c` with only `a` left, the first two requests get no
  // answer and the third returns the folders of `a`. A parent of null ends the loop.
  for (let path: string | null = requestedPath; path !== null; path = parentRelativePath(path)) {
    const answer = await machineWorkspaceList(machineId, path, {
      workspaceRoot: homeDir,
      limit: FOLDERS_MAX,
    });
    // Only an empty answer leads to the parent. A rejected request leaves the loop at once and
    // becomes the error of the load.
    if (!answer) continue;
    // An empty array drops an entry from the result, so one pass both filters and converts.
    const folders = answer.entries.flatMap((entry) =>
      entry.type === 'directory' ? { name: entry.name, path: entry.path ?? entry.name } : [],
    );
    return { path: answer.path || path, folders };
  }
  // Reached when no level gave an answer. The picker then shows the failure text in place of the
  // folders.
  throw new Error('no directory can be listed');
}

/**
 * The height of the card is limited to 88%. `newName` and `name` take the width that is left, so
 * the button and the chevron beside them keep their places at the end of the row.
 */
const styles = StyleSheet.create((theme) => ({
  card: { maxHeight: '88%' },
  body: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  path: { ...ui.type.body, color: theme.colors.text },
  newFolder: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  newName: { flex: 1 },
  browse: {
    minHeight: touchSize(ui.control.compact),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  heading: { ...ui.type.label, ...semiBoldText(), color: theme.colors.textSecondary },
  folder: {
    minHeight: ui.control.input,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    // The icons are aligned with the heading, and the pressed background extends beyond it.
    marginHorizontal: -ui.space[2],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  name: { ...ui.type.body, flex: 1, minWidth: 0, color: theme.colors.text },
  message: { minHeight: LIST_MIN_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  none: { ...ui.type.bodySmall, paddingVertical: ui.space[4], color: theme.colors.textSecondary },
}));
