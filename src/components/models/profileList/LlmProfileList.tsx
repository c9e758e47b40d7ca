/**
 * A list of a machine's models, from which the user chooses one. It is divided into sections, each with its
 * remaining quota.
 */
import { type Ref, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GrowingRows } from '@/components/ui/GrowingRows';
import { Text } from '@/components/ui/Text';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { useVendorQuotas } from '@/hooks/useVendorQuotas';
import type { ModelCatalogIssue } from '@/sync/models/managedCatalogue';
import { readsVendorQuota } from '@/sync/models/modelSources';
import {
  followSections,
  type ListedModel,
  type ModelSection,
  modelSections,
  sectionQuota,
} from '@/sync/models/pickerGroups';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { frontendLog } from '@/utils/tauri';
import { useSubscriptionSignIn } from '../useSubscriptionSignIn';
import { ChatGPTSignInRow } from './ChatGPTSignInRow';
import { ManagedBalanceLabel } from './ManagedBalanceLabel';
import { ModelCatalogIssueNotice } from './ModelCatalogIssueNotice';
import { ProfileRow, ProfileSectionHeader } from './ProfileRow';

const LOGGED_MODELS = 20;

export type LlmProfileListProps = {
  /** This device by default. */
  machineId?: string | null;
  models: readonly ListedModel[];
  selectedModelId?: string;
  selectedRowRef?: Ref<View>;
  /** This model is marked with a star. */
  defaultModelId?: string;
  /** Also called when the selected model is pressed again. */
  onModelChange?: (modelId: string) => void;
  /** "modal" shows the vendors' logos. */
  variant?: 'inline' | 'modal';
  catalogIssues?: readonly ModelCatalogIssue[];
  /** Replaces the list's own sign-in, for a caller that has to show the new models afterwards. */
  onConnectChatGPT?: () => Promise<void>;
  connectingChatGPT?: boolean;
};

export function LlmProfileList({
  machineId,
  models,
  selectedModelId,
  selectedRowRef,
  defaultModelId,
  onModelChange,
  variant = 'inline',
  catalogIssues = [],
  onConnectChatGPT,
  connectingChatGPT = false,
}: LlmProfileListProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  const localMachineId = useLocalMachineId();
  const ownerId = machineId === undefined ? localMachineId : machineId;
  const { quotas, notice } = useProfileListQuota(ownerId, models.some(readsVendorQuota));
  const { signIn, isSigningIn } = useSubscriptionSignIn(ownerId);

  const sections = modelSections(models);
  const [previousFolds, setFolds] = useState(() => followSections(null, sections, selectedModelId));
  const folds = followSections(previousFolds, sections, selectedModelId);
  if (folds !== previousFolds) setFolds(folds);
  const toggle = (key: string) =>
    setFolds({ ...folds, folded: new Map(folds.folded).set(key, !folds.folded.get(key)) });

  const report = reportOf({ variant, models, sections, selectedModelId, defaultModelId });
  useEffect(() => frontendLog(`[LlmProfileList] ${report}`), [report]);

  const hasChatGPT = sections.some(({ key }) => key === 'subscription:codex');
  const connect = onConnectChatGPT ?? signIn;
  // The component is mounted before the models load, because its state must exist by then: it keeps sections
  // open that grow later.
  if (models.length === 0) return null;
  return (
    <View style={styles.list(variant === 'modal')}>
      <ModelCatalogIssueNotice issues={catalogIssues} />
      {notice && (
        <Text style={styles.notice} testID="profile-picker-quota-error">
          {notice}
        </Text>
      )}
      <View role="radiogroup" style={styles.list(variant === 'modal')}>
        {sections.map((section) => {
          const { key, kind, title, models: listed } = section;
          const isOpen = !folds.folded.get(key);
          return (
            <View key={key}>
              <ProfileSectionHeader
                title={title}
                count={listed.length}
                quota={sectionQuota(section, quotas, textSecondary)}
                isOpen={isOpen}
                onPress={() => toggle(key)}
                testID={`profile-picker-section-${key}`}
              />
              {kind === 'paid' && moneySurfaceVisible() && <ManagedBalanceLabel />}
              {isOpen && (
                <GrowingRows>
                  {listed.map((model) => (
                    <ProfileRow
                      key={model.id}
                      ref={model.id === selectedModelId ? selectedRowRef : undefined}
                      model={model}
                      isSelected={model.id === selectedModelId}
                      isDefault={model.id === defaultModelId}
                      variant={variant}
                      onChoose={onModelChange}
                    />
                  ))}
                </GrowingRows>
              )}
            </View>
          );
        })}
      </View>
      {!hasChatGPT && connect && (
        <ChatGPTSignInRow isBusy={connectingChatGPT || isSigningIn} onPress={() => void connect()} />
      )}
    </View>
  );
}

/** Returns the quotas that a machine has read, with a notice if they may be out of date. */
function useProfileListQuota(machineId: string | null, hasQuota: boolean) {
  const { quotas, error } = useVendorQuotas(machineId, hasQuota);
  const failure = machineId
    ? error && t('i18nSettings.couldNotRefreshSubscriptionQuotaDataMayBeDelayed')
    : t('i18nSettings.theQuotaOwnerMachineIsQuotaCannotBeRead');
  return { quotas, notice: hasQuota ? failure : null };
}

function reportOf({
  variant,
  models,
  sections,
  selectedModelId = null,
  defaultModelId = null,
}: {
  variant: string;
  models: readonly ListedModel[];
  sections: readonly ModelSection[];
  selectedModelId: string | null | undefined;
  defaultModelId: string | null | undefined;
}): string {
  const ofKind = (...kinds: ModelSection['kind'][]) => sections.filter(({ kind }) => kinds.includes(kind));
  const count = (...kinds: ModelSection['kind'][]) =>
    ofKind(...kinds).reduce((sum, section) => sum + section.models.length, 0);
  return JSON.stringify({
    variant,
    total: models.length,
    managedCount: count('free', 'paid', 'pool'),
    byokCount: count('own'),
    freeCount: count('free'),
    paidCount: count('paid'),
    subscriptionGroupCounts: ofKind('subscription').map(({ quotaVendor: vendor, models: { length } }) => ({
      vendor,
      count: length,
    })),
    byokGroupCounts: ofKind('own').map(({ key, title, models: { length } }) => ({
      key,
      title,
      count: length,
    })),
    selectedModelId,
    defaultModelId,
    ids: models.slice(0, LOGGED_MODELS).map(({ id, chat, isProxy, sourceType, pickerGroup, vendor }) => ({
      id,
      model: chat.model,
      isProxy: isProxy === true,
      sourceType: sourceType ?? null,
      pickerGroup: pickerGroup ?? null,
      vendor: vendor ?? null,
    })),
  });
}

const styles = StyleSheet.create((theme) => ({
  list: (isModal: boolean) => ({ gap: ui.space[isModal ? 3 : 2] }),
  notice: { ...ui.type.caption, paddingHorizontal: ui.space[3], color: theme.colors.textSecondary },
}));
