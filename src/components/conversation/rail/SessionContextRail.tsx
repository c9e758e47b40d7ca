/** The column beside a conversation on the desktop, with what its agent works on and uses. */
import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { IconButton } from '@/components/ui/IconButton';
import { SESSION_CONTEXT_RAIL_WIDTH } from '@/components/ui/layout/layoutMetrics';
import { onDemand } from '@/components/ui/onDemand';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import type { RailSectionsProps } from './RailSections';

const CLOSE_SLOP = 8;

const RailSections = onDemand(async () => (await import('./RailSections')).RailSections);

export type SessionContextRailProps = RailSectionsProps & {
  /** The space to keep free at its top. */
  top: number;
  /** Undefined if another control hides the rail. */
  onClose?: () => void;
};

/** Memoized, since the conversation renders with every turn of the agent. */
export const SessionContextRail = memo(function SessionContextRail({
  top,
  onClose,
  ...sections
}: SessionContextRailProps) {
  return (
    <View testID="region-rightpanel" style={[styles.rail, { paddingTop: top + ui.space[4] }]}>
      {onClose && (
        <View style={styles.header}>
          <IconButton
            icon="close"
            size={ui.space[4]}
            label={t('i18nSession.close')}
            hitSlop={CLOSE_SLOP}
            onPress={onClose}
            style={styles.close}
            testID="session-context-rail-close"
          />
        </View>
      )}
      <RailSections {...sections} />
    </View>
  );
});

const styles = StyleSheet.create((theme) => ({
  rail: {
    width: SESSION_CONTEXT_RAIL_WIDTH,
    flexShrink: 0,
    minHeight: 0,
    paddingRight: ui.space[4],
    paddingBottom: ui.space[4],
  },
  header: { alignItems: 'flex-end', paddingBottom: ui.space[2] },
  close: { borderRadius: ui.radius.pill, backgroundColor: theme.colors.surfaceHighest },
}));
