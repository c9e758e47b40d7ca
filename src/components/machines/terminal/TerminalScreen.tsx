/** Lets the user approve a terminal that requests access to the account, by a link that was opened on this device. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { QR_LOGIN_PREFIX } from '@/auth/account/qrLogin';
import { useLeavePage } from '@/components/navigation/navActions';
import { accountInWords } from '@/components/signIn/accountInWords';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { useConnectTerminal } from '@/components/signIn/useConnectTerminal';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { ItemList } from '@/components/ui/ItemList';
import { Icon } from '@/components/ui/icons/Icon';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PressGuard } from '@/components/ui/PressGuard';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { watchWindowFocus } from '@/platform/appState';
import { useProfile } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

const REQUEST_KEY = /^[\w-]+$/;
const KEY_CHARS_SHOWN = 12;

export function TerminalScreen() {
  const { colors } = useUnistyles().theme;
  const key = terminalRequestKey(useLocalSearchParams());
  const signedIn = useIsSignedIn();
  const account = accountInWords(useProfile());
  const { processAuthUrl } = useConnectTerminal();
  const { run, busy } = useAction({ key });
  const leave = useLeavePage('/');
  // If the link of another terminal is opened, its request replaces this one on the same page.
  const shownKey = useRef(key);
  useEffect(() => {
    shownKey.current = key;
  }, [key]);
  // A website can open this page behind a small window, which closes between the two clicks of a double click.
  const [returns, setReturns] = useState(0);
  useEffect(() => watchWindowFocus(() => setReturns((count) => count + 1)), []);
  if (!key) {
    return (
      <View style={styles.page} testID="terminal-invalid">
        <CenteredNotice
          icon="warning-outline"
          iconColor={colors.textDestructive}
          title={t('terminal.invalidConnectionLink')}
          hint={t('terminal.invalidConnectionLinkDescription')}
        />
      </View>
    );
  }

  if (!signedIn) return <BrowserAuthEntry subtitle={t('terminal.signInToAnswer')} />;

  const accept = () =>
    run(() => processAuthUrl(QR_LOGIN_PREFIX + key), {
      onDone: (isApproved) => {
        if (isApproved && shownKey.current === key) leave();
      },
    });
  return (
    <ItemList testID="screen-terminal">
      <ContentColumn style={styles.notice}>
        <Icon name="terminal-outline" size={48} color={colors.textSecondary} />
        <Text accessibilityRole="header" aria-level={2} style={styles.title}>
          {t('terminal.connectTerminal')}
        </Text>
        <Text style={styles.text}>{t('terminal.terminalRequestDescription')}</Text>
      </ContentColumn>
      <ItemGroup title={t('terminal.connectionDetails')}>
        {!!account && <Item title={t('terminal.account')} subtitle={account} testID="terminal-account" />}
        <Item
          title={t('terminal.publicKey')}
          detail={`${key.slice(0, KEY_CHARS_SHOWN)}...`}
          detailStyle={styles.detail}
        />
        <Item
          title={t('terminal.encryption')}
          detail={t('terminal.endToEndEncrypted')}
          detailStyle={styles.detail}
        />
      </ItemGroup>
      <ContentColumn padded={false} style={styles.warningPlace}>
        <View style={styles.warning}>
          <Icon
            name="warning-outline"
            size={ui.type.bodySmall.lineHeight}
            color={colors.box.warning.border}
          />
          <Text style={styles.warningText}>{t('terminal.acceptWarning')}</Text>
        </View>
      </ContentColumn>
      <ContentColumn padded={false} style={styles.buttons}>
        {/* The link may have been pressed where this button appears. */}
        <PressGuard request={`${key} ${returns}`}>
          <Button
            label={busy ? t('terminal.connecting') : t('terminal.acceptConnection')}
            size="large"
            loading={busy}
            onPress={() => void accept()}
            testID="terminal-accept"
          />
        </PressGuard>
        <Button
          label={t('terminal.reject')}
          variant="secondary"
          size="large"
          disabled={busy}
          onPress={leave}
          testID="terminal-reject"
        />
      </ContentColumn>
      <ItemGroup title={t('terminal.security')} footer={t('terminal.securityFooterDevice')}>
        <Item title={t('terminal.clientSideProcessing')} subtitle={t('terminal.linkProcessedOnDevice')} />
      </ItemGroup>
    </ItemList>
  );
}

/**
 * The link is "pellu://terminal?" followed by the key, which the router therefore treats as the name of a
 * parameter.
 */
function terminalRequestKey(params: Readonly<Record<string, unknown>>): string | undefined {
  return Object.keys(params).find((name) => REQUEST_KEY.test(name) && params[name] === '');
}

const styles = StyleSheet.create((theme) => ({
  // In some languages, a larger font would break the only word of the title.
  detail: { ...ui.type.secondary, maxWidth: '70%' },
  page: { flex: 1, backgroundColor: theme.colors.groupped.background },
  notice: { alignItems: 'center', gap: ui.space[2], paddingVertical: ui.space[6] },
  title: { ...ui.type.title, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  text: {
    ...ui.type.secondary,
    maxWidth: ui.content.dialog,
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
  warningPlace: { paddingTop: ui.space[4], paddingHorizontal: ui.space[4] },
  warning: {
    flexDirection: 'row',
    gap: ui.space[3],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.box.warning.background,
  },
  warningText: { ...ui.type.bodySmall, flex: 1, color: theme.colors.text },
  buttons: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    gap: ui.space[3],
    paddingTop: ui.space[4],
    paddingHorizontal: ui.space[4],
  },
}));
