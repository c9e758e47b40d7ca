/** QR codes with several texts, sizes, correction levels and colours, for scanning with another device. */
import { type ReactNode, useState } from 'react';
import { TextInput, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { layout } from '@/components/ui/layout/ContentColumn';
import { createQRMatrix, QRCode, type QRCodeProps } from '@/components/ui/qr/QRCode';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';

/**
 * Draws QR codes on one page: one for a text the user can edit, and fixed sets that vary content,
 * size, correction level, colour and length. `Section` lays out the cards, and `Code` puts a
 * `QRCode` into a labelled `Card`. The editable text goes through `codeProblem` on each render of
 * `CustomCode`, because it can become empty or too long, and a message takes the place of the code
 * then. The fixed texts go straight to `Code`.
 */
const EXAMPLES = [
  ['Simple Text', 'Hello QR Code!'],
  ['URL', 'https://git.example.com/garden/weather'],
  ['Email', 'mailto:me@example.com'],
  ['Phone', 'tel:+1234567890'],
  ['WiFi', 'WIFI:T:WPA;S:MyNetwork;P:lemonkite58;H:false;;'],
] as const;
/**
 * Each number serves as the size of the code, the width of its label and the React key, so the
 * values must differ from one another.
 */
const SIZES = [100, 150, 200, 250];
/**
 * `as const` keeps the names as literal types. In a plain array they would widen to `string` and
 * no longer say which levels are possible.
 */
const LEVELS = ['low', 'medium', 'quartile', 'high'] as const;
/**
 * Drawn at the level `high`, which reserves the most room for error correction, so this text needs
 * a larger code than it would at a lower level.
 */
const LONG_TEXT =
  'This is a much longer paragraph that tests how the QR code component handles larger amounts of data at once. ' +
  'The code should automatically choose a version that is large enough to hold all of the text while it still stays ' +
  'readable for every scanner.';

export function QRTest() {
  // The placeholder colour is a prop of the input and not part of its style, so it can't come from
  // the stylesheet below and is read here.
  const { colors } = useUnistyles().theme;
  const [data, setData] = useState('Hello World!');
  // Known at render time only, so it is added next to the stylesheet. It takes precedence over the
  // bottom side of the general `padding` in `content`.
  const paddingBottom = useListEndInset() + ui.space[8];
  return (
    <ScreenScroll
      keyboard
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom }]}
      testID="qr-test-page"
    >
      <Section title="Custom QR Code">
        <TextInput
          accessibilityLabel="Custom QR Code"
          multiline
          value={data}
          onChangeText={setData}
          placeholder="Enter your data here..."
          placeholderTextColor={colors.input.placeholder}
          style={styles.input}
          testID="qr-test-input"
        />
        <View testID="qr-test-custom">
          <CustomCode data={data} />
        </View>
      </Section>
      <Section title="Example QR Codes">
        {EXAMPLES.map(([label, payload]) => (
          <Code key={label} label={`${label}: ${payload}`} data={payload} size={180} />
        ))}
      </Section>
      <Section title="Different Sizes">
        {SIZES.map((size) => (
          <Code key={size} label={`${size}x${size}`} data="Size test" size={size} />
        ))}
      </Section>
      <Section title="Error Correction Levels">
        {LEVELS.map((level) => (
          <Code
            key={level}
            label={level.toUpperCase()}
            data="Error correction test with some longer text to see differences"
            size={150}
            errorCorrectionLevel={level}
          />
        ))}
      </Section>
      <Section title="Color Variations">
        <Code
          label="Blue on White"
          data="Blue QR Code"
          size={150}
          foregroundColor="#0066CC"
          backgroundColor="#FFFFFF"
        />
        <Code
          label="White on Dark"
          data="White QR Code"
          size={150}
          foregroundColor="#FFFFFF"
          backgroundColor="#333333"
        />
      </Section>
      <Section title="Long Text Handling">
        <Code label="Long text with multiple lines" data={LONG_TEXT} size={250} errorCorrectionLevel="high" />
      </Section>
    </ScreenScroll>
  );
}

/**
 * Tests the text before the code is rendered, since a `try` around JSX doesn't catch what a child
 * throws while it renders. The message stands in a box as large as the code, 200 by 200, so the
 * card keeps its size while the user types.
 */
function CustomCode({ data }: { data: string }) {
  const problem = codeProblem(data);
  return problem ? (
    <Card label="Custom Data" width={200}>
      <View style={styles.noCode}>
        <Text style={styles.label}>{problem}</Text>
      </View>
    </Card>
  ) : (
    <Code label="Custom Data" data={data} size={200} />
  );
}

/** The encoder throws if the text can't be encoded. */
function codeProblem(data: string): string | null {
  // Handled before the encoder is asked, so that an empty field gets its own message and not the
  // one about length.
  if (data === '') return 'An empty text has no code.';
  try {
    // The matrix is thrown away; what counts is whether the call throws. The capacity depends on
    // the level, so if `CustomCode` is given a level, this trial has to use the same one.
    createQRMatrix(data, 'medium');
    return null;
  } catch {
    return 'No code holds so long a text.';
  }
}

/**
 * Requires `size` because the card needs it too, for the width of the label. What remains after
 * `label` is taken out goes to `QRCode` unchanged.
 */
function Code({ label, ...code }: QRCodeProps & { label: string; size: number }) {
  return (
    <Card label={label} width={code.size}>
      <QRCode {...code} />
    </Card>
  );
}

/**
 * The label gets the width of the code, so that a long one wraps instead of widening the card. The
 * long WiFi text, for example, has to fit into 180.
 */
function Card({ label, width, children }: { label: string; width: number; children: ReactNode }) {
  return (
    <View style={styles.card}>
      <Text style={[styles.label, { width }]}>{label}</Text>
      {children}
    </View>
  );
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text style={styles.title}>{title}</Text>
      <View style={styles.cards}>{children}</View>
    </View>
  );
}

/**
 * `noCode` repeats the 200 used in `CustomCode`, and the two must change together.
 * `textAlignVertical` matters on Android, where the text of a tall input could otherwise start in
 * the middle.
 */
const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.surface },
  content: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    padding: ui.space[4],
    gap: ui.space[8],
  },
  section: { gap: ui.space[3] },
  title: { fontSize: 18, lineHeight: 26, ...semiBoldText(), color: theme.colors.text },
  cards: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: { xs: 'center', lg: 'flex-start' },
    // With this gap, two codes with a size of 150 fit side by side on a phone.
    gap: ui.space[2],
  },
  card: {
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surfaceHigh,
  },
  label: { ...ui.type.secondary, textAlign: 'center', color: theme.colors.textSecondary },
  noCode: { width: 200, height: 200, justifyContent: 'center' },
  input: {
    ...ui.type.input,
    ...Typography.default(),
    width: '100%',
    minHeight: 88,
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    textAlignVertical: 'top',
    color: theme.colors.input.text,
    backgroundColor: theme.colors.input.background,
  },
}));
