import { useState } from 'react';
import { ConnectorIcon } from '@/components/inbox/ConnectorIcon';
import { Button } from '@/components/ui/Button';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Text } from '@/components/ui/Text';
import { openAppleHealthSheet } from '@/sync/inbox/device/appleHealthSheet';
import { ALL_CAPABILITIES } from '@/sync/inbox/device/capabilities';
import { CAPABILITY_META, capabilityCopy, capabilityToolLabels } from '@/sync/inbox/device/capabilityRows';
import { ControlRow, ControlSection } from './ControlSection';

const SHEETS = [
  { label: 'Asked by an agent', mode: 'agent', state: 'undetermined' },
  { label: 'Not asked yet', mode: 'entry', state: 'undetermined' },
  { label: 'Asked before', mode: 'entry', state: 'denied' },
  { label: 'Not on this device', mode: 'entry', state: 'unsupported' },
] as const;

/** No build offers a phone's data to agents yet, so this is the only place that shows these dialogs. */
export function PhoneAbilityControls() {
  const [answer, setAnswer] = useState('');
  return (
    <ControlSection title="A phone's abilities">
      <ControlRow label="Apple Health">
        {SHEETS.map(({ label, mode, state }) => (
          <Button
            key={label}
            label={label}
            variant="secondary"
            testID={`health-${mode}-${state}`}
            onPress={async () => setAnswer(await openAppleHealthSheet(mode, state))}
          />
        ))}
        <Text testID="health-answer">{answer}</Text>
      </ControlRow>
      <ItemGroup>
        {ALL_CAPABILITIES.map((capability) => {
          const { name, description } = capabilityCopy(capability);
          return (
            <Item
              key={capability}
              title={name}
              subtitle={`${description}: ${capabilityToolLabels(capability).join('; ')}`}
              icon={<ConnectorIcon {...CAPABILITY_META[capability]} />}
            />
          );
        })}
      </ItemGroup>
    </ControlSection>
  );
}
