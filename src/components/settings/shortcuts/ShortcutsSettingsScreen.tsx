/** Lists the keyboard shortcuts, with a switch for those that can be turned off. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import { useLocalSettingMutable, useSettingMutable } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { ThemeColors } from '@/theme/themeTypes';
import { semiBoldText } from '@/theme/typography';
import { withMainModifier } from '@/utils/mainModifier';
import {
  groupedShortcutsForPlatform,
  renderShortcutKey,
  type ShortcutCategory,
  type ShortcutDefinition,
} from './shortcutTable';

/**
 * Used as the height and the least width, so a cap with a single sign doesn't get narrower than it
 * is high, while a longer label such as "Esc" can widen it.
 */
const CAP_SIZE = 24;

/**
 * Titles and descriptions are looked up by the ids in the shortcut table, so a new category or
 * shortcut there also needs its texts under the same id. The descriptions pass through
 * withMainModifier, because the name of the main modifier depends on the system.
 */
export function ShortcutsSettingsScreen() {
  const { colors } = useUnistyles().theme;
  // Empty where the app has no shortcuts. The screen then shows a single row that says so, rather
  // than a blank list.
  const categories = groupedShortcutsForPlatform();
  return (
    <ItemList testID="screen-settings-shortcuts">
      {categories.length === 0 && (
        <ItemGroup footer={t('shortcuts.unavailableFooter')}>
          <Item title={t('shortcuts.unavailableTitle')} icon={<RowIcon name="desktop-outline" />} />
        </ItemGroup>
      )}
      {categories.map(({ id, icon, shortcuts }) => (
        <ItemGroup key={id} title={t(`shortcuts.categories.${id}`)}>
          {shortcuts.map((shortcut) => (
            <Item
              key={shortcut.id}
              title={t(`shortcuts.items.${shortcut.id}.title`)}
              subtitle={withMainModifier(t(`shortcuts.items.${shortcut.id}.description`))}
              icon={<RowIcon name={icon} color={categoryColor(id, colors)} />}
              rightElement={<ShortcutControls {...shortcut} />}
              testID={`shortcut-${shortcut.id}`}
            />
          ))}
        </ItemGroup>
      ))}
    </ItemList>
  );
}

/**
 * Shows the keys as caps, followed by a switch if the shortcut has a setting. The key names serve
 * as React keys, so a shortcut can't contain the same key twice. A new setting in the table needs
 * its own line here, or its row appears without a switch.
 */
function ShortcutControls({ keys, setting }: ShortcutDefinition) {
  return (
    <View style={styles.controls}>
      <View style={styles.keys}>
        {keys.map((key) => (
          <View key={key} style={styles.cap}>
            <Text style={styles.capText}>{renderShortcutKey(key)}</Text>
          </View>
        ))}
      </View>
      {setting === 'agentInputEnterToSend' && <EnterToSendSwitch />}
      {setting === 'commandPaletteEnabled' && <CommandPaletteSwitch />}
    </View>
  );
}

/**
 * A component of its own, since the two settings are read through different hooks and a hook can't
 * be called conditionally. The hook therefore runs only in the row that shows this switch.
 */
function EnterToSendSwitch() {
  const [isOn, setOn] = useSettingMutable('agentInputEnterToSend');
  return <Switch value={isOn} onValueChange={setOn} testID="setting-agentInputEnterToSend" />;
}

/**
 * Reads the local settings instead, so its hook differs from the one in EnterToSendSwitch.
 */
function CommandPaletteSwitch() {
  const [isOn, setOn] = useLocalSettingMutable('commandPaletteEnabled');
  return <Switch value={isOn} onValueChange={setOn} testID="setting-commandPaletteEnabled" />;
}

/**
 * Has no default case: the ids are a closed union, so the return type makes the type checker point
 * here when a category is added.
 */
function categoryColor(id: ShortcutCategory['id'], colors: ThemeColors): string {
  switch (id) {
    case 'composer':
      return colors.text;
    case 'session':
      return colors.box.warning.border;
    case 'navigation':
      return colors.textSecondary;
  }
}

const styles = StyleSheet.create((theme) => ({
  controls: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  keys: { flexDirection: 'row', gap: ui.space[1] },
  cap: {
    minWidth: CAP_SIZE,
    height: CAP_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: ui.space[2],
    borderRadius: ui.radius.control,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: theme.colors.accent.subtle,
  },
  capText: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
}));
