/**
 * The command palette's frame. It is aligned to the top, so that the input stays in place while the list
 * grows and shrinks.
 */
import { Pressable, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { movingPart } from '@/components/ui/layer/movingPart';
import { WindowLayer } from '@/components/ui/layer/WindowLayer';
import { useOverlayPlacement } from '@/components/ui/occlusion/useOverlayPlacement';
import type { CustomFrameProps } from '@/modal/customFrames';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function CommandPaletteModal({ config, onClose }: CustomFrameProps) {
  const right = Math.max(0, useOverlayPlacement('palette', { space: 'portal' }).rightInset);
  return (
    <WindowLayer visible onRequestClose={onClose}>
      <Pressable
        {...movingPart('fade')}
        accessibilityRole="button"
        accessibilityLabel={t('modals.closeDialog')}
        tabIndex={-1}
        onPress={onClose}
        style={[styles.backdrop, { right }]}
      />
      <View pointerEvents="box-none" style={[styles.column, { paddingRight: right }]}>
        <View pointerEvents="none" style={styles.spaceAbove} />
        <View {...movingPart('grow')} style={styles.content}>
          {config.draw(onClose)}
        </View>
      </View>
    </WindowLayer>
  );
}

const styles = StyleSheet.create({
  backdrop: { position: 'absolute', top: 0, bottom: 0, left: 0, backgroundColor: 'rgba(15,15,15,0.525)' },
  column: { flex: 1, alignItems: 'center', paddingBottom: ui.space[4] },
  // In a low window, the list needs the room more.
  spaceAbove: { height: '25%', maxHeight: 200 },
  content: { flexShrink: 1, width: '90%', maxWidth: ui.content.reading },
});
