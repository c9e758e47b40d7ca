/** A source of models: whether it works, its remaining quota, its models, and the tasks that use them. */
import { type ReactElement, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { DisclosureRow } from '@/components/ui/DisclosureRow';
import { GrowingRows } from '@/components/ui/GrowingRows';
import type { IconName } from '@/components/ui/icons/Icon';
import { useRevealInPage } from '@/components/ui/page/revealInPage';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { useAction } from '@/hooks/useAction';
import type { ModelCapability, ModelSource, ModelSourcesData, SourceModel } from '@/sync/models/modelSources';
import { sourceQuota } from '@/sync/models/sourceQuota';
import { startsCollapsed, type UsageRowKey } from '@/sync/models/usageRows';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Badge } from '../Badge';
import { QuotaText } from '../quota/QuotaText';
import type { ModelSettingsActions } from './ModelSettingsV4';
import { USAGE_ROW_TEXTS } from './usageRowTexts';

const MENU_WIDTH = 240;
const NAME_MAX_LINES = 3;

const CAPABILITIES: Record<ModelCapability, { icon: IconName; label: TextKey }> = {
  chat: { icon: 'chatbubble-outline', label: 'modelV4.capChat' },
  vision: { icon: 'eye-outline', label: 'modelV4.capVision' },
  image: { icon: 'brush-outline', label: 'modelV4.capImage' },
  video: { icon: 'videocam-outline', label: 'modelV4.capVideo' },
};

export function SourceCard({
  source,
  data,
  uses,
  isHighlighted,
  actions,
}: {
  source: ModelSource;
  data: ModelSourcesData;
  uses: ReadonlyMap<string, readonly UsageRowKey[]>;
  isHighlighted: boolean;
  actions: ModelSettingsActions;
}) {
  const { status, textSecondary } = useUnistyles().theme.colors;
  const card = useRevealInPage(isHighlighted);
  const [isOpen, setOpen] = useState(false);
  const { models, usable, kind } = source;
  const canCollapse = startsCollapsed(models.length, false);
  const shown = canCollapse && !isOpen ? models.filter(({ key }) => usable && uses.has(key)) : models;
  const quota = sourceQuota(source, data, textSecondary);

  return (
    <View ref={card} collapsable={false}>
      <SettingsCard
        style={[styles.card, isHighlighted && styles.highlighted]}
        testID={`model-source-${source.key}`}
      >
        <View style={styles.header}>
          <View style={[styles.avatar, kind === 'managed' && styles.invertedAvatar]}>
            <Text style={[styles.letter, kind === 'managed' && styles.invertedLetter]}>{source.avatar}</Text>
          </View>
          <View style={styles.words}>
            <View style={styles.line}>
              <Text style={styles.title}>{source.title}</Text>
              <Badge label={t(kindText(source))} />
              {quota?.provider && (
                <Text style={styles.note}>{t('quota.providedBy', { name: quota.provider })}</Text>
              )}
            </View>
            <View style={styles.status}>
              <View style={styles.state}>
                <StatusDot color={usable ? status.connected : status.disconnected} />
                <Text style={styles.note}>{sourceStatus(source, data)}</Text>
              </View>
              {quota && (
                <QuotaText color={quota.color} style={semiBoldText()}>
                  {`· ${quota.detailText ?? quota.text}`}
                </QuotaText>
              )}
            </View>
          </View>
          <SourceAction source={source} actions={actions} />
        </View>
        <View>
          <GrowingRows>
            {shown.map(
              (model): ReactElement => (
                <ModelLine
                  key={model.key}
                  source={source}
                  model={model}
                  rows={usable ? uses.get(model.key) : undefined}
                  actions={actions}
                />
              ),
            )}
          </GrowingRows>
          {canCollapse && (
            <View style={styles.divided}>
              <DisclosureRow
                label={
                  isOpen ? t('modelV4.collapseModels') : t('modelV4.expandModels', { count: models.length })
                }
                isOpen={isOpen}
                onPress={() => setOpen(!isOpen)}
                testID={`model-source-toggle-${source.key}`}
              />
            </View>
          )}
        </View>
      </SettingsCard>
    </View>
  );
}

function SourceAction({ source, actions }: { source: ModelSource; actions: ModelSettingsActions }) {
  const { key, kind, usable, profileIds } = source;
  const [profileId] = profileIds;
  switch (kind) {
    case 'subscription':
      return <ManageButton vendorId={key.replace(/^sub-/, '')} onManage={actions.onSubscriptionManage} />;
    case 'managed':
      // A team's quota can only be topped up by the team.
      if (!actions.onManaged || (usable && isTeam(source))) return null;
      return (
        <Button
          size="compact"
          variant={usable ? 'secondary' : 'primary'}
          label={t(usable ? 'modelV4.recharge' : 'modelV4.signIn')}
          onPress={actions.onManaged}
          testID={`model-source-managed-${key}`}
        />
      );
    case 'key':
      return profileId && profileIds.length === 1 ? (
        <EditButton profileId={profileId} name={source.title} onEdit={actions.onEditKey} />
      ) : null;
  }
}

