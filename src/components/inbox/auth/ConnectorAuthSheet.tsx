/** A dialog with every way to authorize a connector. It stays open after the authorization until the user closes it. */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button, type ButtonProps } from '@/components/ui/Button';
import { IconButton } from '@/components/ui/IconButton';
import { Icon } from '@/components/ui/icons/Icon';
import { AppModalBody } from '@/components/ui/modalCard/AppModalZones';
import { useDialogWords } from '@/components/ui/modalCard/dialogWords';
import { ModalCloseButton } from '@/components/ui/modalCard/ModalButton';
import { FailureText, StatusText, type StatusTone } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { VendorWebsite } from '@/components/ui/VendorWebsite';
import { useWindowValue } from '@/hooks/useWindowValue';
import { SHOWS_WEBSITES } from '@/platform/PageWebView';
import type { ConnectorAuthTarget } from '@/sync/inbox/connectorAuthTarget';
import { getCurrentLanguage } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { ConnectorIcon } from '../ConnectorIcon';
import { connectorAuthCopy } from './connectorAuthCopy';
import { type ConnectorAuthProps, useConnectorAuth } from './useConnectorAuth';

const WIDTH = 420;
const HEIGHT_WITH_PAGE = 680;
const WINDOW_SHARE = 0.9;

type Auth = ReturnType<typeof useConnectorAuth>;

export function ConnectorAuthSheet(props: ConnectorAuthProps) {
  const { target, onClose } = props;
  const copy = connectorAuthCopy(getCurrentLanguage());
  const auth = useConnectorAuth(props);
  const { titleId } = useDialogWords();
  const maxHeight = useWindowValue((window) => window.height) * WINDOW_SHARE;
  const refresh = auth.isBusy ? (
    <ActivityIndicator size="small" />
  ) : (
    <IconButton
      icon="refresh"
      label={copy.recheckStatus}
      onPress={auth.refresh}
      testID="connector-auth-refresh"
    />
  );
  return (
    <Surface
      border
      padding={0}
      style={[styles.card, !!target.authorizeUrl && styles.tall, { maxHeight }]}
      testID="connector-auth-sheet"
    >
      <View style={styles.head}>
        <ModalCloseButton onPress={onClose} />
        <Text id={titleId} accessibilityRole="header" numberOfLines={1} style={styles.title}>
          {target.userCode ? copy.deviceAuthTitle : target.name}
        </Text>
        <View style={styles.refresh}>{refresh}</View>
      </View>
      <AppModalBody
        style={!!target.authorizeUrl && styles.fill}
        contentContainerStyle={[styles.body, !!target.authorizeUrl && styles.grown]}
      >
        <Hero target={target} auth={auth} />
        {!!target.userCode && (
          <Surface tone="muted" style={styles.code}>
            <Text style={styles.secondary}>{copy.deviceCodeLabel}</Text>
            <Text selectable style={styles.userCode} testID="connector-auth-code">
              {target.userCode}
            </Text>
          </Surface>
        )}
        {!!auth.error && <FailureText testID="connector-auth-error">{auth.error}</FailureText>}
        {target.authorizeUrl ? (
          <VendorPage key={auth.pageKey} url={target.authorizeUrl} target={target} auth={auth} />
        ) : (
          <Actions auth={auth} offersHostLogin={!!target.supportsHostAuthLaunch} onClose={onClose} />
        )}
      </AppModalBody>
    </Surface>
  );
}

function Hero({ target, auth }: { target: ConnectorAuthTarget; auth: Auth }) {
  const copy = connectorAuthCopy(getCurrentLanguage());
  const [word, tone]: [string, StatusTone] = auth.isAuthorized
    ? [copy.connectedBadge, 'good']
    : auth.isBusy
      ? [copy.checkingBadge, 'warning']
      : [copy.waitingBadge, 'off'];
  return (
    <View style={styles.hero}>
      <ConnectorIcon {...target.icon} size={48} />
      <Text numberOfLines={2} style={styles.name}>
        {target.name}
      </Text>
      {!!target.description && (
        <Text numberOfLines={2} style={styles.secondary}>
          {target.description}
        </Text>
      )}
      <StatusText
        hasDot
        tone={tone}
        style={styles.state}
        textStyle={tone === 'warning' && styles.checking}
        testID="connector-auth-state"
      >
        {word}
      </StatusText>
    </View>
  );
}

