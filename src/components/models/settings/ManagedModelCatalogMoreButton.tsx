/** Hides the editor of the managed models behind a menu, since few users need it. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { ManagedModelCatalogEditor } from './ManagedModelCatalogEditor';

const MENU_WIDTH = 240;
const DIALOG_WIDTH = 560;
const SLOP = 6;

export function ManagedModelCatalogMoreButton({ machineId }: { machineId: string }) {
  const { surfacePressed, textSecondary } = useUnistyles().theme.colors;
  const anchor = useRef<View>(null);
  const [open, setOpen] = useState<'menu' | 'editor' | null>(null);
  const close = () => setOpen(null);

  return (
    <View ref={anchor} collapsable={false} style={styles.anchor}>
      <PlainPressable
        feedback="fill"
        aria-expanded={open === 'menu'}
        accessibilityLabel={t('i18nOther.catalogMore')}
        hitSlop={SLOP}
        onPress={() => setOpen(open ? null : 'menu')}
        style={[styles.pill, open === 'menu' && { backgroundColor: surfacePressed }]}
        testID="profiles-more"
      >
        <Icon name="ellipsis-horizontal" size={16} color={textSecondary} />
        <Text style={styles.label}>{t('i18nOther.catalogMore')}</Text>
      </PlainPressable>
      <FloatingPopover
        visible={open === 'menu'}
        anchorRef={anchor}
        onClose={close}
        width={MENU_WIDTH}
        placement="bottom-end"
        testID="profiles-more-menu"
      >
        <View style={popoverListStyles.list}>
          <MenuRow
            icon="code-slash-outline"
            label={t('i18nSettings.managedModelCatalogAdvanced')}
            hint={t('i18nSettings.managedModelCatalogJSON')}
            onPress={() => setOpen('editor')}
            testID="profiles-more-catalog"
          />
        </View>
      </FloatingPopover>
      {open === 'editor' && (
        <AppModal visible onClose={close} variant="center" width={DIALOG_WIDTH} avoidKeyboard>
          <AppModalHeader title={t('i18nSettings.managedModelCatalogAdvanced')} onClose={close} />
          <AppModalBody contentContainerStyle={styles.body}>
            <ManagedModelCatalogEditor key={machineId} machineId={machineId} />
          </AppModalBody>
        </AppModal>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  anchor: { alignSelf: 'flex-end' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    minHeight: ui.control.compact,
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.pill,
    ...hitArea(SLOP),
  },
  label: { ...ui.type.secondary, color: theme.colors.textSecondary },
  body: { paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
}));
