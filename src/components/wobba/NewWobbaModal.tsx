import { useState } from 'react';
import { Keyboard, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { Icon } from '@/components/ui/icons/Icon';
import { GlassCard } from '@/components/ui/modalCard/GlassCard';
import { FailureText } from '@/components/ui/StatusText';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useIsMounted } from '@/hooks/useIsMounted';
import { Modal } from '@/modal/modalManager';
import { useSoftKeyboardHeight } from '@/platform/softKeyboard';
import { machineWobbaCreate, type NewWobba } from '@/sync/ops/wobbas';
import { WOBBA_COLORS } from '@/sync/personas/wobbaColors';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { validateNewWobba } from '@/sync/personas/wobbaRoutes';
import { useMachine } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { resolveAbsolutePath } from '@/utils/paths';
import { ColorSwatches } from './ColorSwatches';
import { DirectoryPickerModal } from './DirectoryPickerModal';
import { WobbaMascot } from './WobbaMascot';

const MEMORY_MODES = ['shared', 'independent'] as const;
const [FIRST_COLOR = ''] = WOBBA_COLORS;
const WORKDIR_EXAMPLE = '~/Projects/my-project';

type WobbaForm = Required<NewWobba>;

const EMPTY: WobbaForm = { name: '', color: FIRST_COLOR, memoryMode: 'shared', workdir: '' };

export type NewWobbaProps = {
  machineId: string;
  /** A name may be used only once. */
  existingNames: readonly string[];
  /** `isWaiting` is false if the user has closed the dialog before the persona was created. */
  onCreated: (wobba: WobbaRecord, isWaiting: boolean) => unknown;
};

export function NewWobbaModal({
  machineId,
  existingNames,
  onCreated,
  onClose,
}: NewWobbaProps & { onClose: () => void }) {
  const { colors } = useUnistyles().theme;
  const homeDir = useMachine(machineId)?.metadata?.homeDir;
  const isWide = useIsTablet();
  const keyboardHeight = useSoftKeyboardHeight(true);
  const [{ name, color, memoryMode, workdir }, setForm] = useState(EMPTY);
  const change = (fields: Partial<WobbaForm>) => setForm((form) => ({ ...form, ...fields }));
  const [isPicking, setPicking] = useState(false);
  const [error, setError] = useState<string | null>(null);
  // Who closes the dialog and opens it again can't create the persona twice.
  const creation = useAction({ name: 'create-wobba', key: machineId });
  const isOpen = useIsMounted();

  const create = () => {
    const problem = validateNewWobba({ name, memoryMode }, existingNames);
    setError(problem);
    if (problem) return;
    const folder = workdir.trim();
    const wobba = {
      name: name.trim(),
      color,
      memoryMode,
      ...(folder && { workdir: resolveAbsolutePath(folder, homeDir) }),
    };
    void creation.run(() => machineWobbaCreate(machineId, wobba), {
      onDone: (created) => {
        void onCreated(created, isOpen.current);
        onClose();
      },
      onFailure: (_, words) => (isOpen.current ? setError(words) : Modal.alert(t('common.error'), words)),
    });
  };
  const pickFolder = () => {
    Keyboard.dismiss();
    setPicking(true);
  };
  return (
    <GlassCard style={[styles.card, { marginBottom: keyboardHeight }]} testID="new-wobba-dialog">
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
        <View style={styles.preview}>
          <WobbaMascot color={color} size={56} />
          <Text role="heading" style={styles.title}>
            {t('wobbaUi.new')}
          </Text>
        </View>
        <FormField label={t('wobbaUi.name')}>
          <TextField
            value={name}
            onChangeText={(typed) => {
              change({ name: typed });
              setError(null);
            }}
            onSubmitEditing={create}
            placeholder={t('wobbaUi.namePlaceholder')}
            // On a phone, the keyboard would cover the rest of the form.
            autoFocus={isWide}
            testID="new-wobba-name"
          />
        </FormField>
        <FormField label={t('wobbaUi.color')}>
          <ColorSwatches color={color} onChoose={(chosen) => change({ color: chosen })} />
        </FormField>
        <FormField label={t('wobbaUi.memory')}>
          <View style={styles.choices}>
            {MEMORY_MODES.map((mode) => (
              <Button
                key={mode}
                label={t(`wobbaUi.${mode}`)}
                variant={mode === memoryMode ? 'primary' : 'secondary'}
                selected={mode === memoryMode}
                size="compact"
                onPress={() => change({ memoryMode: mode })}
                testID={`wobba-memory-${mode}`}
              />
            ))}
          </View>
        </FormField>
        <FormField
          label={t('common.withNote', { text: t('wobbaSettings.workdir'), note: t('common.optional') })}
        >
          <View style={styles.folder}>
            <TextField
              value={workdir}
              onChangeText={(path) => change({ workdir: path })}
              onSubmitEditing={create}
              placeholder={WORKDIR_EXAMPLE}
              autoCapitalize="none"
              autoCorrect={false}
              containerStyle={styles.path}
              testID="new-wobba-workdir"
            />
            <Button
              iconOnly
              accessibilityLabel={t('projects.browseOrCreateDirectory')}
              leading={<Icon name="folder-open-outline" size={18} color={colors.text} />}
              variant="secondary"
              disabled={!machineId}
              onPress={pickFolder}
              testID="new-wobba-browse"
            />
          </View>
        </FormField>
        {!!error && <FailureText color="textDestructive">{error}</FailureText>}
        <View style={styles.buttons}>
          <Button label={t('common.cancel')} variant="secondary" onPress={onClose} />
          <Button
            label={t('common.create')}
            loading={creation.busy}
            disabled={creation.busy}
            onPress={create}
            testID="new-wobba-create"
          />
        </View>
      </ScrollView>
      <DirectoryPickerModal
        visible={isPicking}
        machineId={machineId}
        homeDir={homeDir}
        initialPath={workdir.trim() || undefined}
        onClose={() => setPicking(false)}
        onSelect={(path) => change({ workdir: path })}
      />
    </GlassCard>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { width: '100%', minWidth: 300, maxWidth: 420, maxHeight: '100%' },
  form: { gap: ui.space[4], padding: ui.space[5] },
  preview: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  title: { ...ui.type.title, ...semiBoldText(), flex: 1, color: theme.colors.text },
  folder: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  path: { flex: 1, width: undefined },
  choices: { flexDirection: 'row', gap: ui.space[2] },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
