import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CheckboxRow } from '@/components/ui/CheckboxRow';
import { FormField, TextField } from '@/components/ui/FormField';
import { SearchField } from '@/components/ui/SearchField';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { Slider } from '@/components/ui/Slider';
import { ui } from '@/theme/sizeTokens';
import { ControlSection } from './ControlSection';

const TABS = [
  { key: 'open', label: 'Open', count: 3 },
  { key: 'done', label: 'Done', count: 0 },
  { key: 'all', label: 'All' },
];

export function FieldControls() {
  const [query, setQuery] = useState('kitchen');
  const [tab, setTab] = useState('open');
  const [checked, setChecked] = useState(true);
  const [volume, setVolume] = useState(30);
  const search = { value: query, onChangeText: setQuery, placeholder: 'Search' };
  return (
    <ControlSection title="Fields">
      <View style={styles.column}>
        <FormField label="Name" hint="Others see this name.">
          <TextField placeholder="Kitchen computer" testID="field-name" />
        </FormField>
        <FormField label="Address" hint="Never shown" error="This address is taken.">
          <TextField defaultValue="kitchen.example" error />
        </FormField>
        <FormField label="Notes">
          <TextField multiline placeholder="Several lines" />
        </FormField>
        <SearchField {...search} testID="search" />
        <SearchField {...search} compact />
        <SearchField {...search} loading />
        <SegmentedTabs items={TABS} active={tab} onChange={setTab} testIdPrefix="tabs" equalWidth />
        <Slider
          label="Volume"
          value={volume}
          onChange={setVolume}
          min={0}
          max={100}
          step={5}
          testID="slider"
        />
        <Slider label="Fixed" value={volume} onChange={setVolume} min={0} max={100} step={5} disabled />
        <CheckboxRow label="Attach the logs" hint="Without secrets" checked={checked} onChange={setChecked} />
        <CheckboxRow label="Not allowed" checked={!checked} onChange={setChecked} disabled />
      </View>
    </ControlSection>
  );
}

const styles = StyleSheet.create({
  column: { width: '100%', maxWidth: ui.content.dialog, gap: ui.space[4] },
});
