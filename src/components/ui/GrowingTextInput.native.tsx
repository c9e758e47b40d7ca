/** On phones a multi-line input grows by itself, as long as `numberOfLines` does not limit it. */
import { TextInput } from 'react-native';
import type { GrowingTextInputProps } from './GrowingTextInput';

export function GrowingTextInput(props: GrowingTextInputProps) {
  return <TextInput {...props} multiline />;
}
