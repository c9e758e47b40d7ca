/** The style runtime's view of the window, the system and the theme, updated live. */
import { type ReactNode, useState } from 'react';
import { Dimensions, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useListEndInset } from '@/components/navigation/tabBarInset';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { namedIcon } from '@/components/ui/icons/isIconName';
import { layout } from '@/components/ui/layout/ContentColumn';
import { Switch } from '@/components/ui/Switch';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { chooseRuntimeTheme } from '@/theme/styleRuntime';
import { semiBoldText, Typography } from '@/theme/typography';

/** Never changes, for comparison with the width that the runtime reports. */
const FIRST_WIDTH = Dimensions.get('window').width;
const ADAPTIVE_SIZES = ['Tiny', 'Small', 'Medium', 'Large', 'Extra Large'];
/** Height of the tallest status bar without a cut-out for the camera. */
const INSET_WITHOUT_ISLAND = 50;

export function StyleRuntimeDemo() {
  const { theme, rt } = useUnistyles();
  const { themeName, breakpoint, colorScheme, isPortrait } = rt;
  const { width } = rt.screen;
  const orientation = isPortrait ? 'Portrait' : 'Landscape';
  const isDark = colorScheme === 'dark';
  const paddingBottom = useListEndInset() + ui.space[8];

  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, { paddingBottom }]}
      testID="style-runtime-page"
    >
      <Card title="🎨 Theme System">
        <Text>{`Current Theme: ${themeName}`}</Text>
        <Text style={styles.aside}>{`Primary: ${theme.colors.surface}  // TODO: change to primary`}</Text>
        <View style={styles.buttons}>
          {/* This changes only the runtime. After a restart, the app uses the theme from the settings again. */}
          <Button
            label="Light"
            grow
            onPress={() => chooseRuntimeTheme('light')}
            testID="style-runtime-light"
          />
          <Button label="Dark" grow onPress={() => chooseRuntimeTheme('dark')} testID="style-runtime-dark" />
        </View>
      </Card>

      <Card title="📱 Responsive Breakpoints">
        <Text>{`Current: ${breakpoint} (${FIRST_WIDTH}px)`}</Text>
        <View style={styles.breakpoint} testID="style-runtime-breakpoint">
          <Text style={styles.breakpointName}>{`Active Breakpoint: ${breakpoint}`}</Text>
          <Text style={styles.small}>{`Screen width: ${width}px`}</Text>
        </View>
        <View style={styles.boxes}>
          {['Box 1', 'Box 2'].map((name) => (
            <View key={name} style={styles.box}>
              <Text>{name}</Text>
            </View>
          ))}
        </View>
      </Card>

      <Card title="🔄 Orientation Styles">
        <View style={styles.orientation}>
          <Icon
            name={namedIcon(isPortrait ? 'phone-portrait' : 'phone-landscape', 'phone-portrait-outline')}
            size={24}
            color="#FFFFFF"
          />
          <Text style={styles.orientationName}>{orientation}</Text>
        </View>
      </Card>

      <Card title="🎯 Adaptive Components">
        <Text style={styles.aside}>Padding and border radius adapt to screen size</Text>
        {ADAPTIVE_SIZES.map((size) => (
          <View key={size} style={styles.adaptive}>
            <Text style={styles.adaptiveText}>{`${size} - Adapts to ${breakpoint}`}</Text>
          </View>
        ))}
      </Card>

      <Card title="⚙️ Runtime Information">
        <RuntimeDetails />
        <Button variant="secondary" label={`Toggle Color Scheme (${colorScheme})`} onPress={() => {}} />
      </Card>

      <Card title="🌙 Color Scheme">
        <View style={[styles.scheme, isDark && styles.schemeDark]}>
          <Text style={[styles.schemeTitle, { color: isDark ? '#FFFFFF' : '#000000' }]}>
            {`Current color scheme: ${colorScheme}`}
          </Text>
          <Text style={[ui.type.secondary, { color: isDark ? '#BDC3C7' : '#7F8C8D' }]}>
            This box adapts to system color scheme
          </Text>
        </View>
      </Card>

      <Card title="⚡ Performance Note" isNotice>
        <Text style={styles.notice}>
          The style runtime prepares these styles when the app is built and optimizes them while it runs. None
          of the responsive features shown here costs any performance.
        </Text>
      </Card>
    </ScrollView>
  );
}

