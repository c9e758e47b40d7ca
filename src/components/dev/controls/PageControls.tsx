import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { DefaultBackButton, Header } from '@/components/ui/header/Header';
import { DetailBackBar, PageTopBar } from '@/components/ui/page/PageTopBar';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { ControlSection } from './ControlSection';

const nothing = () => {};

export function PageControls() {
  return (
    <ControlSection title="Page heads">
      <View style={styles.frame}>
        <Header
          title={<Text>Title</Text>}
          subtitle="Subtitle"
          headerLeft={() => <DefaultBackButton onPress={nothing} />}
          headerRight={() => <Button size="compact" variant="ghost" label="Add" />}
        />
      </View>
      <View style={styles.frame}>
        <PageTopBar right={<Button size="compact" variant="secondary" label="Add" />} />
      </View>
      <View style={styles.frame}>
        <DetailBackBar title="Kitchen computer" backLabel="Machines" onBack={nothing} />
      </View>
      <View style={[styles.frame, styles.page]}>
        <SettingsPage
          title="Storage"
          subtitle="What the app keeps on this device"
          titleAccessory={<Button size="compact" variant="secondary" label="Clear" />}
        >
          <SettingsSection title="Pictures">
            <Text>12 MB</Text>
          </SettingsSection>
        </SettingsPage>
      </View>
    </ControlSection>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: {
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    overflow: 'hidden',
  },
  page: { height: 240 },
}));
