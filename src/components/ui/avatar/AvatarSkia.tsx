import { Path } from 'react-native-svg';
import { AvatarFrame, type GeneratedAvatarProps } from './AvatarFrame';
import { pixelAvatarPaths } from './avatarHash';

/** The "pixelated" picture for an id. */
export function AvatarSkia({ id, size = 48, square = false, monochrome = false }: GeneratedAvatarProps) {
  return (
    <AvatarFrame size={size} square={square} field={8}>
      {[...pixelAvatarPaths(id, monochrome)].map(([color, path]) => (
        <Path key={color} d={path} fill={color} />
      ))}
    </AvatarFrame>
  );
}
