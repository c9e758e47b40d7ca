/**
 * A vendor's website, shown within the app on phones. A machine names its address, and no browser shows whose page it is, so
 * its host stands above it.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { PageWebView, type PageWebViewProps } from '@/platform/PageWebView';
import { parseUrl } from '@/sync/server/endpointPolicy';
import { ui } from '@/theme/sizeTokens';
import { ActivityIndicator } from './ActivityIndicator';
import { Text } from './Text';

type VendorWebsiteProps = Pick<PageWebViewProps, 'allowLoad' | 'onNavigation' | 'testID'> & {
  url: string;
  title: string;
};

export function VendorWebsite({ url, ...page }: VendorWebsiteProps) {
  /** Changes only with what is on screen: a page could begin to open another and never get there. */
  const [loaded, setLoaded] = useState<string | null>(null);
  return (
    <View style={styles.page}>
      {/* The end of a host says to whom it belongs. */}
      <Text numberOfLines={1} ellipsizeMode="head" style={styles.host} testID="vendor-website-host">
        {parseUrl(loaded ?? url)?.host ?? ''}
      </Text>
      <View style={styles.page}>
        <PageWebView source={{ url }} onLoad={(address) => setLoaded(address ?? url)} {...page} />
        {loaded === null && (
          <View style={styles.loading}>
            <ActivityIndicator size="small" />
          </View>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { flex: 1 },
  host: {
    ...ui.type.caption,
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[1],
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
  loading: { position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center' },
}));
