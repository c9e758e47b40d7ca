import { G, Path, Rect } from 'react-native-svg';
import { AvatarFrame, type GeneratedAvatarProps } from './AvatarFrame';
import { avatarHash } from './avatarHash';
import { BRUTALIST_PICTURES, brutalistPicture } from './brutalistPicture';

/** A picture of a few bold shapes, selected by the id. */
export function AvatarBrutalist({ id, size = 48, square = false, monochrome = false }: GeneratedAvatarProps) {
  const { ground, shapes, turns } = brutalistPicture(avatarHash(id) % BRUTALIST_PICTURES, monochrome);
  return (
    <AvatarFrame size={size} square={square} field={24}>
      <Rect width={24} height={24} fill={ground} />
      <G transform={`rotate(${turns * 90} 12 12)`}>
        {shapes.map(({ color, path }) => (
          <Path key={path} d={path} fill={color} />
        ))}
      </G>
    </AvatarFrame>
  );
}
