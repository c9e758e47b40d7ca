/** The rows of grouped lists in all states. */
import { useState } from 'react';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { Switch } from '@/components/ui/Switch';

/**
 * Shows sample list rows in themed groups, from plain titles to icons, states, custom styles and
 * gestures. Two rows are live: the switch flips `isOn`, and the selectable row stores its key in
 * `selected`. The other rows with a press or long press handler get `ignore`, so they take their
 * pressable form while nothing happens. Both states belong to the component and are gone once it
 * unmounts.
 */
const ignore = () => {};

export function ListDemoScreen() {
  // The toggle row has no `onPress`, so this changes through the switch's own `onValueChange` and
  // not by a press on the rest of the row.
  const [isOn, setOn] = useState(false);
  // Holds the key of the selected row, or null at the start. A press stores 'item1', which makes
  // `selected === 'item1'` true; pressing again stores the same value, so the row stays selected
  // until the screen unmounts.
  const [selected, setSelected] = useState<string | null>(null);
  return (
    <ItemList testID="list-demo">
      <ItemGroup title="Basic Items">
        <Item title="Simple Item" />
        <Item
          title="Item with Subtitle"
          subtitle="This is a subtitle that can span multiple lines if needed"
        />
        <Item title="Item with Detail" detail="Detail" />
        <Item title="Clickable Item" onPress={ignore} />
      </ItemGroup>

      <ItemGroup title="With Icons">
        <Item title="Settings" icon={icon('settings-outline', '#007AFF')} onPress={ignore} />
        <Item
          title="Notifications"
          icon={icon('notifications-outline', '#FF9500')}
          detail="5"
          onPress={ignore}
        />
        <Item
          title="Privacy"
          icon={icon('lock-closed-outline', '#34C759')}
          subtitle="Control your privacy settings"
          onPress={ignore}
        />
      </ItemGroup>

      <ItemGroup title="Interactive" footer="These items demonstrate various interactive states and elements">
        <Item
          title="Toggle Switch"
          rightElement={<Switch value={isOn} onValueChange={setOn} />}
          showChevron={false}
        />
        <Item title="Selected Item" selected={selected === 'item1'} onPress={() => setSelected('item1')} />
        <Item title="Loading State" loading onPress={ignore} />
        <Item title="Disabled Item" disabled onPress={ignore} />
        <Item title="Destructive Action" destructive onPress={ignore} />
      </ItemGroup>

      <ItemGroup title="Custom Styling">
        <Item
          title="Custom Colors"
          subtitle="With custom text colors"
          titleStyle={{ color: '#FF3B30' }}
          subtitleStyle={{ color: '#FF9500' }}
          onPress={ignore}
        />
        <Item title="No Divider" showDivider={false} />
        <Item title="Custom Inset" dividerInset={60} />
        <Item title="No Chevron" showChevron={false} onPress={ignore} />
      </ItemGroup>

      <ItemGroup title="Gestures">
        <Item title="Long Press Me" subtitle="Try long pressing this item" onLongPress={ignore} />
        <Item title="Press and Long Press" onPress={ignore} onLongPress={ignore} />
      </ItemGroup>
    </ItemList>
  );
}

/**
 * Fixes the size at 28, so that the icons differ in name and colour alone. A function declaration
 * is hoisted, which lets the component above use it.
 */
function icon(name: IconName, color: string) {
  return <Icon name={name} size={28} color={color} />;
}
