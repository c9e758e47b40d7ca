import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { TextField } from '@/components/ui/FormField';
import { touchSize } from '@/components/ui/hitArea';
import { isValidColor } from '@/theme/colorMath';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

/** An input for a colour code. It calls `onChange` only with valid colours. */
export function HexInput({
  value,
  onChange,
  placeholder,
  testID,
}: {
  value: string;
  onChange: (color: string) => void;
  placeholder: string;
  testID?: string;
}) {
  // Null while the input shows `value`.
  const [typed, setTyped] = useState<string | null>(null);
  const ownValue = useRef(value);
  // On phones, the input keeps the focus when a swatch is pressed, so a new value has to replace the typed
  // text here.
  useLayoutEffect(() => {
    if (value !== ownValue.current) setTyped(null);
    ownValue.current = value;
  }, [value]);
  const shown = typed ?? value;
  const color = shown.trim();
  return (
    <TextField
      value={shown}
      onBlur={() => setTyped(null)}
      onChangeText={(text) => {
        setTyped(text);
        const next = text.trim();
        if (!isValidColor(next)) return;
        ownValue.current = next;
        onChange(next);
      }}
      placeholder={placeholder}
      autoCapitalize="none"
      autoCorrect={false}
      spellCheck={false}
      error={color !== '' && !isValidColor(color)}
      containerStyle={styles.shell}
      style={styles.input}
      testID={testID}
    />
  );
}

const HEIGHT = touchSize(ui.control.default);

const styles = StyleSheet.create((theme) => ({
  shell: { flex: 1, width: 'auto', minWidth: 0, minHeight: HEIGHT },
  input: {
    ...ui.type.label,
    ...Typography.mono(),
    minHeight: HEIGHT,
    color: theme.colors.text,
  },
}));
