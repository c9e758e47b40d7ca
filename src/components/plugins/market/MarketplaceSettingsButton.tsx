/** Opens the settings for the source of one of a machine's catalogues. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import type { MarketConfigEntry, MarketType } from '@/sync/ops/marketsAndAgents';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { type MarketEditorMode, MarketplaceEditorModal } from './MarketplaceEditorModal';
import { marketName, readMarketEntry } from './marketSource';

const MENU_WIDTH = 240;
const SLOP = 6;
const UNKNOWN: MarketConfigEntry | null = null;

export function MarketplaceSettingsButton({
  machineId,
  marketType,
}: {
  machineId?: string;
  marketType: MarketType;
}) {
  const { theme } = useUnistyles();
  const anchor = useRef<View>(null);
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [mode, setMode] = useState<MarketEditorMode | null>(null);
  // While the source can't be read, the menu shows the default and the editor starts empty.
  const source = useKeyedLoad(
    machineId ? ([machineId, marketType] as const) : null,
    (key) => readMarketEntry(...key),
    { initialData: UNKNOWN },
  );
  const name = marketName(marketType);
  const openEditor = (next: MarketEditorMode) => {
    setMenuOpen(false);
    setMode(next);
  };

  return (
    <View ref={anchor} collapsable={false}>
      <PlainPressable
        feedback="fill"
        aria-expanded={isMenuOpen}
        accessibilityLabel={t('skills.marketSettingsTitle', { name })}
        disabled={!machineId}
        hitSlop={SLOP}
        onPress={() => setMenuOpen(!isMenuOpen)}
        style={[
          styles.button,
          isMenuOpen && { backgroundColor: theme.colors.surfacePressed },
          !machineId && styles.disabled,
        ]}
        testID={`market-settings-${marketType}`}
      >
        <Icon name="settings-outline" size={18} color={theme.colors.text} />
      </PlainPressable>
      <FloatingPopover
        visible={isMenuOpen}
        anchorRef={anchor}
        onClose={() => setMenuOpen(false)}
        width={MENU_WIDTH}
        placement="bottom-end"
        testID="market-menu"
      >
        <View style={popoverListStyles.list}>
          <MenuRow
            icon="options-outline"
            label={t('skills.marketMenuSettings')}
            hint={t(source.data?.persisted ? 'skills.marketSourceCustom' : 'skills.marketSourceDefault')}
            onPress={() => openEditor('settings')}
            testID="market-menu-settings"
          />
          <View style={popoverListStyles.divider} />
          <MenuRow
            icon="add-circle-outline"
            label={t('skills.marketMenuAdd', { name })}
            onPress={() => openEditor('add')}
            testID="market-menu-add"
          />
        </View>
      </FloatingPopover>
      {machineId && mode && (
        <MarketplaceEditorModal
          key={`${machineId} ${marketType}`}
          machineId={machineId}
          marketType={marketType}
          mode={mode}
          source={source.data ?? null}
          reload={async () => {
            const saved = await readMarketEntry(machineId, marketType);
            source.update(() => saved);
          }}
          onClose={() => setMode(null)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  button: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
    ...hitArea(SLOP),
  },
  disabled: { opacity: 0.4 },
});
