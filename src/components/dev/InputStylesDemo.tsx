/** A gallery of composer styles. The chosen one is shown at the bottom, in the place of a real composer. */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { layout } from '@/components/ui/layout/ContentColumn';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { viewElement } from '@/platform/viewElement';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { devColors } from './devColors';
import { type InputStyleVariant, inputStyleVariants } from './InputStylePreviews';
import { FaceText } from './WhitePage';

const ROOM_FOR_PANEL = 250;

export function InputStylesDemo() {
  const { bottom } = useSafeAreaInsets();
  const [selectedId, setSelectedId] = useState('slack');
  const selected = inputStyleVariants.find(({ id }) => id === selectedId);
  return (
    <View style={styles.page} testID="input-styles-page">
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: ROOM_FOR_PANEL + bottom }]}>
        <View>
          <FaceText face={semiBoldText} style={styles.title}>
            Input Style Variants
          </FaceText>
          <FaceText style={styles.description}>Tap any style to see it applied to the bottom input</FaceText>
        </View>
        {inputStyleVariants.map((variant) => (
          <VariantCard
            key={variant.id}
            variant={variant}
            selected={variant.id === selectedId}
            onPress={() => setSelectedId(variant.id)}
          />
        ))}
      </ScrollView>
      {selected && (
        <View style={[styles.panel, { paddingBottom: ui.space[3] + bottom }]} testID="input-styles-active">
          <View style={styles.column}>
            <FaceText style={styles.active}>{`Active Style: ${selected.name}`}</FaceText>
            <View ref={makeInert} pointerEvents="none">
              {selected.preview}
            </View>
          </View>
        </View>
      )}
    </View>
  );
}

/** Nothing in a preview works, so the keyboard and screen readers must skip it. */
function makeInert(preview: View | null): void {
  const element = viewElement(preview);
  if (element) element.inert = true;
}

type VariantCardProps = { variant: InputStyleVariant; selected: boolean; onPress: () => void };

function VariantCard({ variant, selected, onPress }: VariantCardProps) {
  return (
    <PlainPressable
      role="radio"
      aria-checked={selected}
      aria-label={variant.name}
      onPress={onPress}
      style={[styles.card, selected && styles.selected]}
      testID={`input-styles-${variant.id}`}
    >
      <View style={styles.cardHeader}>
        <FaceText face={semiBoldText} style={styles.name}>
          {variant.name}
        </FaceText>
        {selected && <Icon name="checkmark-circle" size={24} color={devColors.blue} />}
      </View>
      <FaceText style={styles.description}>{variant.description}</FaceText>
      {/* Without this, the preview's text fields would take the press. */}
      <View ref={makeInert} pointerEvents="none" style={styles.preview}>
        {variant.preview}
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: '#F5F5F5' },
  content: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    padding: ui.space[4],
    gap: ui.space[4],
  },
  title: { fontSize: 24, lineHeight: 32 },
  description: { ...ui.type.secondary, color: '#666666' },
  card: {
    padding: ui.space[4],
    borderWidth: 1,
    borderColor: '#E0E0E0',
    borderRadius: ui.radius.control,
    backgroundColor: '#FFFFFF',
  },
  // The padding is reduced by the additional border width, so that nothing moves.
  selected: { padding: ui.space[4] - 1, borderWidth: 2, borderColor: devColors.blue },
  cardHeader: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 26,
  },
  name: { fontSize: 18, lineHeight: 26 },
  preview: { marginTop: ui.space[3], paddingTop: ui.space[3], borderTopWidth: 1, borderColor: '#F0F0F0' },
  panel: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: ui.space[2],
    borderTopWidth: 1,
    borderColor: '#E0E0E0',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 -2px 12px rgba(0, 0, 0, 0.12)',
  },
  column: {
    width: '100%',
    maxWidth: layout.maxWidth,
    alignSelf: 'center',
    paddingHorizontal: ui.space[4],
    gap: ui.space[2],
  },
  active: { fontSize: 12, lineHeight: 18, textAlign: 'center', color: '#666666' },
});
