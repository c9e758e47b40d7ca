import { useRef, useState } from 'react';
import { Pressable, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { FileCard } from '@/components/fileCards/FileCard';
import { fileCardSubtitle } from '@/components/fileCards/fileCardText';
import { Button } from '@/components/ui/Button';
import { ContextMenu, type ContextMenuEntry, type ContextMenuItem } from '@/components/ui/menu/contextMenu';
import {
  measureAnchorPoint,
  measureEventOrAnchorPoint,
  useContextMenuTrigger,
} from '@/components/ui/menu/useContextMenuTrigger';
import { StatusDot } from '@/components/ui/StatusDot';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { ControlRow, ControlSection } from './ControlSection';

const FILES = ['Harvest report.pdf', 'seeds.csv', 'watering.ts'];

export function MenuControls() {
  const { colors } = useUnistyles().theme;
  const area = useRef<View>(null);
  const [chosen, setChosen] = useState('');
  const [pinned, setPinned] = useState(false);
  const item = (label: string, look?: Partial<ContextMenuItem>): ContextMenuItem => ({
    key: label.toLowerCase(),
    label,
    onSelect: () => setChosen(label),
    ...look,
  });
  const entries: ContextMenuEntry[] = [
    item('Rename', { icon: 'pencil-outline' }),
    item('Pinned', { checked: pinned, onSelect: () => setPinned(!pinned) }),
    item('Share', { icon: 'share-outline', disabled: true }),
    {
      type: 'submenu',
      key: 'move',
      label: 'Move to',
      icon: 'folder-outline',
      items: [item('Garden'), item('Kitchen')],
    },
    { type: 'separator', key: 'line' },
    item('Delete', { icon: 'trash-outline', destructive: true }),
  ];
  const onContextMenu = useContextMenuTrigger(() => entries);

  return (
    <ControlSection title="Context menus">
      <ControlRow label="at the pointer">
        <Pressable
          ref={area}
          testID="menu-area"
          {...{ onContextMenu }}
          onLongPress={(event) =>
            measureEventOrAnchorPoint(event, area, (point) => ContextMenu.open({ point, entries }))
          }
        >
          <Surface tone="inset" border>
            <Text>Right-click or long-press here</Text>
          </Surface>
        </Pressable>
        <Text testID="menu-answer">{chosen}</Text>
      </ControlRow>
      <ControlRow label="at a button">
        <MenuButton testID="menu-button" label="Actions" entries={entries} />
        <MenuButton
          testID="menu-long"
          label="Thirty entries"
          entries={Array.from({ length: 30 }, (_, index) => item(`Bed ${index + 1}`))}
        />
      </ControlRow>
      <ControlRow label="file cards, with a menu in the desktop host">
        {FILES.map((name) => (
          <FileCard
            key={name}
            name={name}
            subtitle={fileCardSubtitle(name, 15_360)}
            absolutePath={`/garden/${name}`}
            canUseLocalFilesystem
            onOpen={() => setChosen(name)}
            reason="controls-page"
          />
        ))}
      </ControlRow>
      <ControlRow label="status dots">
        <StatusDot color={colors.status.connected} />
        <StatusDot color={colors.status.connecting} size={8} isPulsing />
      </ControlRow>
    </ControlSection>
  );
}

function MenuButton({
  label,
  entries,
  testID,
}: {
  label: string;
  entries: ContextMenuEntry[];
  testID: string;
}) {
  const anchor = useRef<View>(null);
  const open = async () =>
    ContextMenu.open({ point: await measureAnchorPoint(anchor), entries, presentation: 'popover' });
  return (
    <View ref={anchor}>
      <Button label={label} variant="secondary" focusVisibleRing testID={testID} onPress={open} />
    </View>
  );
}
