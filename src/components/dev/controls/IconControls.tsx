import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import * as toolIcons from '@/components/tools/toolIcons';
import { FileIcon } from '@/components/ui/FileIcon';
import { Icon } from '@/components/ui/icons/Icon';
import { knownIconNames } from '@/components/ui/icons/isIconName';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { ControlRow, ControlSection } from './ControlSection';

export function IconControls() {
  const { theme } = useUnistyles();
  const { text } = theme.colors;
  return (
    <ControlSection title="Icons">
      <ControlRow label="sizes">
        {[13, 16, 18, 20, 24, 32].map((size) => (
          <Icon key={size} name="settings-outline" size={size} color={text} />
        ))}
      </ControlRow>
      <ControlRow label="tools">
        {Object.entries(toolIcons).map(([name, draw]) => (
          <View key={name}>{draw(18, text)}</View>
        ))}
      </ControlRow>
      <ControlRow label="kinds of files">
        {['a.png', 'a.mp4', 'a.pdf', 'a.csv', 'a.zip', 'a.ts', 'a.unknown'].map((name) => (
          <FileIcon key={name} fileName={name} />
        ))}
      </ControlRow>
      <View style={styles.names}>
        {knownIconNames.map((name) => (
          <View key={name} style={styles.name}>
            <Icon name={name} color={text} />
            <Text style={styles.label}>{name}</Text>
          </View>
        ))}
      </View>
    </ControlSection>
  );
}

const styles = StyleSheet.create((theme) => ({
  names: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[2] },
  name: { width: 88, alignItems: 'center', gap: ui.space[1] },
  label: { fontSize: 10, lineHeight: 13, textAlign: 'center', color: theme.colors.textSecondary },
}));
