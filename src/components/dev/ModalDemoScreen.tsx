/** Every kind of dialog, with the result of the last one. */
import { useState } from 'react';
import { Platform, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { layout } from '@/components/ui/layout/ContentColumn';
import { RoundButton } from '@/components/ui/RoundButton';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import { nativeAlert } from '@/platform/nativeAlert';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { FaceText } from './WhitePage';

/**
 * Opens dialogs through `Modal` and writes what happened to one shared string, shown in the last
 * group. Plain alerts and the custom dialog record their text right after the call that opens
 * them, the choice dialog records it from its button callbacks, and the two confirmations wait for
 * a promise. `CustomContentModal` is handed over as a component, so the modal layer renders it and
 * not this page.
 */
const SECOND_MODAL_AFTER_MS = 1500;

export function ModalDemoScreen() {
  // Each handler replaces the whole text, so the page keeps no history: it shows the latest result
  // to arrive.
  const [lastResult, setLastResult] = useState('No action taken yet');

  const showAlert = () => {
    // The call isn't awaited, so the result below is set while the alert may still be open. It
    // says that the alert was shown, not that it was dismissed.
    Modal.alert('Simple Alert', 'This is a simple alert modal.');
    setLastResult('Showed simple alert');
  };
  const showLongAlert = () => {
    Modal.alert(
      'Alert with Message',
      'This alert has a longer message that explains something in detail. It can span multiple lines if needed.',
    );
    setLastResult('Showed alert with message');
  };
  const showChoice = () => {
    // Derives the result from the label, so that both stay the same: `button('Option 1')` reports
    // `Pressed Option 1`. Nothing is recorded on opening, and the previous result stays until a
    // button's callback runs.
    const button = (text: string) => ({ text, onPress: () => setLastResult(`Pressed ${text}`) });
    Modal.alert('Multiple Actions', 'Choose an action:', [
      { ...button('Cancel'), style: 'cancel' },
      button('Option 1'),
      button('Option 2'),
    ]);
  };
  const confirm = async () => {
    // The function pauses here until the user has answered, so the earlier result stays visible
    // behind the dialog. The answer is a boolean, true for confirmed.
    const confirmed = await Modal.confirm('Confirm Action', 'Are you sure you want to proceed?');
    setLastResult(`Confirm result: ${confirmed ? 'Confirmed' : 'Cancelled'}`);
  };
  const confirmDelete = async () => {
    // The same call with its own button texts and the destructive look. The result uses matching
    // words, Deleted for true and Kept for false, but no data is touched.
    const confirmed = await Modal.confirm('Delete Item', 'This action cannot be undone. Are you sure?', {
      cancelText: 'Keep',
      confirmText: 'Delete',
      destructive: true,
    });
    setLastResult(`Delete result: ${confirmed ? 'Deleted' : 'Kept'}`);
  };
  const showCustom = () => {
    // Passes the component itself and not an element. `onClose` is missing from these props
    // although the component requires it, so it has to come from the modal layer.
    Modal.show({
      component: CustomContentModal,
      props: {
        title: 'Custom Modal',
        message: 'This is a completely custom modal component. You can put anything in here!',
      },
    });
    setLastResult('Showed custom modal');
  };
  const showTwo = () => {
    // The second alert comes 1500 ms after the first one was opened, whether or not that has been
    // dismissed. A user who waits gets both at once; one who closes the first quickly sees them in
    // turn.
    Modal.alert('First Modal', 'This is the first modal');
    // This dialog also appears if the page has closed, since dialogs belong to the app.
    setTimeout(
      () => Modal.alert('Second Modal', 'This modal appeared after the first one'),
      SECOND_MODAL_AFTER_MS,
    );
    // Runs at once, so this text is already there before the second alert appears.
    setLastResult('Showed multiple modals');
  };

  return (
    <ItemList testID="modal-demo-page">
      <View style={styles.header}>
        <Text accessibilityRole="header" style={styles.title}>
          Modal Demo
        </Text>
        <Text style={styles.subtitle}>
          {`Platform: ${Platform.OS} (${nativeAlert ? 'Native alerts' : 'Alerts drawn by the app'})`}
        </Text>
      </View>
      <ItemGroup title="Alert Modals">
        <Item title="Simple Alert" subtitle="Basic alert with title only" onPress={showAlert} />
        <Item title="Alert with Message" subtitle="Alert with title and message" onPress={showLongAlert} />
        <Item title="Alert with Multiple Buttons" subtitle="Alert with custom buttons" onPress={showChoice} />
      </ItemGroup>
      <ItemGroup title="Confirmation Modals">
        <Item
          title="Basic Confirmation"
          subtitle="Simple yes/no confirmation"
          onPress={() => void confirm()}
        />
        <Item
          title="Destructive Confirmation"
          subtitle="Confirmation with destructive action"
          destructive
          onPress={() => void confirmDelete()}
        />
      </ItemGroup>
      <ItemGroup title="Custom Modals">
        <Item title="Custom Modal" subtitle="Fully custom modal component" onPress={showCustom} />
        <Item title="Multiple Modals" subtitle="Show multiple modals in sequence" onPress={showTwo} />
      </ItemGroup>
      <ItemGroup title="Last Action Result">
        <Text style={styles.result} testID="modal-demo-result">
          {lastResult}
        </Text>
      </ItemGroup>
    </ItemList>
  );
}

type CustomContentModalProps = { title: string; message: string; onClose: () => void };

/**
 * Knows nothing of the page that opened it: the texts come in as props, and the button reports
 * through `onClose`. The component doesn't hide itself, so the dialog stays until its owner reacts
 * to that call.
 */
export function CustomContentModal({ title, message, onClose }: CustomContentModalProps) {
  return (
    <View style={styles.dialog}>
      <FaceText face={semiBoldText} style={styles.dialogTitle}>
        {title}
      </FaceText>
      <FaceText style={styles.dialogMessage}>{message}</FaceText>
      <RoundButton
        title="Close"
        size="normal"
        onPress={onClose}
        style={styles.dialogButton}
        textStyle={styles.dialogButtonText}
      />
    </View>
  );
}

/**
 * The header follows the theme, but the dialog card is white in both themes. Its message and
 * button therefore have fixed colours too; theme colours could become unreadable on the card.
 */
const styles = StyleSheet.create((theme) => ({
  header: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: layout.maxWidth,
    paddingTop: ui.space[6],
    paddingHorizontal: ui.space[6],
    gap: ui.space[1],
  },
  title: { fontSize: 24, lineHeight: 32, ...semiBoldText(), color: theme.colors.text },
  subtitle: { ...ui.type.secondary, color: theme.colors.textSecondary },
  result: { ...ui.type.body, padding: ui.space[4] },
  dialog: {
    alignItems: 'center',
    width: 300,
    gap: ui.space[3],
    padding: ui.space[6],
    borderRadius: ui.radius.card,
    backgroundColor: '#FFFFFF',
  },
  dialogTitle: { ...ui.type.title, textAlign: 'center' },
  dialogMessage: { ...ui.type.body, textAlign: 'center', color: '#666666' },
  // In the dark theme, the button would otherwise be as white as the card.
  dialogButton: { alignSelf: 'stretch', marginTop: ui.space[2], backgroundColor: '#000000' },
  dialogButtonText: { color: '#FFFFFF' },
}));
