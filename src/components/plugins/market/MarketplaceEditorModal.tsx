/** Sets the address from which a machine gets one of its catalogues, or goes back to the built-in one. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { FormSubmit } from '@/components/ui/formSubmit';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { FailureText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { showToast } from '@/components/ui/toast/toast';
import { useAction } from '@/hooks/useAction';
import { useIsMounted } from '@/hooks/useIsMounted';
import { Modal } from '@/modal';
import { askAbout } from '@/sync/machines/machineInWords';
import { type MachineAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import {
  type MarketConfigEntry,
  type MarketType,
  machineResetMarketConfig,
  machineSetMarketConfig,
} from '@/sync/ops/marketsAndAgents';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { finishedMarket, isAuthAllowed, type MarketDraft, marketName } from './marketSource';

const WIDTH = 480;

export type MarketEditorMode = 'settings' | 'add';

export function MarketplaceEditorModal({
  machineId,
  marketType,
  mode,
  source,
  reload,
  onClose,
}: {
  machineId: string;
  marketType: MarketType;
  mode: MarketEditorMode;
  source: MarketConfigEntry | null;
  reload: () => Promise<void>;
  onClose: () => void;
}) {
  const isAdding = mode === 'add';
  // The source may still be loading: saving must not drop an authorization that arrives late.
  const [typed, setTyped] = useState<Partial<MarketDraft>>({});
  const current = isAdding ? null : source;
  const draft: MarketDraft = { url: current?.url ?? '', auth: current?.authHeader ?? '', ...typed };
  const [error, setError] = useState('');
  const { run, busy } = useAction();
  const name = marketName(marketType);
  const market = finishedMarket(draft);
  const isOpen = useIsMounted();

  const change = (operation: () => Promise<MachineAnswer>) => {
    setError('');
    const changeAndReload = async () => {
      unwrapOrThrow(await operation(), t('skills.marketSaveFailed'));
      await reload();
    };
    const title = t('skills.marketSettingsTitle', { name });
    void run(changeAndReload, {
      onDone: () => {
        if (isOpen.current) onClose();
        else showToast({ title, message: t('i18nFinal.done') });
      },
      onFailure: (_failure, words) => (isOpen.current ? setError(words) : Modal.alert(title, words)),
    });
  };
  const save = async () => {
    if (!market || busy) return;
    if (isAdding && source?.persisted) {
      const isConfirmed = await Modal.confirm(
        t('skills.marketReplaceConfirmTitle', { name }),
        askAbout(machineId, t('skills.marketReplaceConfirmBody', { url: source.url ?? '' })),
        { confirmText: t('skills.marketReplaceConfirmAction') },
      );
      if (!isConfirmed) return;
    }
    change(() => machineSetMarketConfig(machineId, marketType, market.url, market.authHeader));
  };

  return (
    <AppModal visible onClose={onClose} variant="center" width={WIDTH} avoidKeyboard>
      <AppModalHeader
        title={t(isAdding ? 'skills.marketMenuAdd' : 'skills.marketSettingsTitle', { name })}
        subtitle={t(isAdding ? 'skills.marketAddSubtitle' : 'skills.marketSettingsSubtitle')}
        onClose={onClose}
      />
      <AppModalBody contentContainerStyle={styles.body} testID="market-editor">
        {!isAdding && <SourceCard source={source} />}
        <FormSubmit value={save}>
          <FormField
            label={t('skills.marketUrlLabel')}
            hint={isAdding && source?.persisted ? t('skills.marketAddReplaceHint') : undefined}
          >
            <TextField
              autoFocus
              value={draft.url}
              onChangeText={(url) => setTyped({ ...typed, url })}
              placeholder="https://"
              keyboardType="url"
              autoCapitalize="none"
              autoCorrect={false}
              testID="market-url"
            />
          </FormField>
          <FormField
            label={t('skills.marketAuthLabel')}
            hint={t('skills.marketAuthHint')}
            error={isAuthAllowed(draft) ? undefined : t('skills.marketAuthInvalid')}
          >
            <TextField
              value={draft.auth}
              onChangeText={(auth) => setTyped({ ...typed, auth })}
              error={!isAuthAllowed(draft)}
              placeholder="secret://vault/…"
              autoComplete="off"
              autoCapitalize="none"
              autoCorrect={false}
              testID="market-auth"
            />
          </FormField>
        </FormSubmit>
        {!!error && <FailureText>{error}</FailureText>}
      </AppModalBody>
      <AppModalFooter>
        {!isAdding && source?.persisted && (
          <View style={styles.start}>
            <ModalButton
              variant="ghost"
              label={t('skills.marketResetDefault')}
              disabled={busy}
              onPress={() => change(() => machineResetMarketConfig(machineId, marketType))}
              testID="market-reset"
            />
          </View>
        )}
        <ModalButton variant="secondary" label={t('common.cancel')} disabled={busy} onPress={onClose} />
        <Button
          size="compact"
          label={isAdding ? t('skills.marketAddAction') : t('common.save')}
          disabled={!market}
          loading={busy}
          onPress={() => void save()}
          testID="market-save"
        />
      </AppModalFooter>
    </AppModal>
  );
}

function SourceCard({ source }: { source: MarketConfigEntry | null }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const isCustom = source?.persisted === true;
  return (
    <Surface tone="muted" padding={3} style={styles.source}>
      <Icon name={isCustom ? 'link-outline' : 'cube-outline'} size={20} color={textSecondary} />
      <View style={styles.words}>
        <Text style={styles.sourceTitle}>
          {t(isCustom ? 'skills.marketSourceCustom' : 'skills.marketSourceDefault')}
        </Text>
        <Text numberOfLines={1} style={styles.address}>
          {source?.url || t('skills.marketSourceNone')}
        </Text>
      </View>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  body: { gap: ui.space[4], paddingHorizontal: ui.space[6], paddingVertical: ui.space[4] },
  source: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  words: { flex: 1, minWidth: 0 },
  sourceTitle: { ...ui.type.secondary, ...semiBoldText(), color: theme.colors.text },
  address: { ...ui.type.caption, ...Typography.mono(), color: theme.colors.textSecondary },
  start: { flex: 1, alignItems: 'flex-start' },
}));
