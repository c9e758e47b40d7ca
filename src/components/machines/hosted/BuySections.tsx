/** The sections of the form for renting a machine. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CheckboxRow } from '@/components/ui/CheckboxRow';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { TextField } from '@/components/ui/FormField';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { SettingsSection } from '@/components/ui/page/SettingsPage';
import { FailureText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { hostedSiteDomain } from '@/config/siteSettings';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { BUILTIN_HOST_PLUGINS } from '@/sync/hostPlugins/builtinHostPlugins';
import { machineListHostPluginsWithCatalog } from '@/sync/hostPlugins/machinePlugins';
import type { SiteRegion } from '@/sync/machines/hostedMachines';
import {
  formatPlanSpec,
  formatTraffic,
  type HostPlan,
  termDiscountPercentOff,
} from '@/sync/machines/hostedPlans';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { HOSTED_TERM_MONTHS, type PurchaseFigures } from './hostedPurchase';
import { describeRegionPlatformSupport, pluginTitleMap, type RegionPlatformSupport } from './regionSupport';
import type { PrefixCheck } from './usePrefixCheck';

const DAYS_OF_MONTH = 30;

export function BuyRegionSection({
  regions,
  regionId,
  onSelect,
}: {
  regions: readonly SiteRegion[];
  regionId: string | null;
  onSelect: (regionId: string) => void;
}) {
  const machineId = useLocalMachineId();
  const { data: list } = useKeyedLoad(machineId, (id) =>
    machineListHostPluginsWithCatalog(id, undefined, { refreshPackageIndexes: false }),
  );
  const plugins = list?.plugins ?? BUILTIN_HOST_PLUGINS;
  const support = describeRegionPlatformSupport(regions, pluginTitleMap(plugins));
  return (
    <SettingsSection title={t('i18nSettings.chooseRegion')}>
      {regions.map((region) => (
        <ChoiceCard
          key={region.regionId}
          title={region.label || region.regionId}
          lines={[region.tagline]}
          isSelected={region.regionId === regionId}
          onPress={() => onSelect(region.regionId)}
          testID={`hosted-region-${region.regionId}`}
        />
      ))}
      <Text style={styles.note}>{regionNote(support)}</Text>
    </SettingsSection>
  );
}

function regionNote(support: RegionPlatformSupport | null): string {
  const separator = t('hostedRegions.listSeparator');
  const notes = [t('hostedRegions.permanent')];
  if (!support) notes.push(t('hostedRegions.platformSupportUnknown'));
  for (const { platforms, regions } of support?.restricted ?? []) {
    notes.push(
      t('hostedRegions.supportedOnlyIn', {
        platforms: platforms.join(separator),
        regions: regions.join(separator),
      }),
    );
  }
  if (support?.universal.length) {
    notes.push(t('hostedRegions.supportedEverywhere', { platforms: support.universal.join(separator) }));
  }
  return t('common.sentences', { labels: notes });
}

export function BuyPlanSection({
  plans,
  selected,
  billed,
  onSelect,
}: {
  plans: readonly HostPlan[];
  selected: HostPlan | undefined;
  billed: boolean;
  onSelect: (planId: string) => void;
}) {
  const { colors } = useUnistyles().theme;
  const traffic = selected?.trafficGiB;
  return (
    <SettingsSection title={t('i18nSettings.chooseConfiguration')}>
      {plans.length === 0 && <Text style={styles.note}>{t('i18nSettings.noConfigurationsAvailable')}</Text>}
      {plans.map((plan) => (
        <ChoiceCard
          key={plan.planId}
          title={plan.label || formatPlanSpec(plan)}
          lines={[plan.tagline, planFacts(plan)]}
          isSelected={plan === selected}
          onPress={() => onSelect(plan.planId)}
          testID={`hosted-plan-${plan.planId}`}
        >
          {billed ? (
            <View style={styles.price}>
              <Text style={styles.priceYuan}>¥{plan.priceYuanPerMonth}</Text>
              <Text style={styles.note}>{t('i18nSettings.perMonth')}</Text>
            </View>
          ) : (
            <Icon
              name={plan === selected ? 'checkmark-circle' : 'ellipse-outline'}
              size={ui.space[5]}
              color={colors.text}
            />
          )}
        </ChoiceCard>
      ))}
      {billed && !!traffic && (
        <Text style={styles.note}>
          {t('i18nSettings.trafficIncluded', { total: traffic, daily: Math.round(traffic / DAYS_OF_MONTH) })}
        </Text>
      )}
    </SettingsSection>
  );
}

function planFacts(plan: HostPlan): string {
  const { bandwidthMbps, trafficGiB } = plan;
  return [
    formatPlanSpec(plan),
    bandwidthMbps > 0 && `${bandwidthMbps} Mbps`,
    trafficGiB && formatTraffic(trafficGiB),
  ]
    .filter(Boolean)
    .join(' · ');
}

export function BuyTermSection({
  plan,
  months,
  onSelect,
}: {
  plan: HostPlan | undefined;
  months: number;
  onSelect: (months: number) => void;
}) {
  const label = (count: number) => {
    const percent = plan ? termDiscountPercentOff(plan, count) : 0;
    return percent > 0
      ? t('i18nSettings.discountTerm', { count, percent })
      : t('i18nSettings.months', { count });
  };
  return (
    <SettingsSection title={t('i18nSettings.subscriptionTerm')}>
      <View style={styles.pills}>
        {HOSTED_TERM_MONTHS.map((count) => (
          <ChoicePill
            key={count}
            label={label(count)}
            selected={count === months}
            onPress={() => onSelect(count)}
            testID={`hosted-term-${count}`}
          />
        ))}
      </View>
    </SettingsSection>
  );
}

export function BuyPrefixSection({
  prefix,
  check,
  isPrivateDeployment,
  onChange,
}: {
  prefix: string;
  check: PrefixCheck;
  isPrivateDeployment: boolean;
  onChange: (text: string) => void;
}) {
  const title = isPrivateDeployment ? t('i18nSettings.siteIdentifier') : t('i18nSettings.siteAddress');
  return (
    <SettingsSection title={title}>
      <View style={styles.address}>
        <TextField
          accessibilityLabel={title}
          value={prefix}
          onChangeText={onChange}
          placeholder={t('i18nSettings.siteNameExample')}
          autoCapitalize="none"
          autoCorrect={false}
          spellCheck={false}
          error={check.kind === 'bad'}
          containerStyle={styles.prefix}
          testID="hosted-prefix"
        />
        {!isPrivateDeployment && <Text style={styles.domain}>.{hostedSiteDomain}</Text>}
      </View>
      <PrefixState check={check} />
      <Text style={styles.note}>
        {isPrivateDeployment
          ? t('i18nSettings.theSiteIdentifierCannotBeTheAddressAndHTTPS')
          : t('i18nSettings.theSiteAddressIsPermanentBreakAllExistingLinks')}
      </Text>
    </SettingsSection>
  );
}

function PrefixState({ check }: { check: PrefixCheck }) {
  switch (check.kind) {
    case 'idle':
      return null;
    case 'checking':
      return <Text style={styles.note}>{t('i18nSettings.checking')}</Text>;
    case 'ok':
      return <Text style={[styles.note, styles.available]}>{t('i18nSettings.available')}</Text>;
    case 'bad':
      return <FailureText>{check.reason || t(check.reasonKey)}</FailureText>;
  }
}

export function BuySummarySection({
  plan,
  months,
  figures,
  balance,
  billed,
  accepted,
  onAccept,
  canSubmit,
  submitting,
  onSubmit,
}: {
  plan: HostPlan | undefined;
  months: number;
  figures: PurchaseFigures;
  balance: number | null;
  billed: boolean;
  accepted: boolean;
  onAccept: (accepted: boolean) => void;
  canSubmit: boolean;
  submitting: boolean;
  onSubmit: () => void;
}) {
  const amount = formatNumber(figures.total, 2);
  const offer = billed ? t('i18nSettings.createAmount', { amount }) : t('i18nSettings.confirmNewSite');
  return (
    <>
      {billed && (
        <Surface tone="grouped" style={styles.summary}>
          <View style={styles.total}>
            <Text style={styles.totalLabel}>{t('i18nSettings.total')}</Text>
            <Text style={styles.totalYuan} testID="hosted-total">
              ¥{amount}
            </Text>
          </View>
          {plan && figures.saving > 0 && (
            <View style={styles.total}>
              <Text style={[styles.note, styles.struck]}>
                {t('i18nSettings.listPrice', { amount: formatNumber(figures.list, 2) })}
              </Text>
              <Text style={[styles.note, styles.saving]}>
                {t('i18nSettings.savedPrice', {
                  amount: formatNumber(figures.saving, 2),
                  percent: termDiscountPercentOff(plan, months),
                })}
              </Text>
            </View>
          )}
          {balance !== null && figures.balanceAfter !== null && (
            <View style={styles.total}>
              <Text style={styles.note}>
                {t('i18nSettings.balanceNow', { amount: formatNumber(balance, 2) })}
              </Text>
              <Text
                style={[styles.note, figures.insufficient && styles.insufficient]}
                testID="hosted-balance-after"
              >
                {t('i18nSettings.balanceAfter', { amount: formatNumber(figures.balanceAfter, 2) })}
              </Text>
            </View>
          )}
          {figures.insufficient && (
            <FailureText>
              {t('i18nSettings.insufficientBalancePleaseTopUpDoesNotAllowOverdrafts')}
            </FailureText>
          )}
          <CheckboxRow
            label={t('i18nSettings.iUnderstandThatPurchasesAreReturnedToMyBalance')}
            checked={accepted}
            onChange={onAccept}
            testID="hosted-accept"
          />
        </Surface>
      )}
      <Button
        label={submitting ? t('i18nSettings.provisioning') : offer}
        size="large"
        disabled={!canSubmit}
        loading={submitting}
        onPress={onSubmit}
        testID="hosted-submit"
      />
      <Text style={[styles.note, styles.closing]}>
        {billed
          ? t('i18nSettings.siteHostingIsEnabledAutomaticallyRenewingRestoresServiceImmediately')
          : t('i18nSettings.siteHostingIsEnabledAutomaticallyAndDoNotExpire')}
      </Text>
    </>
  );
}

function ChoiceCard({
  title,
  lines,
  isSelected,
  onPress,
  children,
  testID,
}: {
  title: string;
  lines: (string | undefined)[];
  isSelected: boolean;
  onPress: () => void;
  children?: ReactNode;
  testID: string;
}) {
  return (
    <PlainPressable
      role="radio"
      aria-checked={isSelected}
      feedback="fill"
      onPress={onPress}
      style={[styles.choice, isSelected && styles.chosen]}
      testID={testID}
    >
      <View style={styles.words}>
        <Text style={styles.choiceTitle}>{title}</Text>
        {lines.filter(Boolean).map((line) => (
          <Text key={line} style={styles.note}>
            {line}
          </Text>
        ))}
      </View>
      {children}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  note: { ...ui.type.secondary, color: theme.colors.textSecondary, flexShrink: 1 },
  saving: { color: theme.colors.text },
  available: { color: theme.colors.ink.success },
  insufficient: { color: theme.colors.ink.warningCritical },
  struck: { textDecorationLine: 'line-through' },
  choice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    borderWidth: 1,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.groupped.card,
  },
  chosen: { borderColor: theme.colors.text },
  words: { flex: 1, minWidth: 0 },
  choiceTitle: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  price: { alignItems: 'flex-end' },
  priceYuan: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  pills: { flexDirection: 'row', flexWrap: 'wrap', columnGap: ui.space[2], rowGap: ui.space[3] },
  address: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  prefix: { flex: 1, width: 'auto' },
  domain: { ...ui.type.body, color: theme.colors.textSecondary },
  summary: { gap: ui.space[2], marginBottom: ui.space[4] },
  total: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: ui.space[3],
  },
  totalLabel: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  totalYuan: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text },
  closing: { marginTop: ui.space[4] },
}));
