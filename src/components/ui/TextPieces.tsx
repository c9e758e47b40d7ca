import { useGrowingCount } from '@/hooks/useGrowingCount';
import { nativeTextChunks } from '@/utils/textChunks';
import { Text, type TextProps } from './Text';

/** As much as a page lays out without a pause. */
export const CHARS_AT_ONCE = 20_000;
const PIECES_AT_ONCE = 5;

/** A text of any length, drawn piece by piece: in one element, megabytes would block the page for seconds. */
export function TextPieces({ text, ...props }: { text: string } & Omit<TextProps, 'children'>) {
  const pieces = nativeTextChunks(text);
  const drawn = useGrowingCount(pieces.length, PIECES_AT_ONCE);
  return pieces.slice(0, drawn).map((piece, index) => (
    <Text key={index} {...props}>
      {index < pieces.length - 1 ? piece.replace(/\n$/, '') : piece}
    </Text>
  ));
}
