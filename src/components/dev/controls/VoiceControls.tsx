import { useEffect, useState } from 'react';
import { AgentInput } from '@/components/composer/AgentInput';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { Slider } from '@/components/ui/Slider';
import { VoiceAssistantStatusBar } from '@/components/voice/VoiceAssistantStatusBar';
import { VoiceRecordingOverlay } from '@/components/voice/VoiceRecordingOverlay';
import { storage } from '@/sync/store/storage';
import { ControlRow, ControlSection } from './ControlSection';

const SAMPLE_ID = 'dictation-sample';
const STATES = [
  { key: 'idle', label: 'Idle', status: 'disconnected', mode: 'idle' },
  { key: 'starting', label: 'Starting', status: 'connecting', mode: 'idle' },
  { key: 'recording', label: 'Recording', status: 'connected', mode: 'speaking' },
  { key: 'finishing', label: 'Finishing', status: 'connecting', mode: 'speaking' },
  { key: 'error', label: 'Error', status: 'error', mode: 'idle' },
] as const;

type StateKey = (typeof STATES)[number]['key'];

/** This changes the app's real state, so other indicators of a dictation show it too. */
export function VoiceControls() {
  const [shown, setShown] = useState<StateKey>('idle');
  const [level, setLevel] = useState(0.5);
  const [text, setText] = useState('Water the beans first');
  const show = (key: StateKey) => {
    const state = STATES.find((one) => one.key === key);
    if (!state) return;
    setShown(key);
    storage.setState({
      realtimeStatus: state.status,
      realtimeMode: state.mode,
      realtimeSessionId: SAMPLE_ID,
      realtimeVoiceLevel: level,
    });
  };
  useEffect(
    () => () =>
      storage.setState({ realtimeStatus: 'disconnected', realtimeMode: 'idle', realtimeSessionId: null }),
    [],
  );

  const composer = {
    content: { value: text, onChangeText: setText },
    sending: { onSend: () => {}, onMicPress: async () => {} },
  };
  return (
    <ControlSection title="Dictation">
      <SegmentedTabs items={STATES} active={shown} onChange={show} testIdPrefix="dictation" />
      <Slider
        value={level}
        min={0}
        max={1}
        step={0.05}
        label="Voice level"
        onChange={(next) => {
          setLevel(next);
          storage.getState().setRealtimeVoiceLevel(next);
        }}
      />
      <VoiceAssistantStatusBar />
      <ControlRow>
        <VoiceAssistantStatusBar variant="sidebar" style={{ width: 240 }} />
      </ControlRow>
      {shown !== 'idle' && <VoiceRecordingOverlay onStop={() => show('finishing')} />}
      <AgentInput sessionId={SAMPLE_ID} {...composer} />
      <AgentInput sessionId={SAMPLE_ID} wobbaIm {...composer} />
      <AgentInput sessionId="another" {...composer} />
    </ControlSection>
  );
}
