import { Avatar } from '@/components/ui/avatar/Avatar';
import { AvatarBrutalist } from '@/components/ui/avatar/AvatarBrutalist';
import { AvatarGradient } from '@/components/ui/avatar/AvatarGradient';
import { AvatarSkia } from '@/components/ui/avatar/AvatarSkia';
import { ControlRow, ControlSection } from './ControlSection';

const IDS =
  'garden, harbour, lantern, meadow, orchard, pebble, quarry, river, summit, thicket, valley, willow'.split(
    ', ',
  );
const STYLES = [
  ['brutalist', AvatarBrutalist],
  ['gradient', AvatarGradient],
  ['pixelated', AvatarSkia],
] as const;

export function AvatarControls() {
  return (
    <ControlSection title="Avatars">
      {STYLES.map(([name, Generated]) => (
        <ControlRow key={name} label={name}>
          {IDS.map((id) => (
            <Generated key={id} id={id} />
          ))}
          <Generated id="river" square />
          <Generated id="river" monochrome />
          <Generated id="river" size={24} />
        </ControlRow>
      ))}
      <ControlRow label="models and vendors">
        {['anthropic', 'openai', 'gemini', 'deepseek', 'kimi', 'vendor:norvo'].map((id) => (
          <Avatar key={id} id={id} />
        ))}
      </ControlRow>
    </ControlSection>
  );
}
