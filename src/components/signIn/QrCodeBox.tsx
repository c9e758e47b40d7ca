/** A white square for a sign-in code, in every theme. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { onDemand } from '@/components/ui/onDemand';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

// This keeps the encoder out of the first screen's bundle.
const QRCode = onDemand(() => import('@/components/ui/qr/QRCode').then((module) => module.QRCode));

const BOX_SIZE = 232;
const CODE_SIZE = 224;
const INK = '#000000';

type QrCodeBoxProps = {
  /** Undefined while the code is loading, and null if there is none. */
  data?: string | null;
  /** A message over a code that can't be used. */
  cover?: string;
  testID: string;
};

export function QrCodeBox({ data, cover, testID }: QrCodeBoxProps) {
  return (
    <View style={styles.box} testID={testID}>
      {!!data && <QRCode data={data} size={CODE_SIZE} />}
      {data === undefined && !cover && <ActivityIndicator color={INK} />}
      {!!cover && (
        <View style={[StyleSheet.absoluteFill, styles.cover]}>
          <Text accessibilityRole="alert" style={styles.words}>
            {cover}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    width: BOX_SIZE,
    height: BOX_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: ui.radius.card,
    backgroundColor: '#FFFFFF',
  },
  cover: {
    alignItems: 'center',
    justifyContent: 'center',
    padding: ui.space[4],
    backgroundColor: 'rgba(255,255,255,0.92)',
  },
  words: { ...ui.type.body, ...semiBoldText(), color: INK, textAlign: 'center' },
});
