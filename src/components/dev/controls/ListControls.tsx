import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { ConnectorIcon } from '@/components/inbox/ConnectorIcon';
import { Button } from '@/components/ui/Button';
import { CatalogueGrid } from '@/components/ui/CatalogueGrid';
import { CatalogueRow } from '@/components/ui/CatalogueRow';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { MoreRow } from '@/components/ui/MoreRow';
import { PillBadge } from '@/components/ui/PillBadge';
import { Section } from '@/components/ui/SectionHeading';
import { StatusText } from '@/components/ui/StatusText';
import { Switch } from '@/components/ui/Switch';
import { ControlSection } from './ControlSection';

const CHOICES = ['Light', 'Dark', 'As the system has it'];
const nothing = () => {};

const Tile = () => <ConnectorIcon icon="leaf-outline" color="#16A34A" />;

export function ListControls() {
  const { text } = useUnistyles().theme.colors;
  const [on, setOn] = useState(true);
  const [unfolded, setUnfolded] = useState(true);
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
      <ItemGroup title="Notes">
        <Item title="The gate squeaks" titleEnd="09:05" subtitle="Heard twice this week" onPress={nothing} />
        <Item title="Done" expanded={unfolded} onPress={() => setUnfolded(!unfolded)} />
        {unfolded && <MoreRow label="More notes (12)" onPress={nothing} />}
        {unfolded && <MoreRow label="Could not load more. Try again" failed onPress={nothing} />}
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
      <Section title="Catalogue" hint="Things that can be installed or connected">
        <CatalogueGrid>
          <CatalogueRow
            icon={<Tile />}
            name="Garden calendar"
            badges={<PillBadge label="Store" />}
            text="Puts sowing and harvest into your calendar."
            end={<Button label="Install" variant="secondary" size="compact" onPress={nothing} />}
            onPress={nothing}
          />
          <CatalogueRow
            icon={<Tile />}
            name="Work email"
            text="Email connector"
            end={
              <Button
                label="A label that leaves the name no room"
                variant="secondary"
                size="compact"
                onPress={nothing}
              />
            }
          />
          <CatalogueRow
            icon={<Tile />}
            name="World clock"
            state={<StatusText tone="good">Connected</StatusText>}
            onPress={nothing}
          />
        </CatalogueGrid>
      </Section>
    </ControlSection>
  );
}
