/** Copies models with the user's own keys from another machine. The dialog is open while it is mounted. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { CheckboxRow } from '@/components/ui/CheckboxRow';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { FormField } from '@/components/ui/FormField';
import { LoadedView } from '@/components/ui/LoadedView';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalCancelButton } from '@/components/ui/modalCard/ModalButton';
import { StatusDot } from '@/components/ui/StatusDot';
import { StatusText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { useAction } from '@/hooks/useAction';
import { useIsMounted } from '@/hooks/useIsMounted';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import { isMachineReachable } from '@/sync/machines/machinePresence';
import type { LlmProfile, LlmProfileInput } from '@/sync/models/llmProfile';
import { unwrapOrThrow } from '@/sync/ops/envelope';
import { machineExportProfiles, machineSaveProfile } from '@/sync/ops/profiles';
import { useAllMachines, useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { isUnansweredChange } from '@/utils/rpcError';
import { chooseImportIds, type ImportIds, importProfiles } from './profileImport';

type ProfileImportDialogProps = {
  /** The machine to which the models are copied. */
  machineId: string;
  /** The models that this machine has already. */
  profiles: readonly LlmProfile[];
  onClose: () => void;
};

const NONE: ReadonlySet<string> = new Set();
const NO_IDS: ImportIds = new Map();

export function ProfileImportDialog({ machineId: openedFor, profiles, onClose }: ProfileImportDialogProps) {
  // The models are copied to the machine for which the dialog was opened, even if the page shows another one
  // by now.
  const [machineId] = useState(openedFor);
  const localMachineId = useLocalMachineId();
  const sources = useAllMachines().filter(
    (machine) => machine.id !== machineId && isMachineReachable(machine, localMachineId),
  );
  const [source, setSource] = useState({ id: sources[0]?.id, leftOut: NONE, ids: NO_IDS });
  const exported = useKeyedLoad(source.id, async (id) => (await machineExportProfiles(id)).profiles);
  const { run, busy } = useAction();
  const isOpen = useIsMounted();

  const takenIds = new Set(profiles.map(({ id }) => id));
  const chosen = (exported.data ?? []).filter(({ id }) => !source.leftOut.has(id));
  const copyWord = t('profiles.import.createCopy').toLowerCase();
  const save = async (profile: LlmProfileInput) =>
    unwrapOrThrow(await machineSaveProfile(machineId, profile), t('profiles.failedToSave'));
  const importChosen = async () => {
    const ids = chooseImportIds(chosen, takenIds, source.ids);
    setSource({ ...source, ids });
    const { imported, failure } = await importProfiles(chosen, { ids, copyWord, save });
    if (imported === 0 || isUnansweredChange(failure)) throw failure;
    return imported;
  };

  return (
    <AppModal visible onClose={onClose} variant="center" width={ui.content.dialogWide}>
      <AppModalHeader title={t('profiles.import.title')} onClose={onClose} />
      <AppModalBody contentContainerStyle={styles.body} testID="profile-import">
        {sources.length > 0 && (
          <FormField label={t('profiles.import.selectSource')}>
            <ScrollView
              horizontal
              showsHorizontalScrollIndicator={false}
              contentContainerStyle={styles.pills}
            >
              {sources.map((machine) => (
                <SourcePill
                  key={machine.id}
                  label={getMachineDisplayName(machine)}
                  selected={machine.id === source.id}
                  disabled={busy}
                  onPress={() => setSource({ id: machine.id, leftOut: NONE, ids: NO_IDS })}
                  testID={`profile-import-source-${machine.id}`}
                />
              ))}
            </ScrollView>
          </FormField>
        )}
        {source.id === undefined ? (
          <NoProfiles />
        ) : (
          <LoadedView load={exported} empty={<NoProfiles />}>
            {(found) => (
              <ExportedProfiles
                profiles={found}
                leftOut={source.leftOut}
                onChange={(leftOut) => setSource({ ...source, leftOut })}
                isCopied={(id) => takenIds.has(id) && source.ids.get(id) !== id}
                copyWord={copyWord}
                disabled={busy}
              />
            )}
          </LoadedView>
        )}
      </AppModalBody>
      <AppModalFooter>
        <ModalCancelButton busy={busy} onPress={onClose} testID="profile-import-close" />
        <Button
          size="compact"
          label={t('common.withNote', { text: t('profiles.import.importSelected'), note: chosen.length })}
          disabled={chosen.length === 0}
          loading={busy}
          onPress={() =>
            void run(importChosen, {
              onDone: (count) => {
                if (isOpen.current) onClose();
                Modal.alert('', t('profiles.import.success', { count }));
              },
            })
          }
          testID="profile-import-selected"
        />
      </AppModalFooter>
    </AppModal>
  );
}

function SourcePill(props: Omit<Parameters<typeof ChoicePill>[0], 'leading'>) {
  const { status } = useUnistyles().theme.colors;
  return <ChoicePill {...props} leading={<StatusDot color={status.connected} />} />;
}

function NoProfiles() {
  return <CenteredNotice icon={null} title={t('profiles.import.noProfiles')} />;
}

function ExportedProfiles({
  profiles,
  leftOut,
  onChange,
  isCopied,
  copyWord,
  disabled,
}: {
  profiles: readonly LlmProfileInput[];
  leftOut: ReadonlySet<string>;
  onChange: (leftOut: ReadonlySet<string>) => void;
  isCopied: (id: string) => boolean;
  copyWord: string;
  disabled: boolean;
}) {
  const areAllChosen = profiles.every(({ id }) => !leftOut.has(id));
  const choose = (id: string, isChosen: boolean) => {
    const others = [...leftOut].filter((other) => other !== id);
    onChange(new Set(isChosen ? others : [...others, id]));
  };
  return (
    <View style={styles.list}>
      <Button
        variant="ghost"
        size="compact"
        label={t(areAllChosen ? 'profiles.import.deselectAll' : 'profiles.import.selectAll')}
        disabled={disabled}
        onPress={() => onChange(areAllChosen ? new Set(profiles.map(({ id }) => id)) : NONE)}
        style={styles.all}
        testID="profile-import-all"
      />
      {profiles.map(({ id, name, chat, compress }) => (
        <Surface key={id} tone="muted" border padding={3}>
          <CheckboxRow
            label={name}
            hint={`${chat.model} / ${compress.model}`}
            checked={!leftOut.has(id)}
            disabled={disabled}
            onChange={(isChosen) => choose(id, isChosen)}
            testID={`profile-import-${id}`}
          />
          {isCopied(id) && (
            <StatusText tone="warning" numberOfLines={0} style={styles.conflict} textStyle={ui.type.caption}>
              {`${t('profiles.import.conflict')} — ${copyWord}`}
            </StatusText>
          )}
        </Surface>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  body: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  pills: { gap: ui.space[2] },
  list: { gap: ui.space[2] },
  // Aligns the button's label with the texts around it.
  all: { alignSelf: 'flex-start', marginLeft: -buttonTextInset('compact') },
  // Aligned with the row's label, beside its check box.
  conflict: { paddingLeft: ui.space[8] },
});
