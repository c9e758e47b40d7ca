import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { ChromeButton, type ChromeTone, useChromeLook } from './chromeLook';
import { type GalleryStep, galleryPositionLabel } from './galleryModel';

type GalleryNav = {
  index: number;
  count: number;
  canPrev: boolean;
  canNext: boolean;
  go: (delta: GalleryStep) => void;
  positionLabel?: string;
  prevLabel?: string;
  nextLabel?: string;
};

type GalleryNavChromeProps = {
  nav: GalleryNav;
  tone: ChromeTone;
  /** The distance of the counter from the top. */
  chromeTop?: number;
  /** The distance of the counter from the left edge. Without it, the counter is centred. */
  counterLeading?: number;
};

const COUNTER_TOP = { overlay: 62, page: ui.space[2] };

/** The counter and the arrows of a gallery, on top of its content. */
export function GalleryNavChrome({
  nav,
  tone,
  chromeTop = COUNTER_TOP[tone],
  counterLeading,
}: GalleryNavChromeProps) {
  const { color, label } = useChromeLook(tone);
  const { index, count, canPrev, canNext, go, positionLabel, prevLabel, nextLabel } = nav;
  if (count <= 1) return null;
  const arrow = { tone, iconSize: 22 };
  const isCentred = counterLeading === undefined;
  return (
    <View pointerEvents="box-none" style={styles.over}>
      <View
        style={[
          styles.counterLine,
          { top: chromeTop },
          isCentred ? styles.centred : { left: counterLeading },
        ]}
      >
        <View testID="gallery-position" style={[label, styles.counter]}>
          <Text style={[styles.position, { color }]}>
            {positionLabel ?? galleryPositionLabel(index, count)}
          </Text>
        </View>
      </View>
      <View pointerEvents="box-none" style={[styles.arrow, styles.prev]}>
        <ChromeButton
          {...arrow}
          icon="chevron-back"
          label={prevLabel ?? t('common.previousImage')}
          disabled={!canPrev}
          onPress={() => go(-1)}
        />
      </View>
      <View pointerEvents="box-none" style={[styles.arrow, styles.next]}>
        <ChromeButton
          {...arrow}
          icon="chevron-forward"
          label={nextLabel ?? t('common.nextImage')}
          disabled={!canNext}
          onPress={() => go(1)}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  over: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
  counterLine: { position: 'absolute', pointerEvents: 'none' },
  centred: { right: 0, left: 0, alignItems: 'center' },
  counter: {
    paddingVertical: ui.space[1],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
  },
  position: { ...ui.type.label, ...semiBoldText() },
  arrow: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    justifyContent: 'center',
  },
  prev: { left: ui.space[4] },
  next: { right: ui.space[4] },
});
