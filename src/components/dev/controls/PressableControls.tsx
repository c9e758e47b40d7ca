import { useState } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { TextButton } from '@/components/ui/TextButton';
import { ui } from '@/theme/sizeTokens';
import { ControlRow, ControlSection } from './ControlSection';

const FEEDBACKS = ['dim', 'fill', 'tint'] as const;
const ROLES = ['button', 'link', 'tab', 'radio', 'checkbox'] as const;

export function PressableControls() {
  const [presses, setPresses] = useState(0);
  const count = () => setPresses((current) => current + 1);
  return (
    <ControlSection title="Plain pressables">
      <ControlRow label="feedback under the pointer and the finger">
        <TextButton label="Words alone" onPress={count} />
        {FEEDBACKS.map((feedback) => (
          <PlainPressable
            key={feedback}
            feedback={feedback}
            onPress={count}
            style={styles.box}
            testID={`pressable-${feedback}`}
          >
            <Text>{feedback}</Text>
          </PlainPressable>
        ))}
        <PlainPressable disabled onPress={count} style={styles.box}>
          <Text>disabled</Text>
        </PlainPressable>
        <PlainPressable onPress={undefined} style={styles.box}>
          <Text>plain content</Text>
        </PlainPressable>
      </ControlRow>
      <ControlRow label={`roles; pressed ${presses} times`}>
        {ROLES.map((role) => (
          <PlainPressable
            key={role}
            role={role}
            onPress={count}
            style={styles.box}
            testID={`pressable-${role}`}
          >
            <Text>{role}</Text>
          </PlainPressable>
        ))}
      </ControlRow>
    </ControlSection>
  );
}

const styles = StyleSheet.create({
  box: { paddingHorizontal: ui.space[3], paddingVertical: ui.space[2], borderRadius: ui.radius.control },
});
