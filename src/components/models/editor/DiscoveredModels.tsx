/** The models that a provider offers. The user ticks those to add. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { CheckboxRow } from '@/components/ui/CheckboxRow';
import { touchGap, touchSize } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { SearchField } from '@/components/ui/SearchField';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { VirtualList } from '@/components/ui/VirtualList';
import type { DiscoveredGroup } from '@/sync/ops/profiles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import {
  type DiscoveredRow,
  type Discovery,
  discoveredRows,
  effectiveCompressModelId,
  modelsOfGroup,
  tickModels,
  toggleGroup,
} from './discoveredModels';

const LIST_MAX_HEIGHT = 260;
const ROW_HEIGHT = 44;
const CHEVRON_SIZE = 16;
/** With less room beside it, the choice of the summarising model goes below the name. */
const MODEL_NAME_MIN_WIDTH = 180;
const GROUP_NAME_LEFT = ui.space[1] + CHEVRON_SIZE + ui.space[2];

export function DiscoveredModels({
  discovery,
  onChange,
  compressModelId,
  busy,
  onAdd,
}: {
  discovery: Discovery;
  onChange: (change: (discovery: Discovery) => Discovery) => void;
  /** The summarising model of the profile that is being edited. */
  compressModelId: string;
  busy: boolean;
  onAdd: () => void;
}) {
  const { models, tickedIds, search } = discovery;
  const tick = (ids: readonly string[], isTicked: boolean) =>
    onChange((current) => tickModels(current, ids, isTicked));
  const tickAll = (isTicked: boolean) =>
    tick(
      models.map(({ id }) => id),
      isTicked,
    );
  const choosesCompress = tickedIds.size > 1;
  const compressId = choosesCompress ? effectiveCompressModelId(discovery, compressModelId) : null;

  const rows = discoveredRows(discovery);
  const renderRow = (row: DiscoveredRow) => {
    if (row.kind === 'group') {
      return (
        <GroupHeader
          group={row.group}
          isOpen={row.isOpen}
          tickedCount={row.tickedCount}
          onToggle={() => onChange((current) => toggleGroup(current, row.id))}
          onTick={(isTicked) =>
            tick(
              modelsOfGroup(discovery, row.id).map(({ id }) => id),
              isTicked,
            )
          }
        />
      );
    }
    const { id, name } = row.model;
    const isTicked = tickedIds.has(id);
    return (
      <View style={styles.model}>
        <View style={styles.modelName}>
          <CheckboxRow
            label={`${name || id} · ${id}`}
            checked={isTicked}
            onChange={(isWanted) => tick([id], isWanted)}
            testID={`profile-discovered-model-${id}`}
          />
        </View>
        {choosesCompress && isTicked && (
          <CompressRadio
            isOn={id === compressId}
            onPress={() => onChange((current) => ({ ...current, compressChoice: id }))}
            testID={`profile-import-compress-${id}`}
          />
        )}
      </View>
    );
  };

  return (
    <Surface tone="muted" border padding={3} style={styles.panel}>
      <SearchField
        value={search}
        onChangeText={(text) => onChange((current) => ({ ...current, search: text }))}
        found={rows.filter(({ kind }) => kind === 'model').length}
        placeholder={t('settingsSweep.searchModels')}
        autoCapitalize="none"
        autoCorrect={false}
        testID="profile-discovered-model-search"
      />
      <View style={[styles.row, styles.flush]}>
        <Button
          variant="ghost"
          size="compact"
          label={t('profiles.import.selectAll')}
          onPress={() => tickAll(true)}
          testID="profile-discovered-model-select-all"
        />
        <Button
          variant="ghost"
          size="compact"
          label={t('profiles.import.deselectAll')}
          onPress={() => tickAll(false)}
          testID="profile-discovered-model-deselect-all"
        />
      </View>
      {choosesCompress && (
        <Text style={styles.title} testID="profile-import-compress-model">
          {t('settingsSweep.groupCompressModelTitle')}
        </Text>
      )}
      <VirtualList
        rows={rows}
        keyOf={({ kind, id }) => `${kind} ${id}`}
        kindOf={({ kind }) => kind}
        renderRow={renderRow}
        estimatedRowHeight={ROW_HEIGHT}
        maxHeight={LIST_MAX_HEIGHT}
        testID="profile-discovered-model-list"
      />
      {choosesCompress && (
        <Text style={styles.hint} testID="profile-import-compress-hint">
          {t('settingsSweep.groupCompressModelHint')}
        </Text>
      )}
      <Button
        label={t('settingsSweep.addSelected', { count: tickedIds.size })}
        disabled={tickedIds.size === 0}
        loading={busy}
        onPress={onAdd}
        testID="profile-add-selected-models"
      />
    </Surface>
  );
}

