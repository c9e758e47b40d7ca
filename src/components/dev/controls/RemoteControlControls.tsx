import { useState } from 'react';
import { useStore } from 'zustand';
import { openRemoteControl } from '@/components/remote/openRemoteControl';
import { createLiveKitLink, setRemoteLinkFactory } from '@/components/remote/remoteLink';
import { Button } from '@/components/ui/Button';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import { useMachineFilter } from '@/sync/store/machineHooks';
import { createPracticeScreens, type PracticeScreen } from '../practiceScreen';
import { ControlRow, ControlSection } from './ControlSection';

const screens = createPracticeScreens();
const LATER_MS = 5000;

const EVENTS: readonly [label: string, raise: (screen: PracticeScreen) => void][] = [
  ['Lose the connection', (screen) => screen.reconnecting(true)],
  ['Find it again', (screen) => screen.reconnecting(false)],
  ['The computer leaves', (screen) => screen.leave()],
  ['The network fails', (screen) => screen.drop()],
];

/** Uses practice screens for all remote control in the app, which show a small drawn desktop. */
export function RemoteControlControls() {
  const { machineId } = useMachineFilter();
  const [isPractice, setIsPractice] = useState(false);
  const received = useStore(screens.received);
  return (
    <ControlSection title="Remote control">
      <ControlRow label="Practice screens, until the page is loaded anew">
        <Switch
          value={isPractice}
          accessibilityLabel="Practice screens"
          testID="practice-screens"
          onValueChange={(isOn) => {
            setIsPractice(isOn);
            setRemoteLinkFactory(() => createLiveKitLink(isOn ? screens.create : undefined));
          }}
        />
        {([undefined, 'view'] as const).map((mode) => (
          <Button
            key={mode ?? 'control'}
            label={mode ? 'Only view a screen' : 'Control a screen'}
            testID={`practice-${mode ?? 'control'}`}
            disabled={!machineId}
            onPress={() => {
              if (machineId) openRemoteControl(machineId, mode);
            }}
          />
        ))}
      </ControlRow>
      <ControlRow label="These happen five seconds later, so that there is time to open the screen">
        {EVENTS.map(([label, raise]) => (
          <Button
            key={label}
            label={label}
            variant="secondary"
            testID={`practice-screen-${label}`}
            onPress={() => {
              setTimeout(() => {
                const screen = screens.latest();
                if (screen) raise(screen);
              }, LATER_MS);
            }}
          />
        ))}
      </ControlRow>
      <Text testID="practice-heard">{received.join('\n')}</Text>
    </ControlSection>
  );
}
