import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { Switch } from '@/components/ui/Switch';
import { ControlSection } from './ControlSection';

const CHOICES = ['Light', 'Dark', 'As the system has it'];
const nothing = () => {};

export function ListControls() {
  const { text } = useUnistyles().theme.colors;
  const [on, setOn] = useState(true);
  const [choice, setChoice] = useState('Dark');
  return (
    <ControlSection title="List rows">
      <ItemGroup title="Pressable" footer="A footer says more about the whole group.">
        <Item
          title="Machines"
          subtitle="Your computers and sites"
          icon={<Icon name="desktop-outline" color={text} />}
          onPress={nothing}
          testID="item-machines"
        />
        <Item title="Language" detail="English" onPress={nothing} />
        <Item
          title="A value too long for its row"
          detail="/home/someone/projects/with/a/long/path"
          onPress={nothing}
        />
        <Item title="Inbox" badge="12" onPress={nothing} testID="item-inbox" />
        <Item title="Opens while it waits" loading onPress={nothing} />
        <Item title="Not now" disabled onPress={nothing} />
        <Item title="Delete account" destructive showChevron={false} onPress={nothing} />
      </ItemGroup>
      <ItemGroup title="Choices">
        {CHOICES.map((title) => (
          <Item
            key={title}
            title={title}
            selected={title === choice}
            rightElement={title === choice && <Icon name="checkmark" color={text} />}
            showChevron={false}
            onPress={() => setChoice(title)}
          />
        ))}
      </ItemGroup>
      <ItemGroup>
        <Item
          title="Notifications"
          subtitle="Tell me when an agent has a question"
          rightElement={<Switch value={on} onValueChange={setOn} testID="item-switch" />}
        />
        <Item title="Not allowed" rightElement={<Switch value={on} disabled />} />
        <Item title="Version" detail="1.0.0" copy showChevron={false} testID="item-copy" />
        <Item title="Nothing here" muted />
      </ItemGroup>
    </ControlSection>
  );
}
