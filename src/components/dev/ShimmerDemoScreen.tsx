/** Shapes for the shimmer effect. They serve only as a mask, so their own colours are invisible. */
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ShimmerView, type ShimmerViewProps } from '@/components/tools/ShimmerView';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { Icon } from '@/components/ui/icons/Icon';
import { Text } from '@/components/ui/Text';

const MASK = '#000000';
const GREYS = ['#D0D0D0', '#E8E8E8', '#FFFFFF', '#E8E8E8', '#D0D0D0'] as const;
const PINKS = ['#FFE4E1', '#FFF0F5', '#FFFFFF', '#FFF0F5', '#FFE4E1'] as const;
const TEALS = ['#E0F2F1', '#B2DFDB', '#80CBC4', '#B2DFDB', '#E0F2F1'] as const;

export function ShimmerDemoScreen() {
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content} testID="shimmer-demo">
      <Text accessibilityRole="header" style={styles.title}>
        Shimmer View Examples
      </Text>
      <Text style={styles.intro}>Various examples of shimmer effects using children as masks</Text>

      <ExampleGroup title="Text Shimmer">
        <Example size={[300, 60]}>
          <MaskText size={24}>Loading Content...</MaskText>
        </Example>
        <Example size={[350, 100]} shimmerColors={GREYS}>
          <MaskText size={28}>Awesome Title</MaskText>
          <Text style={styles.subtitle}>This is a subtitle with shimmer effect</Text>
        </Example>
      </ExampleGroup>

      <ExampleGroup title="Icon Shimmer">
        <Example size={[100, 100]} duration={1000}>
          <Icon name="logo-github" size={80} color={MASK} />
        </Example>
      </ExampleGroup>

      <ExampleGroup title="Card Skeleton">
        <Example size={[350, 120]}>
          <View style={styles.card}>
            <View style={styles.cardHead}>
              <View style={[styles.shape, styles.avatar]} />
              <View style={styles.cardLines}>
                <Bar width="60%" height={16} />
                <Bar width="40%" height={12} />
              </View>
            </View>
            <Bar width="100%" height={12} />
            <Bar width="80%" height={12} />
          </View>
        </Example>
      </ExampleGroup>

      <ExampleGroup title="Custom Colors">
        <Example size={[300, 60]} shimmerColors={PINKS} duration={2000}>
          <MaskText size={24}>Pink Shimmer</MaskText>
        </Example>
        <Example size={[300, 60]} shimmerColors={TEALS} shimmerWidthPercent={120}>
          <MaskText size={24}>Teal Shimmer</MaskText>
        </Example>
      </ExampleGroup>

      <ExampleGroup title="Complex Shapes">
        <Example size={[200, 200]}>
          <View style={styles.shapes}>
            <View style={[styles.shape, styles.largeCircle]} />
            <View style={[styles.shape, styles.pill]} />
            <View style={[styles.shape, styles.smallCircle]} />
          </View>
        </Example>
      </ExampleGroup>

      <ExampleGroup title="Full Width Example">
        <Example size={['100%', 80]}>
          <MaskText size={20}>Full Width Shimmer Effect</MaskText>
        </Example>
      </ExampleGroup>
    </ScrollView>
  );
}

/** The page is light even in the dark theme. */
function ExampleGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <ItemGroup title={title} titleStyle={styles.groupTitle} containerStyle={styles.group}>
      {children}
    </ItemGroup>
  );
}

type Width = number | `${number}%`;

function Example({
  size: [width, height],
  children,
  ...shimmer
}: { size: readonly [Width, number]; children: ReactNode } & Omit<ShimmerViewProps, 'style'>) {
  return (
    <View style={styles.example}>
      <ShimmerView {...shimmer} style={{ width, height, maxWidth: '100%' }}>
        <View style={[styles.mask, { height }]}>{children}</View>
      </ShimmerView>
    </View>
  );
}

function MaskText({ size, children }: { size: number; children: string }) {
  return <Text style={[styles.maskText, { fontSize: size, lineHeight: size * 1.3 }]}>{children}</Text>;
}

function Bar({ width, height }: { width: Width; height: number }) {
  return <View style={[styles.shape, styles.bar, { width, height }]} />;
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#F5F5F5' },
  content: { paddingVertical: 20 },
  title: { fontSize: 24, lineHeight: 32, fontWeight: 'bold', textAlign: 'center', color: '#111111' },
  intro: { marginTop: 8, paddingHorizontal: 16, textAlign: 'center', color: '#666666' },
  group: { backgroundColor: '#FFFFFF' },
  groupTitle: { color: '#666666' },
  example: { alignItems: 'center', padding: 20, backgroundColor: '#FFFFFF' },
  mask: { alignItems: 'center', justifyContent: 'center' },
  maskText: { fontWeight: 'bold', textAlign: 'center', color: MASK },
  subtitle: { fontSize: 16, lineHeight: 22, textAlign: 'center', color: MASK },
  shape: { backgroundColor: MASK },
  card: { width: '100%', gap: 8 },
  cardHead: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  cardLines: { flex: 1, gap: 8 },
  avatar: { width: 50, height: 50, borderRadius: 25 },
  bar: { borderRadius: 4 },
  shapes: { alignItems: 'center', gap: 20 },
  largeCircle: { width: 100, height: 100, borderRadius: 50 },
  pill: { width: 150, height: 40, borderRadius: 8 },
  smallCircle: { width: 40, height: 40, borderRadius: 20 },
});
