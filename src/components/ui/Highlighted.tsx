/** Marks the words of a search in a text. */
import { StyleSheet } from 'react-native-unistyles';
import { highlightSegments } from '@/sync/personas/activity/plainTexts';
import { semiBoldText } from '@/theme/typography';
import { Text, type TextProps } from './Text';

export type HighlightedProps = Pick<TextProps, 'style' | 'numberOfLines'> & {
  text: string;
  /** The searched words, in lower case. */
  terms: readonly string[];
};

export function Highlighted({ text, terms, ...look }: HighlightedProps) {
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