function Card({ title, isNotice, children }: { title: string; isNotice?: boolean; children: ReactNode }) {
  return (
    <View style={[styles.card, isNotice && styles.noticeCard]}>
      <Text style={[styles.title, isNotice && styles.notice]}>{title}</Text>
      {children}
    </View>
  );
}

function RuntimeDetails() {
  const { rt } = useUnistyles();
  const [isShown, setShown] = useState(true);
  const { themeName, breakpoint, colorScheme, contentSizeCategory, isPortrait } = rt;
  const { width, height } = rt.screen;
  const { top, bottom, left, right } = rt.insets;
  const rows = [
    `Theme: ${themeName}`,
    `Breakpoint: ${breakpoint}`,
    `Screen: ${width} × ${height}`,
    `Orientation: ${isPortrait ? 'Portrait' : 'Landscape'}`,
    `Color Scheme: ${colorScheme}`,
    `Content Size: ${contentSizeCategory}`,
    `Has Dynamic Island: ${top > INSET_WITHOUT_ISLAND ? 'Yes' : 'No'}`,
    `Safe Insets: T:${top} B:${bottom} L:${left} R:${right}`,
  ];
  return (
    <>
      <View style={styles.switchRow}>
        <Text>Show Runtime Details</Text>
        <Switch accessibilityLabel="Show Runtime Details" value={isShown} onValueChange={setShown} />
      </View>
      {isShown && (
        <View testID="style-runtime-details">
          {rows.map((row) => (
            <Text key={row} style={styles.detail}>
              {row}
            </Text>
          ))}
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create((theme, rt) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  content: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    padding: ui.space[4],
    gap: ui.space[4],
  },
  card: {
    gap: ui.space[3],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.surfaceHigh,
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.12)',
  },
  title: { ...ui.type.heading, ...semiBoldText(), color: theme.colors.text },
  aside: { ...ui.type.secondary, opacity: 0.8 },
  small: { fontSize: 12, lineHeight: 18, color: '#000000' },
  buttons: { flexDirection: 'row', gap: ui.space[3] },
  breakpoint: {
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    backgroundColor: { xs: '#FF6B6B', sm: '#4ECDC4', md: '#45B7D1', lg: '#96CEB4', xl: '#FECA57' },
  },
  breakpointName: { fontSize: { xs: 12, sm: 14, md: 16, lg: 18, xl: 20 }, color: '#000000' },
  boxes: { flexDirection: { xs: 'column', md: 'row' }, gap: ui.space[2] },
  box: {
    flexGrow: 1,
    alignItems: 'center',
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHighest,
  },
  orientation: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[2],
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    // The runtime's own orientation keys would depend on the window in browsers, while this flag depends on
    // the screen.
    backgroundColor: rt.isPortrait ? '#E74C3C' : '#2ECC71',
  },
  orientationName: { ...ui.type.body, color: '#FFFFFF' },
  adaptive: {
    padding: { xs: 8, sm: 12, md: 16, lg: 20, xl: 24 },
    borderRadius: { xs: 4, sm: 6, md: 8, lg: 10, xl: 12 },
    backgroundColor: theme.colors.surfaceHighest,
  },
  adaptiveText: { fontSize: { xs: 12, sm: 14, md: 16, lg: 18, xl: 20 } },
  switchRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  detail: { ...ui.type.secondary, ...Typography.mono(), color: theme.colors.textSecondary },
  scheme: {
    alignItems: 'center',
    gap: ui.space[1],
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    backgroundColor: '#ECF0F1',
  },
  schemeDark: { backgroundColor: '#2C3E50' },
  schemeTitle: { fontSize: 16, lineHeight: 24, fontWeight: '600', textAlign: 'center' },
  noticeCard: { borderWidth: 1, borderColor: '#FFEAA7', backgroundColor: '#FFF3CD' },
  notice: { color: '#856404' },
}));
