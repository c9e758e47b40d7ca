import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { ChoicePill } from '@/components/ui/ChoicePill';
import { CountBadge } from '@/components/ui/CountBadge';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { RoundButton } from '@/components/ui/RoundButton';
import { ControlRow, ControlSection } from './ControlSection';

const VARIANTS = ['primary', 'secondary', 'ghost', 'destructive'] as const;
const SIZES = ['compact', 'default', 'large'] as const;
const CHOICES = ['Day', 'Week', 'Month'];
const nothing = () => {};

export function ButtonControls() {
  const { theme } = useUnistyles();
  const [choice, setChoice] = useState('Week');
  const { text } = theme.colors;
  return (
    <ControlSection title="Buttons">
      {SIZES.map((size) => (
        <ControlRow key={size} label={size}>
          {VARIANTS.map((variant) => (
            <Button key={variant} size={size} variant={variant} label={variant} focusVisibleRing />
          ))}
          <Button
            size={size}
            variant="secondary"
            iconOnly
            accessibilityLabel="Search"
            leading={<Icon name="search" size={18} color={text} />}
          />
          <Button
            size={size}
            variant="secondary"
            label="With an icon"
            leading={<Icon name="add" size={18} color={text} />}
          />
        </ControlRow>
      ))}
      <ControlRow label="disabled, busy, busy while its action runs">
        <Button label="Disabled" disabled />
        <Button label="Busy" loading />
        <Button label="Wait a second" action={() => new Promise((resolve) => setTimeout(resolve, 1000))} />
        <ActivityIndicator size="small" />
      </ControlRow>
      <ControlRow label="bare glyphs, with counts; round buttons">
        <IconButton icon="add" label="Add" onPress={nothing} />
        <IconButton icon="search" label="Search" onPress={nothing} disabled />
        <CountBadge count={3} urgent={false} />
        <CountBadge count={3} urgent={false} inRow />
        <CountBadge count={120} urgent />
        <RoundButton title="Round" size="normal" />
        <RoundButton title="Inverted" size="normal" display="inverted" />
      </ControlRow>
      <ControlRow label="choices">
        {CHOICES.map((label) => (
          <ChoicePill
            key={label}
            label={label}
            selected={label === choice}
            onPress={() => setChoice(label)}
          />
        ))}
        <ChoicePill label="Disabled" selected={false} disabled onPress={nothing} />
      </ControlRow>
    </ControlSection>
  );
}
