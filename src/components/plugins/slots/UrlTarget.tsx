/**
 * Shows the website that an entry opens. Nothing loads before the user agrees, and the view never leaves the site:
 * other sites open outside the app. A browser can't restrict a frame like that, so there the site itself opens outside.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { deviceLocales } from '@/platform/deviceLocales';
import { PageWebView, SHOWS_WEBSITES } from '@/platform/PageWebView';
import { classifyUrlNavigation, isAllowedHttpsUrl } from '@/sync/uiSlots/publicAddress';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { revealHidden } from '@/utils/revealHidden';

/** This text is the same in every language of the app. */
const NOT_ALLOWED = 'URL not allowed';
const OPEN_LABELS = { chinese: '打开', other: 'Open' } as const;

export function UrlTarget({ url, title }: { url: string; title: string }) {
  const [confirmed, setConfirmed] = useState(false);
  const [external, setExternal] = useState<string | null>(null);
  if (!isAllowedHttpsUrl(url)) return <CenteredNotice icon={null} hint={NOT_ALLOWED} />;

  const host = hostOf(url);
  const allowLoad = (requested: string) => {
    const verdict = classifyUrlNavigation(url, requested);
    if (verdict === 'external') setExternal(requested);
    return verdict === 'allow';
  };
  const openExternal = () => {
    setExternal(null);
    if (external) openOutside(external);
  };

  return (
    <View style={styles.viewer}>
      <View style={styles.bar}>
        <Text style={styles.host}>{host}</Text>
        <PlainPressable
          onPress={() => openOutside(url)}
          accessibilityLabel={t('contextMenu.openInExternalBrowser')}
          hitSlop={ui.space[2]}
          style={styles.outside}
          testID="url-open-outside"
        >
          <Text style={styles.arrow}>↗</Text>
        </PlainPressable>
      </View>
      {external && (
        <View style={styles.bar} testID="url-external">
          <Text style={styles.host}>{hostOf(external)}</Text>
          <Button label={openLabel()} size="compact" onPress={openExternal} />
          <Button
            label={t('common.cancel')}
            variant="secondary"
            size="compact"
            onPress={() => setExternal(null)}
          />
        </View>
      )}
      {confirmed ? (
        <PageWebView source={{ url }} allowLoad={allowLoad} incognito title={title} testID="url-page" />
      ) : (
        <View style={styles.question}>
          <Text style={styles.note}>{`${revealHidden(title)} · ${host}`}</Text>
          <Button
            label={host}
            variant="secondary"
            onPress={() => (SHOWS_WEBSITES ? setConfirmed(true) : openOutside(url))}
            testID="url-confirm"
          />
        </View>
      )}
    </View>
  );
}

const hostOf = (url: string) => new URL(url).host;

function openOutside(url: string): void {
  openExternalUrl(url).catch(() => {
    // Without a browser there is nothing to offer instead, and the address stays on screen.
  });
}

/** The label follows the language of the device, not that of the app. */
function openLabel(): string {
  const [locale] = deviceLocales();
  const isChinese = locale && (!locale.languageTag || /^zh/i.test(locale.languageTag));
  return isChinese ? OPEN_LABELS.chinese : OPEN_LABELS.other;
}

const styles = StyleSheet.create((theme) => ({
  viewer: { flex: 1, minHeight: 0 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    minHeight: ui.control.input,
    paddingVertical: ui.space[1],
    paddingHorizontal: ui.space[4],
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.colors.divider,
  },
  host: { ...ui.type.bodySmall, ...semiBoldText(), flex: 1, minWidth: 0, color: theme.colors.text },
  outside: { padding: ui.space[1], borderRadius: ui.radius.control },
  arrow: { ...ui.type.body, color: theme.colors.textSecondary },
  question: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[4],
    padding: ui.space[6],
  },
  note: { ...ui.type.bodySmall, textAlign: 'center', color: theme.colors.textSecondary },
}));
