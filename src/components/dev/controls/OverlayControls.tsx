import { useRef, useState } from 'react';
import { TextInput, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import type { PopoverPlacement } from '@/components/ui/popover/resolvePopoverPosition';
import { InteractiveSurface, Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { showActionToast, showToast } from '@/components/ui/toast/toast';
import { Modal } from '@/modal';
import { ui } from '@/theme/sizeTokens';
import { ControlRow, ControlSection } from './ControlSection';

const PLACEMENTS = ['bottom-start', 'bottom-end', 'top-start', 'top-end'] as const;
const TONES = ['plain', 'muted', 'inset'] as const;
const FRUITS = ['Apple', 'Blackberry', 'Cherry', 'Damson', 'Elderberry', 'Fig', 'Gooseberry', 'Hawthorn'];

const LONG_TEXT = Array.from(
  { length: 40 },
  (_, index) => `${index + 1}: cp ~/docs/report.txt /backup/`,
).join('\n');

export function OverlayControls() {
  return (
    <>
      <Dialogs />
      <ControlSection title="Popovers and toasts">
        <ControlRow label="popovers">
          {PLACEMENTS.map((placement) => (
            <PopoverButton key={placement} placement={placement} />
          ))}
        </ControlRow>
        <ControlRow label="toasts">
          <Button
            label="Success"
            testID="toast-success"
            onPress={() => showToast({ title: 'Copied', message: 'The address is on the clipboard.' })}
          />
          <Button
            label="Error"
            onPress={() =>
              showToast({ type: 'error', title: 'Not saved', message: 'The computer is offline.' })
            }
          />
          <Button
            label="With an action"
            testID="toast-action"
            onPress={() =>
              showActionToast({
                title: 'The disk is almost full',
                message: 'New conversations may fail to start on this computer.',
                actionLabel: 'Clean up',
                onAction: () => showToast({ title: 'Cleaned up' }),
                testID: 'disk-toast',
              })
            }
          />
          <Button
            label="At the bottom"
            onPress={() => showActionToast({ title: 'Archived', actionLabel: 'Undo', position: 'bottom' })}
          />
        </ControlRow>
        <ControlRow label="surfaces">
          {TONES.map((tone) => (
            <Surface key={tone} tone={tone} border>
              <Text>{tone}</Text>
            </Surface>
          ))}
          <InteractiveSurface onPress={() => showToast({ title: 'Pressed' })} border>
            <Text>Pressable</Text>
          </InteractiveSurface>
        </ControlRow>
      </ControlSection>
    </>
  );
}

function Dialogs() {
  const [answer, setAnswer] = useState('');
  const [open, setOpen] = useState(false);
  const confirm = async () => {
    const confirmed = await Modal.confirm('Delete this conversation?', 'Nobody can bring it back.', {
      confirmText: 'Delete',
      destructive: true,
    });
    setAnswer(confirmed ? 'Deleted' : 'Kept');
  };
  const prompt = async () => {
    const name = await Modal.prompt('Rename the computer', 'This is how it shows in your lists.', {
      defaultValue: 'Workshop',
      confirmText: 'Rename',
    });
    setAnswer(name === null ? 'Not renamed' : `Renamed to ${name}`);
  };
  return (
    <ControlSection title="Dialogs">
      <ControlRow label="from any code">
        <Button
          label="Tell"
          testID="dialog-tell"
          focusVisibleRing
          onPress={() => Modal.alert('The computer is busy', 'It finishes an update. Try again in a minute.')}
        />
        <Button
          label="Tell at length"
          focusVisibleRing
          onPress={() => Modal.alert('The update has failed', LONG_TEXT)}
        />
        <Button
          label="Ask at length"
          focusVisibleRing
          onPress={() => Modal.confirm('Run these commands?', LONG_TEXT, { confirmText: 'Run' })}
        />
        <Button label="Ask for a yes" testID="dialog-confirm" focusVisibleRing onPress={confirm} />
        <Button label="Ask for a text" testID="dialog-prompt" focusVisibleRing onPress={prompt} />
        <Button
          label="Three ways on"
          testID="dialog-three"
          focusVisibleRing
          onPress={() =>
            Modal.alert('Your changes are not saved', undefined, [
              { text: 'Save', onPress: () => setAnswer('Saved') },
              { text: 'Throw away', style: 'destructive', onPress: () => setAnswer('Thrown away') },
              { text: 'Cancel', style: 'cancel', onPress: () => setAnswer('Still editing') },
            ])
          }
        />
        <Text testID="dialog-answer">{answer}</Text>
      </ControlRow>
      <ControlRow label="a card, which is a sheet on phones">
        <Button label="Choose fruit" testID="dialog-card" focusVisibleRing onPress={() => setOpen(true)} />
      </ControlRow>
      <AppModal visible={open} onClose={() => setOpen(false)} avoidKeyboard>
        <AppModalHeader title="Fruit" subtitle="For the breakfast" onClose={() => setOpen(false)} />
        <AppModalBody>
          {FRUITS.map((fruit) => (
            <Item
              key={fruit}
              title={fruit}
              showChevron={false}
              onPress={() => Modal.alert(fruit, 'A good choice.')}
            />
          ))}
          <View style={styles.note}>
            <TextInput placeholder="Something else" />
          </View>
        </AppModalBody>
        <AppModalFooter>
          <ModalButton label="Cancel" variant="secondary" onPress={() => setOpen(false)} />
          <ModalButton label="Done" onPress={() => setOpen(false)} />
        </AppModalFooter>
      </AppModal>
    </ControlSection>
  );
}

function PopoverButton({ placement }: { placement: PopoverPlacement }) {
  const anchor = useRef<View>(null);
  const [open, setOpen] = useState(false);
  return (
    <View ref={anchor}>
      <Button
        label={placement}
        variant="secondary"
        focusVisibleRing
        testID={`popover-${placement}`}
        onPress={() => setOpen(true)}
      />
      <FloatingPopover
        visible={open}
        anchorRef={anchor}
        onClose={() => setOpen(false)}
        placement={placement}
        width={240}
        testID="fruit-popover"
      >
        {FRUITS.slice(0, 5).map((fruit) => (
          <Item key={fruit} title={fruit} showChevron={false} onPress={() => setOpen(false)} />
        ))}
      </FloatingPopover>
    </View>
  );
}

const styles = StyleSheet.create({
  note: { padding: ui.space[4] },
});