function GroupHeader({
  group: { id, auto, description, modelCount, ratio },
  isOpen,
  tickedCount,
  onToggle,
  onTick,
}: {
  group: DiscoveredGroup;
  isOpen: boolean;
  tickedCount: number;
  onToggle: () => void;
  onTick: (isTicked: boolean) => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const count =
    tickedCount > 0 ? `${tickedCount}/${modelCount}` : t('settingsSweep.modelCount', { count: modelCount });
  return (
    <View>
      <PlainPressable
        aria-expanded={isOpen}
        feedback="fill"
        onPress={onToggle}
        style={styles.group}
        testID={`profile-discovered-group-${id}`}
      >
        <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={CHEVRON_SIZE} color={textSecondary} />
        <View style={styles.grow}>
          <Text numberOfLines={1} style={styles.groupName}>
            {id}
            {auto && <Text style={styles.hint}>{`  ${t('settingsSweep.autoRoute')}`}</Text>}
          </Text>
          {!!description && (
            <Text numberOfLines={1} style={styles.hint}>
              {description}
            </Text>
          )}
        </View>
        <Text style={styles.hint}>{ratio === undefined ? count : `${count} · ${ratio}x`}</Text>
      </PlainPressable>
      <View style={[styles.row, styles.underName]}>
        <Button
          variant="ghost"
          size="compact"
          label={t('settingsSweep.selectGroup')}
          onPress={() => onTick(true)}
          testID={`profile-discovered-group-select-${id}`}
        />
        {tickedCount > 0 && (
          <Button
            variant="ghost"
            size="compact"
            label={t('settingsSweep.deselectGroup')}
            onPress={() => onTick(false)}
            testID={`profile-discovered-group-deselect-${id}`}
          />
        )}
      </View>
    </View>
  );
}

function CompressRadio({ isOn, onPress, testID }: { isOn: boolean; onPress: () => void; testID: string }) {
  const { text, textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable
      role="radio"
      aria-checked={isOn}
      feedback="fill"
      onPress={onPress}
      style={styles.radio}
      testID={testID}
    >
      <Icon
        name={isOn ? 'radio-button-on' : 'radio-button-off'}
        size={16}
        color={isOn ? text : textSecondary}
      />
      <Text style={[styles.hint, isOn && styles.chosen]}>
        {t(isOn ? 'settingsSweep.groupCompressModelOn' : 'settingsSweep.groupCompressModelSet')}
      </Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: { gap: ui.space[3] },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: touchGap(ui.control.compact, ui.space[1]) },
  // Aligns the label of the borderless button with the texts around it.
  flush: { marginLeft: -buttonTextInset('compact') },
  underName: { marginLeft: GROUP_NAME_LEFT - buttonTextInset('compact') },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary },
  chosen: { ...semiBoldText(), color: theme.colors.text },
  model: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: ui.space[2],
    paddingLeft: ui.space[1],
  },
  modelName: { flexGrow: 1, flexShrink: 1, flexBasis: MODEL_NAME_MIN_WIDTH },
  grow: { flex: 1, minWidth: 0 },
  radio: {
    minHeight: ui.control.compact,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
  },
  group: {
    minHeight: touchSize(ui.control.default),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[1],
    borderRadius: ui.radius.control,
  },
  groupName: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
}));
