/** The content for each step of the box's setup. */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { SecretField } from '@/components/ui/SecretField';
import { Text } from '@/components/ui/Text';
import { type FoundBox, isOpenNetwork, type WifiNetwork } from '@/orlet/provisionProtocol';
import { openAppSettings } from '@/platform/appSettings';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { OrletSetupRetry, OrletSetupState } from './orletSetupFlow';
import { ORLET_SETUP_TEXTS as TEXTS } from './orletSetupTexts';
import { SignalIcon, type SignalStrength } from './SignalIcon';

/**
 * Picks the one member of the state union with this kind, so a step can read only the fields that
 * exist in its state. StateOf<'pick'>, for example, has networks but no message.
 */
type StateOf<Kind extends OrletSetupState['kind']> = Extract<OrletSetupState, { kind: Kind }>;

const RESULT_ICON_SIZE = 56;
/**
 * Used for a box without an rssi. It lies below the limit of -75 in the box list, so such a box
 * shows a weak signal.
 */
const UNKNOWN_RSSI = -100;

/**
 * Lists the boxes in the order given. The search row shows only while the list is empty and gives
 * way to the first box found. With the limits -75 and -60, an rssi of -50 is strong, -70 is medium
 * and -80 is weak.
 */
export function BoxListStep({
  boxes,
  scannedName,
  onOpen,
}: {
  boxes: readonly FoundBox[];
  /** The name of the box whose code was scanned. */
  scannedName: string | null;
  onOpen: (box: FoundBox) => void;
}) {
  return (
    <ItemGroup title={TEXTS.boxes} footer={TEXTS.boxesHint} testID="orlet-box-list">
      {boxes.length === 0 && <Item title={TEXTS.searching} subtitle={TEXTS.searchingHint} loading />}
      {boxes.map((box) => (
        <Item
          key={box.id}
          title={box.name}
          subtitle={box.name === scannedName ? TEXTS.scannedBox : TEXTS.newBox}
          icon={<SignalIcon shape="bars" strength={strengthOf(box.rssi ?? UNKNOWN_RSSI, -75, -60)} />}
          onPress={() => onOpen(box)}
          testID={`orlet-box-${box.name}`}
        />
      ))}
    </ItemGroup>
  );
}

/**
 * The known networks stay visible and selectable during a rescan, and only the last row changes to
 * show the progress. The flow relies on this: it keeps a network chosen meanwhile and discards the
 * late scan result. Rows are keyed by ssid, so the names in the list must be distinct.
 */
export function NetworkListStep({
  state: { boxName, networks, refreshing },
  onChoose,
  onRescan,
}: {
  state: StateOf<'pick'>;
  onChoose: (network: WifiNetwork) => void;
  onRescan: () => void;
}) {
  return (
    <ItemGroup title={TEXTS.networks(boxName)} titleStyle={styles.asWritten} footer={TEXTS.networksHint}>
      {networks.length === 0 && <Item title={TEXTS.noNetworks} subtitle={TEXTS.noNetworksHint} />}
      {networks.map((network) => (
        <Item
          key={network.ssid}
          title={network.ssid}
          subtitle={isOpenNetwork(network) ? TEXTS.openNetwork : TEXTS.securedNetwork(network.signal)}
          icon={<SignalIcon shape="waves" strength={strengthOf(network.signal, 33, 66)} />}
          onPress={() => onChoose(network)}
          testID={`orlet-wifi-${network.ssid}`}
        />
      ))}
      <Item
        title={refreshing ? TEXTS.rescanning : TEXTS.rescan}
        icon={<RowIcon name="refresh" />}
        loading={refreshing}
        showChevron={false}
        onPress={onRescan}
        testID="orlet-wifi-rescan"
      />
    </ItemGroup>
  );
}

/**
 * The typed password lives only in this component's state until onJoin passes it on. It starts
 * empty whenever the step is mounted, so nothing remains from an earlier attempt.
 */
export function PasswordStep({
  ssid,
  onJoin,
  onChooseAnother,
}: {
  ssid: string;
  onJoin: (password: string) => void;
  onChooseAnother: () => void;
}) {
  const [password, setPassword] = useState('');
  // Submitting from the keyboard doesn't go through the disabled button, so the empty password has
  // to be stopped here too. The text is passed on untrimmed, because spaces can be part of a
  // password.
  const join = () => password && onJoin(password);
  return (
    <View style={styles.form}>
      <Text style={styles.formTitle}>{TEXTS.passwordOf(ssid)}</Text>
      <SecretField
        value={password}
        onChangeText={setPassword}
        placeholder={TEXTS.password}
        autoFocus
        onSubmitEditing={join}
        testID="orlet-wifi-password"
      />
      <View style={styles.formButtons}>
        <Button label={TEXTS.otherNetwork} variant="secondary" size="large" onPress={onChooseAnother} />
        <Button
          label={TEXTS.join}
          size="large"
          grow
          disabled={!password}
          onPress={join}
          testID="orlet-wifi-join"
        />
      </View>
    </View>
  );
}

