import { useState } from 'react';
import { View } from 'react-native';
import { LiveContactsView } from '@/components/live/LiveContactsView';
import { Button } from '@/components/ui/Button';
import { Slider } from '@/components/ui/Slider';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import { dial, hangup, replaceCallRooms } from '@/live/activeCall';
import { liveApi } from '@/live/liveApi';
import { useActiveCall } from '@/live/useActiveCall';
import { createPracticeRooms, type PracticeRoom } from '../practiceRoom';
import { ControlRow, ControlSection } from './ControlSection';

const rooms = createPracticeRooms();

const EVENTS: readonly [label: string, raise: (room: PracticeRoom) => void][] = [
  ['Lose the connection', ({ events }) => events.reconnecting?.()],
  ['Find it again', ({ events }) => events.reconnected?.()],
  ['The contact leaves', (room) => room.leave()],
  ['The network fails', (room) => room.drop()],
];

/** Uses practice rooms for all calls in the app, so that they connect without a LiveKit server. */
export function CallControls() {
  const call = useActiveCall();
  const [isPractice, setIsPractice] = useState(false);
  return (
    <ControlSection title="Calls">
      <ControlRow label="Practice rooms, until the page is loaded anew">
        <Switch
          value={isPractice}
          accessibilityLabel="Practice rooms"
          testID="practice-rooms"
          onValueChange={(isOn) => {
            setIsPractice(isOn);
            replaceCallRooms(isOn ? rooms.create : undefined);
          }}
        />
      </ControlRow>
      <ControlRow label="Shrink the call's screen to reach these while it lasts">
        <Button label="Call" testID="practice-call" disabled={!!call} action={callFirstContact} />
        <Button label="Hang up" testID="practice-hang-up" disabled={!call} onPress={() => void hangup()} />
        {EVENTS.map(([label, raise]) => (
          <Button
            key={label}
            label={label}
            variant="secondary"
            disabled={!call}
            onPress={() => {
              const room = rooms.latest();
              if (room) raise(room);
            }}
          />
        ))}
      </ControlRow>
      <VoiceSlider label="The contact's voice" side="contact" />
      <VoiceSlider label="Your voice" side="user" />
      <Text testID="practice-state">
        {call ? `${call.contact.name}: ${call.startedAt ? call.phase : 'calling'}` : 'No call'}
      </Text>
      <LiveContactsView />
    </ControlSection>
  );
}

async function callFirstContact(): Promise<void> {
  const [contact] = await liveApi.contacts();
  if (!contact) throw new Error('No contact can be called');
  await dial(contact);
}

function VoiceSlider({ label, side }: { label: string; side: keyof PracticeRoom['levels'] }) {
  const [level, setLevel] = useState(0);
  return (
    <View>
      <Text>{label}</Text>
      <Slider
        value={level}
        min={0}
        max={0.4}
        step={0.02}
        label={label}
        testID={`practice-voice-${side}`}
        onChange={(next) => {
          setLevel(next);
          const room = rooms.latest();
          if (room) room.levels[side] = next;
        }}
      />
    </View>
  );
}