function ManageButton({
  vendorId,
  onManage,
}: {
  vendorId: string;
  onManage: ModelSettingsActions['onSubscriptionManage'];
}) {
  const anchor = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const { run, busy } = useAction();
  const manage = (action: 'recheck' | 'disconnect') => () => {
    setOpen(false);
    void run(() => onManage(vendorId, action));
  };
  return (
    <View ref={anchor} collapsable={false}>
      <Button
        size="compact"
        variant="secondary"
        label={`${t('modelV4.manage')} ▾`}
        loading={busy}
        onPress={() => setOpen(!isOpen)}
        testID={`model-source-manage-${vendorId}`}
      />
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setOpen(false)}
        width={MENU_WIDTH}
        placement="bottom-end"
        testID={`model-source-manage-menu-${vendorId}`}
      >
        <View style={popoverListStyles.list}>
          <MenuRow icon="refresh-outline" label={t('modelV4.recheck')} onPress={manage('recheck')} />
          <MenuRow icon="log-out-outline" label={t('modelV4.disconnect')} onPress={manage('disconnect')} />
        </View>
      </FloatingPopover>
    </View>
  );
}

function EditButton({
  profileId,
  name,
  onEdit,
}: {
  profileId: string;
  name: string;
  onEdit: (profileId: string) => void;
}) {
  const label = t('modelV4.edit');
  return (
    <Button
      size="compact"
      variant="secondary"
      label={label}
      accessibilityLabel={t('common.labelled', { label, value: name })}
      onPress={() => onEdit(profileId)}
      testID={`model-edit-${profileId}`}
    />
  );
}

function ModelLine({
  source: { kind, profileIds, usable },
  model: { name, caps, compress, note, profileId, available },
  rows,
  actions,
}: {
  source: ModelSource;
  model: SourceModel;
  /** The tasks that use the model. */
  rows: readonly UsageRowKey[] | undefined;
  actions: ModelSettingsActions;
}) {
  // The only profile of a card is edited by the button in its header.
  const canEdit = kind === 'key' && !!profileId && profileIds.length > 1;
  return (
    <View style={[styles.divided, styles.model, !(usable && available) && styles.unavailable]}>
      <View style={styles.modelWords}>
        <View style={styles.line}>
          <Text numberOfLines={NAME_MAX_LINES} style={styles.name}>
            {name || profileId}
          </Text>
          {caps.map((capability) => (
            <Badge
              key={capability}
              icon={CAPABILITIES[capability].icon}
              label={t(CAPABILITIES[capability].label)}
            />
          ))}
          {compress && <Badge icon="file-tray-outline" label={t('modelV4.groupCompressBadge')} />}
        </View>
        {!!note && (
          <Text numberOfLines={2} style={styles.note}>
            {note}
          </Text>
        )}
      </View>
      <View style={styles.modelEnd}>
        {canEdit && !compress && (
          <Button
            size="compact"
            variant="ghost"
            label={t('modelV4.setGroupCompress')}
            accessibilityLabel={t('common.labelled', { label: t('modelV4.setGroupCompress'), value: name })}
            action={() => actions.onSetGroupCompress(profileId)}
            testID={`model-compress-${profileId}`}
          />
        )}
        {canEdit && <EditButton profileId={profileId} name={name} onEdit={actions.onEditKey} />}
        {rows ? (
          <View style={styles.inUse}>
            <Text style={styles.inUseText}>
              {t('modelV4.inUse', { rows: rows.map((row) => t(USAGE_ROW_TEXTS[row].title)).join(' · ') })}
            </Text>
          </View>
        ) : (
          <Text style={styles.note}>
            {t(usable && available ? 'modelV4.notUsed' : 'modelV4.unavailable')}
          </Text>
        )}
      </View>
    </View>
  );
}

function isTeam({ kind, key }: ModelSource): boolean {
  return kind === 'managed' && key.startsWith('managed:');
}

function kindText(source: ModelSource): TextKey {
  switch (source.kind) {
    case 'subscription':
      return 'modelV4.kindSubscription';
    case 'managed':
      return isTeam(source) ? 'modelV4.kindTeam' : 'modelV4.kindManaged';
    case 'key':
      return 'modelV4.kindKey';
  }
}

function sourceStatus(source: ModelSource, { profiles }: ModelSourcesData): string {
  const { kind, usable, profileIds } = source;
  if (kind === 'key') {
    const first = profiles.find(({ id }) => id === profileIds[0]);
    return t('modelV4.keyStatus', { masked: first?.chat.api_key_masked || '—' });
  }
  if (!usable) return t('modelV4.signedOutManaged');
  const isBilled = kind === 'managed' && !isTeam(source) && moneySurfaceVisible();
  return t(isBilled ? 'modelV4.managedStatus' : 'modelV4.connected');
}

const styles = StyleSheet.create((theme) => ({
  // The border is always present, so that highlighting the card moves nothing.
  card: { gap: ui.space[3], borderWidth: 2, borderColor: 'transparent' },
  highlighted: { borderColor: theme.colors.text },
  header: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  avatar: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHighest,
  },
  invertedAvatar: { backgroundColor: theme.colors.text },
  letter: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  invertedLetter: { color: theme.colors.groupped.card },
  words: { flex: 1, minWidth: 0, gap: ui.space[1] },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  status: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: ui.space[1] },
  // Keeps the dot beside the words when these wrap.
  state: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: ui.space[1] },
  // A name may be one long word, which wraps only if its text may shrink.
  title: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, minWidth: 0, color: theme.colors.text },
  note: { ...ui.type.caption, flexShrink: 1, minWidth: 0, color: theme.colors.textSecondary },
  divided: {
    paddingVertical: ui.space[2],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  model: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: ui.space[2] },
  modelWords: { flexGrow: 1, flexShrink: 1, flexBasis: 160, gap: ui.space[1] },
  modelEnd: {
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: ui.space[2],
    marginLeft: 'auto',
  },
  name: { ...ui.type.secondary, ...semiBoldText(), flexShrink: 1, minWidth: 0, color: theme.colors.text },
  unavailable: { opacity: 0.55 },
  inUse: {
    flexShrink: 1,
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.text,
  },
  inUseText: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.groupped.card },
}));
