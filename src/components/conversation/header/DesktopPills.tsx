/** Buttons in a persona's header that show and hide the columns beside its conversation. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GlassSurface } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useWobbaDesktopChrome } from '@/components/wobba/desktop/desktopChromeStore';
import { WOBBA_DESKTOP_PILL_HEIGHT } from '@/components/wobba/desktop/desktopMetrics';
import { useWobbaDesktopSidebarCollapsed } from '@/components/wobba/desktop/desktopShellState';
import { dragRegionProps } from '@/platform/desktopWindow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** Expands the collapsed list of conversations. */
export function WobbaChatsPill() {
  const { colors } = useUnistyles().theme;
  // The current value isn't needed: a press sets the list to expanded whatever it was before, so a
  // repeated press changes nothing.
  const [, setCollapsed] = useWobbaDesktopSidebarCollapsed();
  // The drag region 'none' exempts the pill from moving the window, so that a press on it works as
  // a press even inside a draggable header.
  return (
    <PlainPressable
      accessibilityLabel={t('wobbaUi.expandChats')}
      onPress={() => setCollapsed(false)}
      testID="chats-pill"
      {...dragRegionProps('none')}
    >
      <GlassSurface style={styles.pill}>
        <Icon name="menu" size={16} color={colors.text} />
        <Text style={[styles.label, { color: colors.text }]}>{t('wobbaUi.chat')}</Text>
      </GlassSurface>
    </PlainPressable>
  );
}

/** Shows and hides the context column. With `bare`, the surrounding pill provides the glass. */
export function WobbaThreadsPanelPill({ bare = false }: { bare?: boolean }) {
  const { colors } = useUnistyles().theme;
  // The store holds the negative: `railHidden` is true while the column is closed. This is why the
  // selected state, the close icon and the filled background below all depend on `!railHidden`.
  const { railHidden, setRailHidden } = useWobbaDesktopChrome();
  // Text and background swap colours. While the column is hidden, the text colour lies on glass;
  // while it is shown, the surface colour lies on a background in the text colour, which keeps the
  // label legible.
  const color = railHidden ? colors.text : colors.surface;
  // The filled pill needs no glass, so a plain view takes its place. Since the component type
  // changes, React mounts the icon and the label again at each switch, but the pressable around
  // them stays mounted.
  const Pill = railHidden ? GlassSurface : View;
  // The bare form has no visible text or close icon and shows its state by the icon's shape and
  // colour. The accessibility label, which names what a press will do, covers both forms.
  return (
    <PlainPressable
      accessibilityLabel={t(railHidden ? 'i18nWobba.openThreads' : 'i18nWobba.closeThreads')}
      aria-selected={!railHidden}
      onPress={() => setRailHidden(!railHidden)}
      style={bare && styles.bare}
      testID="threads-pill"
      {...dragRegionProps('none')}
    >
      {bare ? (
        <Icon
          name={railHidden ? 'git-branch-outline' : 'git-branch'}
          size={19}
          color={railHidden ? colors.text : colors.radio.active}
        />
      ) : (
        <Pill style={[styles.pill, !railHidden && { backgroundColor: colors.text }]}>
          <Icon name={railHidden ? 'git-branch-outline' : 'git-branch'} size={16} color={color} />
          <Text style={[styles.label, { color }]}>{t('wobbaUi.threads')}</Text>
          {!railHidden && <Icon name="close" size={14} color={color} />}
        </Pill>
      )}
    </PlainPressable>
  );
}

/**
 * A radius of half the height makes the ends of the pill round, so both have to come from the same
 * constant. The bare form has a fixed square instead, with the icon centred in it.
 */
const styles = StyleSheet.create({
  pill: {
    height: WOBBA_DESKTOP_PILL_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: ui.space[3],
    borderRadius: WOBBA_DESKTOP_PILL_HEIGHT / 2,
  },
  label: { ...ui.type.label, ...semiBoldText() },
  bare: {
    width: ui.control.compact,
    height: ui.control.compact,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
