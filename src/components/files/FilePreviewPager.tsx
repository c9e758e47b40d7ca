/** Shows one file, and leads to its neighbours: by buttons, by a swipe and by the arrow keys. */
import { Fragment, type ReactNode, useRef, useState } from 'react';
import { type GestureResponderEvent, type NativeTouchEvent, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PreviewEntry } from '@/components/fileCards/previewEntries';
import { type GalleryStep, gallerySwipeDirection } from '@/components/media/galleryModel';
import { useGalleryKeyboard } from '@/components/media/useGalleryKeyboard';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { PreviewImageSinkContext } from './PreviewInlineImage';
import { type PreviewNavigation, usePreviewNavigation } from './usePreviewNavigation';

type FilePreviewPagerProps = { initial: PreviewEntry; render: (entry: PreviewEntry) => ReactNode };

export function FilePreviewPager({ initial, render }: FilePreviewPagerProps) {
  const { entry, entryKey, navigation } = usePreviewNavigation(initial);
  /** The file whose picture is zoomed in: a finger then moves the picture. */
  const [zoomedKey, setZoomedKey] = useState<string | null>(null);
  useGalleryKeyboard(navigation, true);
  const go = (step: GalleryStep) => navigation?.go(step);
  const swipe = useSwipe(navigation && zoomedKey !== entryKey ? go : null);
  const onZoomChange = (zoomed: boolean) => setZoomedKey(zoomed ? entryKey : null);

  return (
    <View style={styles.pager} testID="file-preview-pager" {...swipe}>
      <View style={styles.preview}>
        <PreviewImageSinkContext value={{ go, onZoomChange }}>
          <Fragment key={entryKey}>{render(entry)}</Fragment>
        </PreviewImageSinkContext>
      </View>
      {navigation && <PagerBar navigation={navigation} />}
    </View>
  );
}

function PagerBar({ navigation: { index, count, canPrev, canNext, go } }: { navigation: PreviewNavigation }) {
  return (
    <View style={styles.bar} testID="file-pager-bar">
      <PagerButton step={-1} disabled={!canPrev} onPress={go} />
      <Text style={styles.position} testID="file-pager-position">
        {t('files.pagerPosition', { index: index + 1, count })}
      </Text>
      <PagerButton step={1} disabled={!canNext} onPress={go} />
    </View>
  );
}

type PagerButtonProps = { step: GalleryStep; disabled: boolean; onPress: (step: GalleryStep) => void };

function PagerButton({ step, disabled, onPress }: PagerButtonProps) {
  const { colors } = useUnistyles().theme;
  const isBack = step < 0;
  const label = t(isBack ? 'files.previousFile' : 'files.nextFile');
  return (
    <PlainPressable
      aria-label={label}
      disabled={disabled}
      hitSlop={8}
      onPress={() => onPress(step)}
      testID={isBack ? 'file-pager-prev' : 'file-pager-next'}
      style={[styles.button, disabled && styles.dimmed]}
    >
      {isBack && <Icon name="chevron-back" size={16} color={colors.text} />}
      <Text style={styles.label}>{label}</Text>
      {!isBack && <Icon name="chevron-forward" size={16} color={colors.text} />}
    </PlainPressable>
  );
}

/** Touch handlers that recognise a swipe. A touch that scrolls something sideways doesn't count as one. */
function useSwipe(onSwipe: ((step: GalleryStep) => void) | null) {
  const start = useRef<{ x: number; y: number } | null>(null);
  if (!onSwipe) return null;
  return {
    onTouchStart: ({ nativeEvent }: GestureResponderEvent) => {
      const isOneFinger = nativeEvent.touches.length === 1;
      start.current = isOneFinger && !scrollsSideways(nativeEvent.target) ? placeOf(nativeEvent) : null;
    },
    onTouchCancel: () => {
      start.current = null;
    },
    onTouchEnd: ({ nativeEvent }: GestureResponderEvent) => {
      const from = start.current;
      start.current = null;
      const to = placeOf(nativeEvent);
      const step = from && gallerySwipeDirection({ scale: 1, dx: to.x - from.x, dy: to.y - from.y });
      if (step) onSwipe(step);
    },
  };
}

/** In browsers only the touches have a position, and not the event itself. */
function placeOf(event: NativeTouchEvent): { x: number; y: number } {
  const { pageX, pageY } = event.changedTouches[0] ?? event;
  return { x: pageX, y: pageY };
}

/** On phones the system cancels the touch when something scrolls; browsers don't. */
function scrollsSideways(target: unknown): boolean {
  if (typeof Element === 'undefined' || !(target instanceof Element)) return false;
  for (let element: Element | null = target; element; element = element.parentElement) {
    const isWider = element.scrollWidth > element.clientWidth;
    if (isWider && /auto|scroll/.test(getComputedStyle(element).overflowX)) return true;
  }
  return false;
}

const styles = StyleSheet.create((theme) => ({
  pager: { flex: 1, minHeight: 0, backgroundColor: theme.colors.surface },
  preview: { flex: 1, minHeight: 0 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: ui.control.input,
    paddingHorizontal: ui.space[4],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
  position: { ...ui.type.secondary, color: theme.colors.textSecondary },
  button: { flexDirection: 'row', alignItems: 'center', gap: ui.space[1], minHeight: ui.control.compact },
  dimmed: { opacity: 0.35 },
  label: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
}));
