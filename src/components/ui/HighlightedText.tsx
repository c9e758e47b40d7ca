/** A text in which the words of a search are marked. */
import { StyleSheet } from 'react-native-unistyles';
import { highlightSegments } from '@/sync/personas/activity/plainTexts';
import { semiBoldText } from '@/theme/typography';
import { Text, type TextProps } from './Text';

export type HighlightedTextProps = Pick<TextProps, 'style' | 'numberOfLines'> & {
  text: string;
  /** In lower case. */
  terms: readonly string[];
};

export function HighlightedText({ text, terms, ...look }: HighlightedTextProps) {
  return (
    <Text {...look}>
      {highlightSegments(text, terms).map((segment) => (
        <Text key={segment.at} style={segment.hit && styles.match}>
          {segment.text}
        </Text>
      ))}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  match: { ...semiBoldText(), color: theme.colors.text, backgroundColor: theme.colors.accent.subtle },
}));
