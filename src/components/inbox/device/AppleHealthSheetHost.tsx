/** Explains what the app reads from Apple Health, before the system asks for permission. */
import { useEffect } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { Button } from '@/components/ui/Button';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter } from '@/components/ui/modalCard/AppModalZones';
import { Text } from '@/components/ui/Text';
import {
  type AppleHealthSheetRequest,
  appleHealthSheetStore,
  closeAppleHealthSheet,
  openAppleHealthSheet,
} from '@/sync/inbox/device/appleHealthSheet';
import { type HealthEntryKind, healthEntryModel } from '@/sync/inbox/device/capabilityRows';
import { setExplainPresenter } from '@/sync/inbox/device/nativeDeviceApis';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { AppleHealthBadge } from './AppleHealthBadge';

const WIDTH = 420;
const BADGE_SIZE = 48;

export function AppleHealthSheetHost() {
  const request = useStore(appleHealthSheetStore, (state) => state.request);
  useEffect(() => {
    setExplainPresenter(async () => (await openAppleHealthSheet('agent', 'undetermined')) === 'authorize');
    return () => setExplainPresenter(null);
  }, []);
  return request && <AppleHealthSheet {...request} />;
}

function AppleHealthSheet({ mode, state }: AppleHealthSheetRequest) {
  const kind = healthEntryModel(state);
  const isEntry = mode === 'entry';
  const accepts = isEntry && kind === 'manage' ? 'manage' : 'authorize';
  return (
    <AppModal
      visible
      variant="center"
      width={WIDTH}
      dismissOnBackdrop={false}
      onClose={() => closeAppleHealthSheet('dismiss')}
    >
      <AppModalBody testID="apple-health-sheet" contentContainerStyle={styles.body}>
        <AppleHealthBadge size={BADGE_SIZE} testID="apple-health-badge" />
        {!isEntry && (
          <Text style={styles.notice} testID="apple-health-asked-by-agent">
            {t('connectors.healthAskedByAgent')}
          </Text>
        )}
        <Text style={styles.text} testID="apple-health-purpose">
          {t('connectors.healthSheetBody')}
        </Text>
        <Text style={styles.secondary}>{t('connectors.healthSheetReads')}</Text>
        <Text style={styles.secondary}>{t('connectors.healthSheetDetail')}</Text>
        {isEntry && <Status kind={kind} />}
      </AppModalBody>
      <AppModalFooter>
        <Button
          grow
          variant="ghost"
          label={isEntry ? t('common.cancel') : t('connectors.healthNotNow')}
          onPress={() => closeAppleHealthSheet('dismiss')}
          testID="apple-health-not-now"
        />
        {kind !== 'unavailable' && (
          <Button
            grow
            label={accepts === 'manage' ? t('connectors.healthManage') : t('connectors.healthAuthorize')}
            onPress={() => closeAppleHealthSheet(accepts)}
            testID={`apple-health-${accepts}`}
          />
        )}
      </AppModalFooter>
    </AppModal>
  );
}

function Status({ kind }: { kind: HealthEntryKind }) {
  const status = {
    manage: t('connectors.healthStateAsked'),
    unavailable: t('connectors.healthStateUnavailable'),
    authorize: t('connectors.healthStateNotAsked'),
  };
  return (
    <View style={styles.status} testID="apple-health-status">
      <Text style={styles.caption}>{t('connectors.healthSheetStatus')}</Text>
      <Text style={styles.text}>{status[kind]}</Text>
      {kind === 'manage' && <Text style={styles.secondary}>{t('connectors.healthManageHint')}</Text>}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[4], padding: ui.space[6] },
  notice: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  text: { ...ui.type.body, ...Typography.default(), color: theme.colors.text },
  secondary: { ...ui.type.secondary, ...Typography.default(), color: theme.colors.textSecondary },
  status: {
    gap: ui.space[1],
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHigh,
  },
  caption: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.textSecondary },
}));
