/** The header button for the connectors whose messages a conversation gets, where others can be mounted. */
import { memo, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { onDemand } from '@/components/ui/onDemand';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { clampPopoverSize, POPOVER_SIZES } from '@/components/ui/popover/overlayGeometry';
import { useOverlayBounds } from '@/components/ui/popover/useOverlayBounds';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { inkOn } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const SourceList = onDemand(async () => (await import('./SourceList')).SourceList);

const BADGE_SIZE = 14;

export type SessionSourcesPopoverProps = {
  machineId: string;
  sessionId: string;
  /** The connectors whose messages the conversation gets. */
  mountedSources: readonly string[];
  /** Whether the agent acts without asking, even on messages from a connector. */
  hasWidePermissions: boolean;
};

export const SessionSourcesPopover = memo(function SessionSourcesPopover(props: SessionSourcesPopoverProps) {
  const { colors } = useUnistyles().theme;
  const anchor = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const { width, maxHeight } = clampPopoverSize(
    useOverlayBounds('popover').frame,
    POPOVER_SIZES.sessionSources,
  );
  const count = props.mountedSources.length;
  return (
    <View ref={anchor} collapsable={false}>
      <IconButton
        icon={count > 0 ? 'radio' : 'radio-outline'}
        label={t('inbox.headerSourcesTitle')}
        size={21}
        color={count > 0 ? colors.success : colors.header.tint}
        onPress={() => setOpen(!isOpen)}
        style={styles.trigger}
        testID="header-sources"
      >
        {count > 1 && (
          // White on the success colour itself could not be read.
          <View style={[styles.badge, { backgroundColor: inkOn(colors.success, colors.status.onError) }]}>
            <Text style={styles.badgeText}>{count}</Text>
          </View>
        )}
      </IconButton>
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setOpen(false)}
        placement="bottom-end"
        offset={ui.space[2]}
        width={width}
        maxHeight={maxHeight}
        testID="session-sources"
      >
        <SourceList {...props} onClose={() => setOpen(false)} />
      </FloatingPopover>
    </View>
  );
});

const styles = StyleSheet.create((theme) => ({
  trigger: { width: 36, height: ui.control.input },
  badge: {
    position: 'absolute',
    top: 6,
    right: 0,
    minWidth: BADGE_SIZE,
    minHeight: BADGE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: theme.colors.header.background,
    borderRadius: ui.radius.pill,
    pointerEvents: 'none',
  },
  badgeText: {
    ...semiBoldText(),
    fontSize: 9,
    lineHeight: 11,
    color: theme.colors.status.onError,
    // As in `CountBadge`.
    _web: { lineHeight: 'normal' },
  },
}));
