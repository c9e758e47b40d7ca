import { useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { EffortSelector } from '@/components/models/EffortSelector';
import { LlmProfileList } from '@/components/models/profileList/LlmProfileList';
import { FormField } from '@/components/ui/FormField';
import { Text } from '@/components/ui/Text';
import type { ModelOption } from '@/sync/ops/models';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

const LIST_MAX_HEIGHT = 280;

export type ModelEffortEditorProps = {
  /** The machine that lists the models. */
  machineId?: string | null;
  /** Null for the machine's default model. */
  editProfileId: string | null;
  setEditProfileId: (id: string) => void;
  editReasoningEffort: string;
  setEditReasoningEffort: (effort: string) => void;
  availableModels: readonly ModelOption[];
  defaultModelId: string;
  editableEffortLevels?: readonly string[];
};

export function ModelEffortEditor({
  machineId,
  editProfileId,
  setEditProfileId,
  editReasoningEffort,
  setEditReasoningEffort,
  availableModels,
  defaultModelId,
  editableEffortLevels,
}: ModelEffortEditorProps) {
  const list = useRef<ScrollView>(null);
  const content = useRef<View>(null);
  const chosen = useRef<View>(null);
  const hasShownChosen = useRef(editProfileId === null);
  // The rows of a long list follow one after another.
  const showChosen = () => {
    if (hasShownChosen.current || !content.current || !chosen.current) return;
    hasShownChosen.current = true;
    chosen.current.measureLayout(content.current, (_x, y, _width, height) =>
      // The next row shows as well, so that one sees that the list goes on.
      list.current?.scrollTo({ y: y + 2 * height - LIST_MAX_HEIGHT, animated: false }),
    );
  };
  return (
    <>
      <FormField label={t('settingsScheduledTasks.model')}>
        {availableModels.length === 0 ? (
          <Text style={styles.inherited}>{t('settingsScheduledTasks.inheritedModel')}</Text>
        ) : (
          <ScrollView
            ref={list}
            nestedScrollEnabled
            onContentSizeChange={showChosen}
            style={styles.models}
            testID="task-models"
          >
            <View ref={content}>
              <LlmProfileList
                variant="modal"
                machineId={machineId}
                models={availableModels}
                selectedModelId={editProfileId ?? undefined}
                selectedRowRef={chosen}
                defaultModelId={defaultModelId}
                onModelChange={setEditProfileId}
              />
            </View>
          </ScrollView>
        )}
      </FormField>
      <View style={styles.effort}>
        <EffortSelector
          title={t('settingsScheduledTasks.effort')}
          value={editReasoningEffort}
          onChange={setEditReasoningEffort}
          availableLevels={editableEffortLevels}
          testIdPrefix="task-effort"
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  inherited: { ...ui.type.body, color: theme.colors.textSecondary },
  // A group of rows is inset, unlike the fields of the form.
  effort: { marginHorizontal: -ui.space[4] },
  models: {
    maxHeight: LIST_MAX_HEIGHT,
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
  },
}));
