/** The buttons that host plugins and the user have added to a conversation's header. */
import { useState } from 'react';
import { type ColorValue, ScrollView } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { useSlotItems } from '@/hooks/useSlotItems';
import { type OpenSlotItem, SlotItemTarget } from './SlotItemTarget';

type UserHeaderActionsProps = {
  tint: ColorValue;
  machineId: string | null;
  sessionId?: string;
  workdir?: string;
};

export function UserHeaderActions({ tint, machineId, sessionId, workdir }: UserHeaderActionsProps) {
  const items = useSlotItems('chat-header-action', machineId, workdir);
  const [opened, setOpened] = useState<OpenSlotItem | null>(null);
  return (
    <>
      {items.length > 0 && (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.buttons}>
          {items.map((item) => (
            <IconButton
              key={item.key}
              icon={namedIcon(item.entry.icon, 'apps-outline')}
              size={20}
              color={tint}
              label={item.entry.title}
              onPress={() => setOpened({ item, context: { sessionId } })}
              style={styles.button}
              testID={`chat-header-${item.key}`}
            />
          ))}
        </ScrollView>
      )}
      {opened && <SlotItemTarget open={opened} machineId={machineId} onClose={() => setOpened(null)} />}
    </>
  );
}

const styles = StyleSheet.create({
  // However many buttons there are, the title and the app's own buttons keep their place.
  buttons: { flexGrow: 0, maxWidth: '35%' },
  button: { width: 36, height: 40 },
});
