/** A task with the model that it uses, a menu to change that, and the reason for the current choice. */
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { Text } from '@/components/ui/Text';
import { TextSlots } from '@/components/ui/TextSlots';
import { ownModelsAllowed } from '@/config/editionFeatures';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import type { ModelSource, ModelSourcesData } from '@/sync/models/modelSources';
import { sourceQuota } from '@/sync/models/sourceQuota';
import {
  type EffectiveModel,
  effectiveFor,
  menuGroups,
  pickValue,
  type UsageRowKey,
} from '@/sync/models/usageRows';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { MenuGroupSection } from '../MenuGroupSection';
import type { MediaRowKey, ModelSettingsActions } from './ModelSettingsV4';
import { autoOverride, USAGE_ROW_TEXTS } from './usageRowTexts';

const MENU_WIDTH = 360;
const MENU_HEIGHT = 440;
const SELECT_MAX_WIDTH = 280;

type RowProps = {
  row: UsageRowKey;
  data: ModelSourcesData;
  sources: readonly ModelSource[];
};

export function UsageRow({
  row,
  data,
  sources,
  busy,
  actions,
  onShowSource,
}: RowProps & {
  busy: boolean;
  actions: Pick<ModelSettingsActions, 'onPick' | 'onOwnEndpoint'>;
  onShowSource: (sourceKey: string) => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const anchor = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const effective = effectiveFor(data, sources, row);
  const { title, description, rule } = USAGE_ROW_TEXTS[row];
  const chosen = effective?.manual ? effective.model : null;
  const shown = chosen ? nameOf(chosen) : t('modelV4.autoRecommended');
  const close = () => setOpen(false);
  // The rules speak of the user's own keys and the balance.
  const explainsChoice = ownModelsAllowed() && moneySurfaceVisible();

  return (
    <View style={styles.row} testID={`model-usage-${row}`}>
      <View style={styles.head}>
        <View style={styles.words}>
          <Text style={styles.title}>{t(title)}</Text>
          <Text style={styles.note}>{t(description)}</Text>
        </View>
        <PlainPressable
          ref={anchor}
          aria-expanded={isOpen}
          accessibilityLabel={t('common.labelled', { label: t(title), value: shown })}
          disabled={busy}
          feedback="fill"
          onPress={() => setOpen(!isOpen)}
          style={[styles.select, isOpen && styles.openSelect]}
          testID={`model-usage-select-${row}`}
        >
          <Text numberOfLines={1} style={styles.selectText}>
            {shown}
          </Text>
          <Icon name="chevron-down" size={16} color={textSecondary} />
        </PlainPressable>
      </View>
      <View style={styles.rule}>
        <Text style={styles.note}>
          {chosen ? (
            <>
              <Strong>{t('modelV4.manual')}</Strong>
              {' → '}
              <Description effective={effective} onShowSource={onShowSource} />
              {' · '}
              <InlineLink
                label={t('modelV4.restoreAuto')}
                onPress={() => !busy && actions.onPick(row, null)}
                testID={`model-usage-restore-${row}`}
              />
            </>
          ) : (
            <TextSlots
              text={t('common.labelled', {
                label: '{auto}',
                value: `${explainsChoice ? `${t(rule)} → ` : ''}${effective ? t('modelV4.nowIs', { model: '{model}' }) : '{model}'}`,
              })}
              slots={{
                auto: <Strong>{t('modelV4.auto')}</Strong>,
                model: <Description effective={effective} onShowSource={onShowSource} />,
              }}
            />
          )}
        </Text>
      </View>
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={close}
        width={MENU_WIDTH}
        maxHeight={MENU_HEIGHT}
        placement="bottom-end"
        testID={`model-usage-menu-${row}`}
      >
        <UsageMenu
          row={row}
          data={data}
          sources={sources}
          effective={effective}
          onPick={(value) => {
            close();
            actions.onPick(row, value);
          }}
          onOwnEndpoint={
            actions.onOwnEndpoint &&
            ((mediaRow) => {
              close();
              actions.onOwnEndpoint?.(mediaRow);
            })
          }
        />
      </FloatingPopover>
    </View>
  );
}

function UsageMenu({
  row,
  data,
  sources,
  effective,
  onPick,
  onOwnEndpoint,
}: RowProps & {
  effective: EffectiveModel | null;
  onPick: (value: string | null) => void;
  onOwnEndpoint?: (row: MediaRowKey) => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const isManual = effective?.manual === true;
  const automatic = isManual ? effectiveFor(autoOverride(data, row), sources, row) : effective;
  const groups = menuGroups(sources, row);
  return (
    <View style={popoverListStyles.list}>
      <View role="radiogroup" aria-label={t(USAGE_ROW_TEXTS[row].title)}>
        <MenuRow
          label={t('modelV4.autoRecommended')}
          hint={
            automatic
              ? t('modelV4.autoNow', { model: `${nameOf(automatic.model)} · ${automatic.source.title}` })
              : t('modelV4.autoNone')
          }
          checked={!isManual}
          onPress={() => onPick(null)}
          testID={`model-pick-${row}-auto`}
        />
        {groups.map(({ source, models }) => {
          const isChosen = (key: string) => isManual && key === effective.model.key;
          return (
            <MenuGroupSection
              key={source.key}
              title={source.title}
              count={models.length}
              holdsCurrent={models.some(({ key }) => isChosen(key))}
              quotaLine={sourceQuota(source, data, textSecondary)}
              testID={`model-pick-${row}-source-${source.key}`}
            >
              {models.map((model) => (
                <MenuRow
                  key={model.key}
                  label={nameOf(model)}
                  hint={model.note ?? undefined}
                  checked={isChosen(model.key)}
                  disabled={!source.usable || !model.available}
                  onPress={() => {
                    const value = pickValue(row, model);
                    if (value !== null) onPick(value);
                  }}
                  testID={`model-pick-${row}-${model.key}`}
                />
              ))}
            </MenuGroupSection>
          );
        })}
        {groups.length === 0 && <Text style={[styles.note, styles.none]}>{t('modelV4.noCapable')}</Text>}
      </View>
      {onOwnEndpoint && row !== 'chat' && row !== 'light' && (
        <>
          <View style={popoverListStyles.divider} />
          <MenuRow
            icon="add"
            label={t('modelV4.ownEndpoint')}
            onPress={() => onOwnEndpoint(row)}
            testID={`model-own-endpoint-${row}`}
          />
        </>
      )}
    </View>
  );
}

/** Shows the model and its source. */
function Description({
  effective,
  onShowSource,
}: {
  effective: EffectiveModel | null;
  onShowSource: (sourceKey: string) => void;
}) {
  if (!effective) return <Text style={styles.missing}>{t('modelV4.noModel')}</Text>;
  const { model, source, viaChat, viaChatFallback } = effective;
  const reason = viaChat ? 'modelV4.viaChat' : viaChatFallback ? 'modelV4.viaChatFallback' : null;
  const note = reason
    ? t('modelV4.fromWithReason', { reason: t(reason), source: '{source}' })
    : t('modelV4.from', { source: '{source}' });
  return (
    <TextSlots
      text={t('common.withNote', { text: '{model}', note })}
      slots={{
        model: <Strong>{nameOf(model)}</Strong>,
        source: <InlineLink label={source.title} onPress={() => onShowSource(source.key)} />,
      }}
    />
  );
}

function Strong({ children }: { children: ReactNode }) {
  return <Text style={styles.strong}>{children}</Text>;
}

function InlineLink({ label, onPress, testID }: { label: string; onPress: () => void; testID?: string }) {
  // A text can contain only other texts, and browsers don't make these focusable by default.
  const keys = {
    tabIndex: 0 as const,
    onKeyDown: ({ key }: { key: string }) => {
      if (key === 'Enter') onPress();
    },
  };
  return (
    <Text {...keys} role="link" onPress={onPress} style={styles.link} testID={testID}>
      {label}
    </Text>
  );
}

function nameOf({ name, profileId = '' }: EffectiveModel['model']): string {
  return name || profileId;
}

const styles = StyleSheet.create((theme) => ({
  row: { gap: ui.space[3], paddingVertical: ui.space[4] },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[3] },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 200 },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.caption, color: theme.colors.textSecondary },
  select: {
    minHeight: ui.control.default,
    maxWidth: SELECT_MAX_WIDTH,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderWidth: 1,
    borderRadius: ui.radius.control,
    borderColor: theme.colors.divider,
  },
  openSelect: { borderColor: theme.colors.text },
  selectText: { ...ui.type.secondary, flexShrink: 1, color: theme.colors.text },
  rule: {
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHigh,
  },
  strong: { ...semiBoldText(), color: theme.colors.text },
  link: { ...semiBoldText(), color: theme.colors.text, textDecorationLine: 'underline' },
  missing: { ...semiBoldText(), color: theme.colors.ink.warningCritical },
  none: { padding: ui.space[3] },
}));
