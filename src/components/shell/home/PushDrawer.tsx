/** A side drawer that pushes the page to the right. Pressing the part of the page that stays visible closes it. */
import { useIsFocused } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Keyboard, Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useWobbaTabBarInset } from '@/components/navigation/tabBarInset';
import { useRegisterOverlay } from '@/components/ui/sheet/overlayStore';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import { useScreenCovered } from '@/hooks/useScreenActive';
import { useWindowValue } from '@/hooks/useWindowValue';
import { watchAppState } from '@/platform/appState';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { PUSH_DRAWER_PAGE_RADIUS, pushDrawerVisiblyOpen, pushDrawerWidth } from './pushDrawerGeometry';
import { createPushDrawerMotion } from './pushDrawerMotion';
import { useDrawerFocus } from './useDrawerFocus';

/** The drawer's movement, as a share of the page's. */
const PARALLAX = 0.3;

export function PushDrawer({
  open,
  onOpenChange,
  drawer,
  children,
}: {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  drawer: ReactNode;
  children: ReactNode;
}) {
  const { shadow } = useUnistyles().theme.colors;
  const insets = useSafeAreaInsets();
  const tabBarInset = useWobbaTabBarInset();
  const width = useWindowValue((window) => pushDrawerWidth(window.width));
  const focused = useIsFocused();
  const reducedMotion = useReduceMotion();
  const [shown, setShown] = useState(open);
  const [motion] = useState(() => createPushDrawerMotion({ open, onOpenChange, reducedMotion }, setShown));
  const visible = pushDrawerVisiblyOpen(open, shown);
  // Mounted when first shown. It then stays mounted, which keeps the list's scroll position.
  const [mounted, setMounted] = useState(open);
  if (visible && !mounted) setMounted(true);

  useEffect(
    () => motion.follow({ open, onOpenChange, reducedMotion }),
    [motion, open, onOpenChange, reducedMotion],
  );
  useEffect(() => watchAppState((active) => active && motion.resume()), [motion]);
  useEffect(() => {
    if (!focused) motion.leave();
  }, [motion, focused]);
  useEffect(() => {
    if (open) Keyboard.dismiss();
  }, [open]);
  // It stays open beneath another tab, where it covers nothing.
  const isCovered = useScreenCovered();
  useRegisterOverlay(visible && !isCovered);
  const { drawerRef, pageRef } = useDrawerFocus(open, motion.close);

  const moving = (closedAt: number, openAt: number) => ({
    ...FILL,
    transform: [
      { translateX: motion.progress.interpolate({ inputRange: [0, 1], outputRange: [closedAt, openAt] }) },
    ],
  });
  return (
    <View style={styles.root} {...motion.panHandlers}>
      {mounted && (
        <Animated.View style={{ ...moving(-PARALLAX * width, 0), width }}>
          <View
            ref={drawerRef}
            aria-hidden={!open}
            style={[
              styles.drawer,
              !visible && styles.away,
              { paddingTop: insets.top, paddingBottom: tabBarInset > 0 ? insets.bottom + tabBarInset : 0 },
            ]}
            testID="push-drawer"
          >
            {drawer}
          </View>
        </Animated.View>
      )}
      <Animated.View style={moving(0, width)}>
        <View
          style={[
            styles.page,
            visible && [
              styles.lifted,
              { shadowColor: shadow.color, shadowOpacity: Math.max(2.5 * shadow.opacity, 0.2) },
            ],
          ]}
        >
          <View ref={pageRef} style={[styles.page, styles.clip, visible && styles.rounded]}>
            {children}
          </View>
          <View style={styles.edge} />
          {visible && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={t('i18nWobba.closeSidebar')}
              onPress={motion.close}
              style={styles.cover}
              testID="close-drawer"
            />
          )}
        </View>
      </Animated.View>
    </View>
  );
}

const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

const styles = StyleSheet.create((theme) => ({
  root: {
    flex: 1,
    overflow: 'hidden',
    backgroundColor: theme.colors.groupped.background,
    // With `hidden`, a browser would scroll the drawer to whatever takes the focus on the pushed page.
    _web: { overflow: 'clip' },
  },
  drawer: {
    _web: { touchAction: 'pan-y', outlineStyle: 'none' },
    flex: 1,
    backgroundColor: theme.colors.groupped.background,
  },
  away: { opacity: 0, pointerEvents: 'none', _web: { visibility: 'hidden' } },
  // A browser treats a swipe that begins on the transcript as scrolling, and then reports few of its moves.
  // This strip avoids that. It takes presses too, so buttons must begin beside it.
  edge: { ...FILL, width: ui.space[2], display: 'none', _web: { display: 'flex', touchAction: 'none' } },
  page: { flex: 1, backgroundColor: theme.colors.surface },
  clip: { overflow: 'hidden' },
  rounded: { borderRadius: PUSH_DRAWER_PAGE_RADIUS },
  lifted: {
    borderRadius: PUSH_DRAWER_PAGE_RADIUS,
    shadowRadius: 18,
    shadowOffset: { width: -4, height: 0 },
    elevation: 12,
    _web: { boxShadow: '-4px 0 18px rgba(0, 0, 0, 0.2)' },
  },
  // The border is drawn over the page. Around the page, it would cause a layout of the whole transcript when
  // a drag begins.
  cover: {
    _web: { touchAction: 'none' },
    ...FILL,
    borderRadius: PUSH_DRAWER_PAGE_RADIUS,
    borderWidth: 1,
    borderColor: theme.colors.divider,
  },
}));
