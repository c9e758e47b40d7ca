import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { SearchField } from '@/components/ui/SearchField';
import { VirtualList } from '@/components/ui/VirtualList';
import { ui } from '@/theme/sizeTokens';
import { ControlSection } from './ControlSection';

const ROWS = Array.from({ length: 20_000 }, (_, index) => ({
  name: `File ${index + 1}`,
  note: index % 3 === 0 ? 'A second line makes this row higher' : undefined,
}));

export function VirtualListControls() {
  const [query, setQuery] = useState('');
  const [chosen, setChosen] = useState<string>();
  const list = {
    rows: ROWS.filter(({ name }) => name.includes(query)),
    keyOf: ({ name }: (typeof ROWS)[number]) => name,
    renderRow: ({ name, note }: (typeof ROWS)[number]) => (
      <Item
        title={name}
        subtitle={note}
        detail={name === chosen ? 'Chosen' : undefined}
        onPress={() => setChosen(name)}
      />
    ),
    estimatedRowHeight: 64,
    empty: <CenteredNotice icon="search" title="No matching files" />,
    style: styles.card,
  };
  return (
    <ControlSection title="Lists of thousands: filling, and as high as its rows">
      <View style={styles.page}>
        <VirtualList
          {...list}
          header={
            <View style={styles.header}>
              <SearchField value={query} onChangeText={setQuery} placeholder="Search 20,000 rows" />
            </View>
          }
          testID="virtual-list"
        />
      </View>
      <VirtualList {...list} maxHeight={260} testID="virtual-list-capped" />
    </ControlSection>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { height: 360 },
  card: { borderRadius: ui.radius.card, overflow: 'hidden', backgroundColor: theme.colors.surface },
  header: { padding: ui.space[3] },
}));