/**
 * The polite live region lets a screen reader announce a changed note, such as the move from
 * preparing to approving, without interrupting what it is reading.
 */
export function SetupProgressStep({ note, testID }: { note: string; testID?: string }) {
  return (
    <View style={styles.notice} accessibilityLiveRegion="polite" testID={testID}>
      <ActivityIndicator />
      <Text style={styles.body}>{note}</Text>
    </View>
  );
}

/**
 * `joined` is null if the box already had a network, for example by cable. The line with the
 * network name and address is then left out, and only the hint on where to find the box remains.
 */
export function SetupResultStep({
  state: { joined, alreadyBound },
  onFinish,
}: {
  state: StateOf<'done'>;
  onFinish: () => void;
}) {
  const { connected } = useUnistyles().theme.colors.status;
  return (
    <Result icon="checkmark-circle" color={connected} testID="orlet-setup-done">
      <Text accessibilityRole="header" style={styles.title}>
        {alreadyBound ? TEXTS.alreadyBound : TEXTS.done}
      </Text>
      <View>
        {!!joined?.ssid && <Text style={styles.body}>{TEXTS.joined(joined.ssid, joined.ip)}</Text>}
        <Text style={styles.body}>{TEXTS.whereToFind}</Text>
      </View>
      <View style={styles.buttons}>
        <Button label={TEXTS.finish} size="large" onPress={onFinish} testID="orlet-setup-finish" />
      </View>
    </Result>
  );
}

/**
 * `retry` names the step at which the main button continues. If that is already 'scan', the button
 * for another box would do the same thing, so it is hidden. The settings button needs both a
 * refused permission and a platform that provides openAppSettings.
 */
export function SetupErrorStep({
  state: { message, retry, isAccessRefused },
  onRetry,
}: {
  state: StateOf<'error'>;
  onRetry: (from: OrletSetupRetry) => Promise<void>;
}) {
  const { warning } = useUnistyles().theme.colors;
  return (
    <Result icon="warning-outline" color={warning} testID="orlet-setup-error">
      <Text accessibilityRole="alert" style={styles.message}>
        {message}
      </Text>
      <View style={styles.buttons}>
        {retry !== 'scan' && (
          <Button
            label={TEXTS.otherBox}
            variant="secondary"
            size="large"
            onPress={() => void onRetry('scan')}
            testID="orlet-setup-other"
          />
        )}
        {isAccessRefused && openAppSettings && (
          <Button
            label={TEXTS.openSettings}
            variant="secondary"
            size="large"
            onPress={openAppSettings}
            testID="orlet-setup-settings"
          />
        )}
        <Button label={TEXTS.retry} size="large" action={() => onRetry(retry)} testID="orlet-setup-retry" />
      </View>
    </Result>
  );
}

/**
 * The common frame of the success and error steps. The caller supplies the heading or alert text
 * and the buttons as children, so each step sets its own accessibility role.
 */
function Result(props: { icon: IconName; color: string; testID: string; children: ReactNode }) {
  return (
    <View style={styles.notice} testID={props.testID}>
      <Icon name={props.icon} size={RESULT_ICON_SIZE} color={props.color} />
      {props.children}
    </View>
  );
}

/**
 * Both limits belong to the weaker class: with -75 and -60, exactly -60 is medium and -59 is
 * strong. Only comparisons are used, so the function works for the negative rssi of a box and for
 * the positive signal of a network, where 66 is medium and 67 strong. weakUpTo must be the smaller
 * limit.
 */
function strengthOf(signal: number, weakUpTo: number, mediumUpTo: number): SignalStrength {
  if (signal > mediumUpTo) return 'strong';
  return signal > weakUpTo ? 'medium' : 'weak';
}

/**
 * `notice` is used by both the progress step and the result frame, so a change to its spacing
 * affects the waiting, success and error screens together.
 */
const styles = StyleSheet.create((theme) => ({
  // The name must look exactly as it is printed on the box.
  asWritten: { textTransform: 'none' },
  form: {
    width: '100%',
    maxWidth: ui.content.reading,
    alignSelf: 'center',
    gap: ui.space[3],
    padding: ui.space[4],
  },
  formTitle: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  formButtons: { flexDirection: 'row', gap: ui.space[3], marginTop: ui.space[1] },
  notice: {
    alignItems: 'center',
    alignSelf: 'center',
    gap: ui.space[4],
    maxWidth: ui.content.dialog,
    paddingHorizontal: ui.space[6],
    paddingVertical: ui.space[10],
  },
  title: { ...ui.type.title, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  message: { ...ui.type.body, textAlign: 'center', color: theme.colors.text },
  body: { ...ui.type.bodySmall, textAlign: 'center', color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: ui.space[3] },
}));
