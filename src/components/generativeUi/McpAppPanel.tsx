/** The page of an MCP App below its title. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { Badge } from './pieces/Displays';
import { SandboxedHtmlFrame, type SandboxedHtmlFrameProps } from './sandbox/SandboxedHtmlFrame';
import { htmlTitle } from './sandbox/sandboxDocument';

/** The standard that the page implements. */
const STANDARD = 'MCP App · SEP-1865';

type McpAppPanelProps = Omit<SandboxedHtmlFrameProps, 'mode' | 'title'> & {
  /** An empty title shows the page's own. */
  title: string;
  /** The colour of the icon and of the standard's name. */
  color: string;
};

export function McpAppPanel({ title: given, color, ...frame }: McpAppPanelProps) {
  const title = given || htmlTitle(frame.source) || 'MCP App';
  return (
    <View style={styles.panel} testID="mcp-app">
      <View style={styles.header}>
        <Icon name="cube-outline" size={16} color={color} />
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Badge label={STANDARD} color={color} />
      </View>
      <SandboxedHtmlFrame {...frame} mode="inline" title={title} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: {
    alignSelf: 'stretch',
    minWidth: 0,
    overflow: 'hidden',
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.overlay.glassBorder,
    backgroundColor: theme.colors.chat.panel,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.overlay.glassBorder,
  },
  title: { ...ui.type.caption, ...semiBoldText(), flex: 1, minWidth: 0, color: theme.colors.text },
}));
