/** The cards of tool calls, by kind and by state. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { ToolView } from '@/components/tools/ToolView';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { type ToolExampleFilter, toolExampleFilters, toolExampleGroups } from './fixtures/toolExamples';

const ignore = () => {};

export function Tools2Screen() {
  const { theme } = useUnistyles();
  const [now] = useState(Date.now);
  const [filter, setFilter] = useState<ToolExampleFilter>('all');
  const paddingBottom = useListEndInset() + ui.space[8];
  return (
    <ItemList containerStyle={{ paddingBottom }} testID="tools2-page">
      <ContentColumn style={styles.heading}>
        <Text accessibilityRole="header" style={styles.title}>
          Tool View Components
        </Text>
        <Text style={styles.hint}>Examples of different tool calls and their visual representations</Text>
      </ContentColumn>
      <ItemGroup title="Filter Examples">
        {toolExampleFilters.map((row) => (
          <Item
            key={row.filter}
            title={row.label}
            selected={row.filter === filter}
            rightElement={
              row.filter === filter && <Icon name="checkmark" size={20} color={theme.colors.text} />
            }
            showChevron={false}
            onPress={() => setFilter(row.filter)}
          />
        ))}
      </ItemGroup>
      <ContentColumn style={styles.examples}>
        <Text accessibilityRole="header" style={styles.sectionTitle}>
          Examples
        </Text>
        {toolExampleGroups(filter, now).map(({ title, hint, examples }, index) => (
          <View key={index} style={styles.group}>
            {title && (
              <Text accessibilityRole="header" style={styles.groupTitle}>
                {title}
              </Text>
            )}
            {hint && <Text style={styles.hint}>{hint}</Text>}
            {examples.map(({ key, tool }) => (
              <View key={key} testID={`tools2-${key}`}>
                <Text style={styles.caption}>{key.toUpperCase()}</Text>
                <ToolView tool={tool} metadata={null} onPress={ignore} />
              </View>
            ))}
          </View>
        ))}
      </ContentColumn>
    </ItemList>
  );
}

const styles = StyleSheet.create((theme) => ({
  heading: { gap: ui.space[1], paddingTop: ui.space[5] },
  title: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  examples: { gap: ui.space[4], paddingTop: ui.space[6] },
  sectionTitle: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  group: { gap: ui.space[3] },
  groupTitle: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  caption: { ...ui.type.caption, color: theme.colors.textSecondary },
}));
