/** Shows the camera over the whole window until it has read a QR code. Its texts are the same in every language. */
import { useId, useRef } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { type CodeCamera, useCodeCamera } from '@/platform/codeCamera';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Button } from './Button';
import { Icon } from './icons/Icon';
import { WindowLayer } from './layer/WindowLayer';
import { Text } from './Text';

const FRAME_SIZE = 240;
const WHITE = '#FFFFFF';
const BLACK = '#000000';

export type QRScannerModalProps = {
  visible: boolean;
  /** Called at most once each time the scanner is shown. */
  onScanned: (text: string) => void;
  onClose: () => void;
  title?: string;
  hint?: string;
};

export function QRScannerModal({ visible, ...scanner }: QRScannerModalProps) {
  const titleId = useId();
  return (
    <WindowLayer visible={visible} animation="slide" onRequestClose={scanner.onClose} titleId={titleId}>
      <Scanner {...scanner} titleId={titleId} />
    </WindowLayer>
  );
}

function Scanner({
  onScanned,
  onClose,
  title = '扫码',
  hint,
  titleId,
}: Omit<QRScannerModalProps, 'visible'> & { titleId: string }) {
  const { top } = useSafeAreaInsets();
  const hasRead = useRef(false);
  const camera = useCodeCamera((text) => {
    if (hasRead.current) return;
    hasRead.current = true;
    onScanned(text);
  });

  return (
    <View style={styles.screen} testID="qr-scanner">
      {camera.access === 'granted' ? (
        <>
          {camera.view}
          <View style={[styles.centre, styles.untouchable]}>
            <View style={styles.frame} />
            {!!hint && <Text style={styles.words}>{hint}</Text>}
          </View>
        </>
      ) : (
        <MissingAccess camera={camera} />
      )}
      <View style={[styles.bar, { top: top + ui.space[2] }]}>
        <Button
          iconOnly
          variant="ghost"
          accessibilityLabel="关闭"
          leading={<Icon name="close" size={26} color={WHITE} />}
          onPress={onClose}
          testID="qr-scanner-close"
        />
        <Text id={titleId} accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
      </View>
    </View>
  );
}

function MissingAccess({ camera }: { camera: Exclude<CodeCamera, { access: 'granted' }> }) {
  const [words, label, act] =
    camera.access === 'askable'
      ? ['扫码需要使用相机', '允许使用相机', camera.ask]
      : ['相机权限已关闭，请在系统设置里允许 Norvo 使用相机', '去设置', camera.openSettings];
  return (
    <View style={styles.centre}>
      <Text style={styles.words}>{words}</Text>
      {act && <Button label={label} onPress={act} style={styles.button} textStyle={styles.buttonLabel} />}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: BLACK },
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: ui.space[6], padding: ui.space[8] },
  untouchable: { pointerEvents: 'none' },
  frame: {
    width: FRAME_SIZE,
    height: FRAME_SIZE,
    borderRadius: 20,
    borderWidth: 3,
    borderColor: 'rgba(255,255,255,0.9)',
  },
  words: { ...ui.type.body, color: WHITE, textAlign: 'center' },
  button: { backgroundColor: WHITE },
  buttonLabel: { color: BLACK },
  bar: {
    position: 'absolute',
    left: ui.space[2],
    // As wide as the close button on the left, so that the title is centred.
    right: ui.space[2] + ui.control.default,
    flexDirection: 'row',
    alignItems: 'center',
  },
  title: { ...ui.type.heading, ...semiBoldText(), flex: 1, color: WHITE, textAlign: 'center' },
});