function VendorPage({ url, target, auth }: { url: string; target: ConnectorAuthTarget; auth: Auth }) {
  const copy = connectorAuthCopy(getCurrentLanguage());
  return (
    <>
      {SHOWS_WEBSITES ? (
        <View style={styles.page}>
          <VendorWebsite
            url={url}
            allowLoad={auth.follow}
            onNavigation={auth.follow}
            title={target.name}
            testID="connector-auth-page"
          />
        </View>
      ) : (
        <Button
          label={copy.openExternalBrowser}
          action={() => openExternalUrl(url)}
          testID="connector-auth-browser"
        />
      )}
      {auth.openApp && (
        <Surface tone="muted" padding={3} style={styles.banner}>
          <ConnectorIcon {...target.icon} size={24} />
          <Text style={styles.bannerText}>{copy.nativeAppBanner}</Text>
          <Button
            label={copy.openNativeAppShort}
            size="compact"
            onPress={auth.openApp}
            testID="connector-auth-open-app"
          />
        </Surface>
      )}
    </>
  );
}

/** The buttons for the available ways. The first one is recommended, and therefore the primary button. */
function Actions({
  auth,
  offersHostLogin,
  onClose,
}: {
  auth: Auth;
  offersHostLogin: boolean;
  onClose: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const copy = connectorAuthCopy(getCurrentLanguage());
  const { openApp, continueWithAgent, isAuthorized, isBusy } = auth;
  const variantAfter = (isOffered: boolean): ButtonProps['variant'] => (isOffered ? 'secondary' : 'primary');
  const openIcon: ReactNode = <Icon name="open-outline" size={18} color={colors.accent.on} />;
  return (
    <View style={styles.actions}>
      {openApp && (
        <Button
          label={copy.openNativeApp}
          leading={openIcon}
          onPress={openApp}
          testID="connector-auth-open-app"
        />
      )}
      {offersHostLogin && (
        <Button
          label={copy.launchHostAuth}
          variant={variantAfter(!!openApp)}
          loading={isBusy}
          onPress={auth.launchOnHost}
          testID="connector-auth-host"
        />
      )}
      {continueWithAgent && (
        <Button
          label={copy.continueWithAgent}
          variant={variantAfter(!!openApp || offersHostLogin)}
          onPress={continueWithAgent}
          testID="connector-auth-agent"
        />
      )}
      <Button
        label={isAuthorized ? copy.done : copy.recheckStatus}
        variant="ghost"
        size="compact"
        onPress={isAuthorized ? onClose : auth.refresh}
        testID="connector-auth-end"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { width: WIDTH, maxWidth: '95%', overflow: 'hidden', borderRadius: 20 },
  tall: { flexShrink: 1, height: HEIGHT_WITH_PAGE },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[4],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  title: { ...ui.type.heading, ...semiBoldText(), flex: 1, textAlign: 'center', color: theme.colors.text },
  refresh: { minWidth: ui.control.compact, alignItems: 'center' },
  fill: { flexGrow: 1 },
  body: { gap: ui.space[4], padding: ui.space[6] },
  grown: { flexGrow: 1 },
  hero: { alignItems: 'center', gap: ui.space[2] },
  name: { ...ui.type.title, ...semiBoldText(), textAlign: 'center', color: theme.colors.text },
  secondary: { ...ui.type.secondary, textAlign: 'center', color: theme.colors.textSecondary },
  state: {
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    borderRadius: ui.radius.pill,
    backgroundColor: theme.colors.surfaceHigh,
  },
  checking: { color: theme.colors.textSecondary },
  code: { alignItems: 'center', gap: ui.space[1] },
  userCode: { fontSize: 22, lineHeight: 30, letterSpacing: 3, ...semiBoldText(), color: theme.colors.text },
  page: { flexGrow: 1, minHeight: 320, overflow: 'hidden', borderRadius: ui.radius.control },
  banner: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  bannerText: { ...ui.type.label, flex: 1, color: theme.colors.text },
  actions: { gap: ui.space[2] },
}));
