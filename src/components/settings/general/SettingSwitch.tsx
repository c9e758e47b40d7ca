/*
 * Draws a settings row whose switch is bound directly to one boolean account setting, so that
 * callers supply only its name, texts and icon.
 */
import { Item } from '@/components/ui/Item';
import type { IconName } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { Switch } from '@/components/ui/Switch';
import type { Settings } from '@/sync/settings/accountSettings';
import { useSettingMutable } from '@/sync/store/settingsHooks';

/** The settings of the account that are either on or off. */
type SwitchableSetting = {
  /**
   * Turns the name of a setting that isn't boolean into never, which disappears from the union.
   * The -? keeps undefined from optional settings out of it.
   */
  [Key in keyof Settings]-?: Settings[Key] extends boolean ? Key : never;
}[keyof Settings];

export type SettingSwitchRow = {
  setting: SwitchableSetting;
  title: string;
  subtitle: string;
  /** Replaces the subtitle while the setting is off. */
  subtitleWhenOff?: string;
  icon: IconName;
};

export function SettingSwitch({ setting, title, subtitle, subtitleWhenOff, icon }: SettingSwitchRow) {
  // One name picks the value, its setter and the test ID, so these can't drift apart.
  const [isOn, setOn] = useSettingMutable(setting);
  return (
    <Item
      title={title}
      subtitle={isOn ? subtitle : (subtitleWhenOff ?? subtitle)}
      icon={<RowIcon name={icon} />}
      rightElement={<Switch value={isOn} onValueChange={setOn} testID={`setting-${setting}`} />}
    />
  );
}
