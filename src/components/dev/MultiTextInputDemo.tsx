/** The input of the composers with different height limits, and with a key handler. */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { type InputKeyEvent, MultiTextInput, type MultiTextInputProps } from '@/components/ui/MultiTextInput';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { reportInputKey } from './reportInputKey';
import { FaceText, WhitePage } from './WhitePage';

/**
 * Shows five multi-line inputs: four that differ in starting text and height limit, and one that
 * handles keys. Each sample owns the text of its input and passes it down as a controlled value,
 * so the inputs don't affect one another. `Sample` draws the common frame and gets the footer as a
 * finished string. In the key sample, `reportInputKey` judges each key event, and its answer sets
 * both the footer and whether the field is emptied.
 */
export function MultiTextInputDemo() {
  return (
    <WhitePage testID="multi-text-input-page">
      <FieldSample
        title="Basic Usage"
        caption="Standard multi-line text input with default max height (120px)"
        placeholder="Type something here..."
        testID="multi-text-input-basic"
      />
      <FieldSample
        title="With Initial Value"
        caption="Pre-populated with text"
        initialText="This is some initial text that demonstrates how the component handles existing content."
        placeholder="This won't show because there's already text"
        testID="multi-text-input-initial"
      />
      <FieldSample
        title="Limited Height (60px)"
        caption="This input has a lower max height, so it will scroll sooner"
        placeholder="Type multiple lines to see scrolling..."
        maxHeight={60}
        testID="multi-text-input-limited"
      />
      <FieldSample
        title="Larger Height (200px)"
        caption="This input can grow much taller before scrolling"
        placeholder="You can write a lot more here before it starts scrolling..."
        maxHeight={200}
        testID="multi-text-input-larger"
      />
      <KeySample />
    </WhitePage>
  );
}

/**
 * Picking from the input's own props keeps these types in step with it. `value` and `onChangeText`
 * are left out because the sample controls the text itself.
 */
type FieldSampleProps = Pick<MultiTextInputProps, 'placeholder' | 'maxHeight' | 'testID'> & {
  title: string;
  caption: string;
  initialText?: string;
};

/**
 * `maxHeight` is taken out of the rest props because the footer needs it as well, and is then
 * passed on by name. `placeholder` and `testID` travel in `field`.
 */
function FieldSample({ title, caption, initialText = '', maxHeight, ...field }: FieldSampleProps) {
  // `initialText` counts on the first render only; later changes of the prop wouldn't replace what
  // was typed.
  const [text, setText] = useState(initialText);
  // For the text `hello`, the footer is `Characters: 5` without a limit and `Characters: 5 | Max
  // height: 60px` with one of 60. `length` counts UTF-16 units, so many emoji count as two or
  // more.
  const limit = maxHeight === undefined ? '' : ` | Max height: ${maxHeight}px`;
  return (
    <Sample title={title} caption={caption} footer={`Characters: ${text.length}${limit}`}>
      <MultiTextInput {...field} maxHeight={maxHeight} value={text} onChangeText={setText} />
    </Sample>
  );
}

function KeySample() {
  const [text, setText] = useState('');
  const [lastKey, setLastKey] = useState('None');
  // The key is judged against the text of the current render. `clears` is used twice: it empties
  // the field here and is also returned to the input as the answer to the event.
  const pressKey = (event: InputKeyEvent) => {
    const { label, clears } = reportInputKey(event, text);
    setLastKey(label);
    if (clears) setText('');
    return clears;
  };
  return (
    <Sample
      title="With Keyboard Handling"
      caption="Press Enter to submit (clears the field), Escape to clear, or use arrow keys"
      footer={`Last key pressed: ${lastKey} | Characters: ${text.length}`}
    >
      <MultiTextInput
        value={text}
        onChangeText={setText}
        onKeyPress={pressKey}
        placeholder="Try pressing Enter, Escape, or arrow keys..."
        testID="multi-text-input-keys"
      />
    </Sample>
  );
}

type SampleProps = { title: string; caption: string; footer: string; children: ReactNode };

function Sample({ title, caption, footer, children }: SampleProps) {
  return (
    <View style={styles.sample}>
      <FaceText face={semiBoldText} style={styles.title}>
        {title}
      </FaceText>
      <FaceText style={styles.caption}>{caption}</FaceText>
      <View style={styles.panel}>{children}</View>
      <FaceText style={styles.footer}>{footer}</FaceText>
    </View>
  );
}

/**
 * The title, caption and footer stand outside the panel, so the two greys are fixed and don't
 * follow the theme. The panel takes its background from the theme to match the input inside it.
 */
const styles = StyleSheet.create((theme) => ({
  sample: { gap: ui.space[2] },
  title: { fontSize: 16, lineHeight: 24 },
  caption: { ...ui.type.secondary, color: '#666666' },
  // The input uses the theme's text colour, which may be white.
  panel: {
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.input.background,
  },
  footer: { fontSize: 12, lineHeight: 18, color: '#666666' },
}));
