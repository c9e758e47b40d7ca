import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import {
  type ColourPair,
  colourConstants,
  colourSections,
  type Swatch,
  utilityClasses,
} from './colourCatalogue';
import { CodePanel, FaceText, WhitePage, WhiteSection } from './WhitePage';

export function ColorsScreen() {
  return (
    <WhitePage testID="colors-page">
      {colourSections.map((section) => (
        <WhiteSection key={section.title} title={section.title}>
          <View style={styles.grid}>
            {section.kind === 'swatches'
              ? section.entries.map((swatch) => <ColorSwatch key={swatch.name} {...swatch} />)
              : section.entries.map((pair) => <ColorPair key={pair.name} {...pair} />)}
          </View>
        </WhiteSection>
      ))}
      <WhiteSection title="Usage Examples">
        <CodePanel code={colourConstants} />
      </WhiteSection>
      <WhiteSection title="Utility Classes">
        {utilityClasses.map(({ name, color, textColor }) => (
          <View key={name} style={[styles.tile, { backgroundColor: color }]}>
            <FaceText face={Typography.mono} style={[styles.value, { color: textColor }]}>
              {name}
            </FaceText>
          </View>
        ))}
      </WhiteSection>
    </WhitePage>
  );
}

export function ColorSwatch({ name, color, textColor = '#000' }: Swatch) {
  return (
    <Tile name={name} background={color} color={textColor}>
      {color}
    </Tile>
  );
}

export function ColorPair({ name, bg, text }: ColourPair) {
  return (
    <Tile name={name} background={bg} color={text}>
      {`BG: ${bg}\nText: ${text}`}
    </Tile>
  );
}

type TileProps = { name: string; background: string; color: string; children: ReactNode };

function Tile({ name, background, color, children }: TileProps) {
  return (
    <View style={styles.cell}>
      <View style={[styles.tile, styles.inCell, { backgroundColor: background }]}>
        <FaceText face={semiBoldText} style={[styles.name, { color }]}>
          {name}
        </FaceText>
        <FaceText face={Typography.mono} style={[styles.value, { color }]}>
          {children}
        </FaceText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  // The gaps are part of the cells' padding, so that the widths can be percentages of the row.
  grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -ui.space[1] },
  cell: { width: { xs: '50%', lg: `${100 / 3}%` }, padding: ui.space[1] },
  tile: {
    padding: ui.space[3],
    gap: ui.space[1],
    borderRadius: ui.radius.control,
    // Separates white tiles from the page.
    borderWidth: 1,
    borderColor: 'rgba(0, 0, 0, 0.08)',
  },
  inCell: { flexGrow: 1 },
  name: ui.type.secondary,
  value: { fontSize: 12, lineHeight: 18 },
});
