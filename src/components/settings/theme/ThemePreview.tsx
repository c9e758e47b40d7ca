/** A miniature of the app in any theme. Its proportions depend on its height. */
import { memo } from 'react';
import { type DimensionValue, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { OWN_COLOR } from '@/components/ui/ownColor';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import type { Theme } from '@/theme/themeTypes';
import { semiBoldText } from '@/theme/typography';

const ROWS = [0, 1, 2];
const SELECTED_ROW = 1;

export const ThemePreview = memo(function ThemePreview({
  theme: { colors },
  height = 128,
  testID,
}: {
  theme: Theme;
  height?: number;
  testID?: string;
}) {
  const row = Math.max(6, height * 0.08);
  const padding = Math.max(3, height * 0.035);
  const { accent, chat, sidebar } = colors;
  const chatBar = { height: Math.max(2, row * 0.24) };
  return (
    <View
      {...OWN_COLOR}
      aria-hidden
      testID={testID}
      style={[styles.frame, { height, borderColor: colors.divider, backgroundColor: colors.surface }]}
    >
      <View style={[styles.sidebar, { padding, backgroundColor: sidebar.background }]}>
        {ROWS.map((index) => {
          const selected = index === SELECTED_ROW;
          return (
            <View
              key={index}
              style={[
                styles.row,
                {
                  height: row,
                  marginBottom: padding * 0.6,
                  paddingHorizontal: padding * 0.6,
                  borderRadius: row / 3,
                  backgroundColor: selected ? sidebar.rowSelected : 'transparent',
                },
              ]}
            >
              <Bar
                width={`${70 - 12 * index}%`}
                height={Math.max(2, row * 0.26)}
                color={selected ? colors.text : colors.textSecondary}
                opacity={selected ? 0.85 : 0.45}
              />
            </View>
          );
        })}
      </View>
      <View style={[styles.chat, { padding, backgroundColor: chat.backdrop }]}>
        <View style={{ gap: padding * 0.4, marginBottom: padding * 1.4 }}>
          <Bar width="92%" {...chatBar} color={chat.agentText} opacity={0.7} />
          <Bar width="74%" {...chatBar} color={chat.agentText} opacity={0.7} />
        </View>
        <View
          style={[
            styles.bubble,
            {
              marginBottom: padding,
              paddingHorizontal: padding,
              paddingVertical: padding * 0.6,
              borderRadius: row / 2,
              backgroundColor: chat.userBubble,
            },
          ]}
        >
          <Bar width="80%" {...chatBar} color={chat.userBubbleText} opacity={0.75} />
        </View>
        <View
          style={[
            styles.pill,
            {
              paddingHorizontal: padding * 1.6,
              paddingVertical: padding * 0.5,
              backgroundColor: accent.base,
            },
          ]}
        >
          <Text
            style={[
              styles.sample,
              {
                fontSize: Math.max(7, height * 0.062),
                lineHeight: Math.max(9, height * 0.08),
                color: accent.on,
              },
            ]}
          >
            Aa
          </Text>
        </View>
      </View>
    </View>
  );
});

/** Represents a line of text. */
function Bar({ color, ...box }: { width: DimensionValue; height: number; color: string; opacity: number }) {
  return <View style={[styles.bar, { ...box, backgroundColor: color }]} />;
}

const styles = StyleSheet.create((theme) => ({
  frame: { flexDirection: 'row', borderRadius: ui.radius.card, borderWidth: 1, overflow: 'hidden' },
  sidebar: { width: '34%' },
  row: { justifyContent: 'center' },
  chat: { flex: 1 },
  bar: { borderRadius: 2 },
  bubble: { alignSelf: 'flex-end', minWidth: '45%' },
  pill: { alignSelf: 'flex-start', marginTop: 'auto', borderRadius: ui.radius.pill },
  // Using a colour of the theme makes the style runtime compute this again when the fonts change.
  sample: { ...semiBoldText(), color: theme.colors.text },
}));
