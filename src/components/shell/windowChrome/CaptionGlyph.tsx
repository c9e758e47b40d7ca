/*
 * Draws the caption icons from plain views, without an icon font or SVG: bars and outlined
 * squares, placed absolutely in a box of 13 by 13.
 */
import { View, type ViewStyle } from 'react-native';

export type CaptionGlyphKind = 'minimize' | 'maximize' | 'restore' | 'close';

const LINE_WIDTH = 1.35;

/** The icon of a caption button. */
export function CaptionGlyph({ kind, color }: { kind: CaptionGlyphKind; color: string }) {
  const bar = (length: number): ViewStyle => ({
    width: length,
    height: LINE_WIDTH,
    borderRadius: LINE_WIDTH,
    backgroundColor: color,
  });
  const square = (side: number): ViewStyle => ({
    width: side,
    height: side,
    borderWidth: LINE_WIDTH,
    borderColor: color,
  });
  const at = (left: number, top: number): ViewStyle => ({ position: 'absolute', left, top });

  switch (kind) {
    case 'minimize':
      return (
        <View style={BOX}>
          <View style={[bar(10), at(1.5, 6)]} />
        </View>
      );
    case 'maximize':
      return <View style={square(10)} />;
    // The squares cover 1 to 12 in both directions (4 + 8 and 1 + 4 + 7), which leaves a margin of
    // 1 on each side of the box.
    case 'restore':
      return (
        <View style={BOX}>
          <View style={[square(8), at(4, 1)]} />
          <View style={[square(8), at(1, 4)]} />
        </View>
      );
    // Both bars have the same place and turn about their own centre, so they cross there. At 45°,
    // a length of 14 spans about 10, like the maximise square.
    case 'close':
      return (
        <View style={BOX}>
          <View style={[bar(14), at(0, 6), { transform: [{ rotate: '45deg' }] }]} />
          <View style={[bar(14), at(0, 6), { transform: [{ rotate: '-45deg' }] }]} />
        </View>
      );
  }
}

const BOX = { width: 13, height: 13 } as const;
