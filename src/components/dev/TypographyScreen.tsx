/** All styles of the app's fonts, including the fonts that the user has chosen. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ui } from '@/theme/sizeTokens';
import { type FontStyle, semiBoldMono, semiBoldText, Typography } from '@/theme/typography';
import { CodePanel, FaceText, WhitePage, WhiteSection } from './WhitePage';

const PANGRAM = 'The quick brown fox jumps over the lazy dog';
const SNIPPET = "const greeting = 'Hello, World!';\nconsole.log(greeting);";
const SIZES = [12, 14, 16, 18, 20, 24, 28, 32, 36];
const USAGE = `// IBM Plex Sans
{ fontSize: 16, ...Typography.default() }
{ fontSize: 16, ...Typography.default('semiBold') }

// IBM Plex Mono
{ fontSize: 14, ...Typography.mono() }

// Bricolage Grotesque
{ fontSize: 28, ...Typography.logo() }`;

const sansItalic = () => Typography.default('italic');
const monoItalic = () => Typography.mono('italic');

export function TypographyScreen() {
  return (
    <WhitePage testID="typography-page">
      <WhiteSection title="IBM Plex Sans (Default)">
        <TextSample title="Regular (400)" face={Typography.default} />
        <TextSample title="Italic" face={sansItalic} />
        <TextSample title="Semi-Bold (600)" face={semiBoldText} />
      </WhiteSection>
      <WhiteSection title="IBM Plex Mono">
        <CodeSample title="Regular (400)" face={Typography.mono} />
        <CodeSample title="Italic" face={monoItalic} />
        <CodeSample title="Semi-Bold (600)" face={semiBoldMono} />
      </WhiteSection>
      <WhiteSection title="Bricolage Grotesque (Logo)">
        <TextSample title="Bold (700) - Logo Only" face={Typography.logo} fontSize={28} text="Pellu" />
        <Caption>Note: This font should only be used for the app logo and branding</Caption>
      </WhiteSection>
      <WhiteSection title="Font Size Scale">
        {SIZES.map((fontSize) => (
          <FaceText key={fontSize} style={{ fontSize }}>{`${fontSize}px - The quick brown fox`}</FaceText>
        ))}
      </WhiteSection>
      <WhiteSection title="Typography in Components">
        <View style={styles.list}>
          <ItemGroup title="List Item Typography">
            <Item
              title="Default Title (17px regular)"
              subtitle="Default Subtitle (15px regular, #8E8E93)"
              detail="Detail"
            />
            <Item
              title="With Custom Title Style"
              titleStyle={styles.itemTitle}
              subtitle="Using semi-bold for title"
            />
            <Item title="Monospace Detail" detail="v1.0.0" detailStyle={styles.itemDetail} />
          </ItemGroup>
        </View>
      </WhiteSection>
      <WhiteSection title="Usage Examples">
        <CodePanel code={USAGE} />
      </WhiteSection>
    </WhitePage>
  );
}

type SampleProps = { title: string; face: () => FontStyle };

export function TextSample({
  title,
  face,
  fontSize = 16,
  text = PANGRAM,
}: SampleProps & { fontSize?: number; text?: string }) {
  return (
    <View style={styles.sample}>
      <Caption>{title}</Caption>
      <FaceText face={face} style={{ fontSize }}>
        {text}
      </FaceText>
    </View>
  );
}

export function CodeSample({ title, face }: SampleProps) {
  return <TextSample title={title} face={face} fontSize={14} text={SNIPPET} />;
}

function Caption({ children }: { children: ReactNode }) {
  return <FaceText style={styles.caption}>{children}</FaceText>;
}

const styles = StyleSheet.create((theme) => ({
  sample: { gap: ui.space[1] },
  caption: { ...ui.type.secondary, opacity: 0.5 },
  // The background of such rows in the app.
  list: {
    paddingBottom: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.background,
  },
  itemTitle: { ...semiBoldText(), color: theme.colors.text },
  itemDetail: { ...Typography.mono(), color: theme.colors.textSecondary },
}));
