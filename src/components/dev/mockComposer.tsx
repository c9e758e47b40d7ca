/** The parts of a composer mock-up. They only show its look, and don't work. */
import type { ReactNode } from 'react';
import { type StyleProp, TextInput, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { semiBoldText, Typography } from '@/theme/typography';
import { FaceText } from './WhitePage';

export const MOCK_GREY = '#666666';

/**
 * Padding comes only together with a background. Without one, the children reach the edges of the
 * box.
 */
export function Composer({ background, children }: { background?: string; children: ReactNode }) {
  return (
    <View style={[styles.composer, background && { padding: 12, backgroundColor: background }]}>
      {children}
    </View>
  );
}

/**
 * The caller's style comes last, so it can override the gap and the alignment.
 */
export function Row({ style, children }: { style?: StyleProp<ViewStyle>; children: ReactNode }) {
  return <View style={[styles.row, style]}>{children}</View>;
}

/**
 * Takes up the free width of a `Row`, which pushes what follows it to the far end.
 */
export function Space() {
  return <View style={styles.space} />;
}

type GlyphProps = { name: string; size?: number; color?: string };

/**
 * Accepts any string as a name, and `namedIcon` turns it into one that `Icon` takes.
 */
export function Glyph({ name, size = 22, color = MOCK_GREY }: GlyphProps) {
  return <Icon name={namedIcon(name, 'square-outline')} size={size} color={color} />;
}

/**
 * Returns the glyphs without a wrapper, so the gap of a surrounding `Row` applies between them.
 * Names serve as keys and must differ within one call. Size and colour apply to all of them.
 */
export function Glyphs({ names, ...look }: Omit<GlyphProps, 'name'> & { names: readonly string[] }) {
  return names.map((name) => <Glyph key={name} name={name} {...look} />);
}

/**
 * Everything scales with `size`: 36 gives a radius of 18, which makes a circle, and a glyph of 18.
 */
export function Round({
  name,
  size,
  color = '#FFFFFF',
  background,
}: Required<Pick<GlyphProps, 'name' | 'size'>> & { color?: string; background: string }) {
  return (
    <View
      style={[
        styles.round,
        { width: size, height: size, borderRadius: size / 2, backgroundColor: background },
      ]}
    >
      <Glyph name={name} size={size / 2} color={color} />
    </View>
  );
}

type ChipProps = { label?: string; icon?: string; color?: string; background?: string; square?: boolean };

/**
 * A line of text is 18 high and the padding adds 8, which makes 26, so the minimum height of 28
 * decides. The radius of 16 is more than half of that and rounds the ends fully, unless `square`
 * asks for 6.
 */
export function Chip({ label, icon, color = MOCK_GREY, background = '#F0F0F0', square = false }: ChipProps) {
  return (
    <View style={[styles.chip, { borderRadius: square ? 6 : 16, backgroundColor: background }]}>
      {icon && <Glyph name={icon} size={16} color={color} />}
      {label && <SmallText color={color}>{label}</SmallText>}
    </View>
  );
}

export function SmallText({ color, children }: { color: string; children: string }) {
  return <FaceText style={[styles.small, { color }]}>{children}</FaceText>;
}

/** A button with a thick border. */
export function Slab({
  label,
  color,
  background,
}: Required<Pick<ChipProps, 'label' | 'color' | 'background'>>) {
  return (
    <View style={[styles.slab, { backgroundColor: background }]}>
      <FaceText face={semiBoldText} style={[styles.small, { color }]}>
        {label}
      </FaceText>
    </View>
  );
}

/**
 * `leading` and `children` stand on either side of the input, inside the same box.
 */
type FieldProps = {
  placeholder: string;
  placeholderColor?: string;
  bold?: boolean;
  multiline?: boolean;
  leading?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Shown after the text. */
  children?: ReactNode;
};

/**
 * Shows nothing but its placeholder, since the input has no value and can't be edited. The bold
 * style must follow the typography style, because later styles win and it has to replace the
 * weight.
 */
export function Field({
  placeholder,
  placeholderColor = '#8E8E93',
  bold = false,
  multiline,
  leading,
  style,
  children,
}: FieldProps) {
  return (
    <View style={[styles.field, style]}>
      {leading}
      <TextInput
        editable={false}
        // This removes it from the tab order too.
        focusable={false}
        multiline={multiline}
        placeholder={placeholder}
        placeholderTextColor={placeholderColor}
        style={[styles.input, Typography.default(), bold && styles.bold]}
      />
      {children}
    </View>
  );
}

/**
 * In `input`, `minWidth: 0` lets the text field shrink below its natural width, so that it leaves
 * room for its neighbours in a narrow row.
 */
const styles = StyleSheet.create({
  composer: { gap: 12, borderRadius: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  space: { flex: 1 },
  round: { alignItems: 'center', justifyContent: 'center' },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 28,
    paddingVertical: 4,
    paddingHorizontal: 10,
  },
  small: { fontSize: 13, lineHeight: 18 },
  slab: {
    justifyContent: 'center',
    minHeight: 36,
    paddingHorizontal: 12,
    borderWidth: 3,
    borderColor: '#000000',
  },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 40,
    paddingHorizontal: 12,
    gap: 8,
  },
  bold: { fontWeight: '700' },
  input: { flex: 1, minWidth: 0, padding: 0, fontSize: 15, color: '#000000' },
});
