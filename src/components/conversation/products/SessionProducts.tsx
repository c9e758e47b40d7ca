/** Lists the files that a conversation's agent has created or changed. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { FileCard } from '@/components/fileCards/FileCard';
import { fileCardName, fileCardSubtitle } from '@/components/fileCards/fileCardText';
import { useSessionFiles } from '@/components/files/useSessionFiles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { SearchField } from '@/components/ui/SearchField';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { FailureText } from '@/components/ui/StatusText';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { enginePort } from '@/sync/store/enginePort';
import { useSession } from '@/sync/store/sessionHooks';
import { useSessionArtifacts } from '@/sync/store/transcriptHooks';
import type { SessionArtifact } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { CardColumn } from '../detail/detailParts';
import { filterProducts, PRODUCT_PAGE_SIZE, productKey, productPage, wobbaProducts } from './sessionProducts';

export type SessionProductsProps = {
  sessionId: string;
  /** The machine of the list. If the conversation has moved to another one, its files can't be opened. */
  machineId: string;
  /** The list resets when this changes. */
  accountScope?: string;
};

export function SessionProducts({ accountScope, ...props }: SessionProductsProps) {
  return <ProductList key={JSON.stringify([props.machineId, props.sessionId, accountScope])} {...props} />;
}

/** The products of a persona are those of its main conversation. */
export function WobbaProductsTab({
  mainSessionId,
  ...props
}: Omit<SessionProductsProps, 'sessionId'> & { mainSessionId: string }) {
  return <SessionProducts sessionId={mainSessionId} {...props} />;
}

function ProductList({ sessionId, machineId }: Omit<SessionProductsProps, 'accountScope'>) {
  const [query, setQuery] = useState('');
  const [page, setPage] = useState(0);
  const [hasFailed, setFailed] = useState(false);
  const files = useSessionFiles(sessionId);
  const session = useSession(sessionId);
  const isHere = !!machineId && session?.metadata?.machineId === machineId;
  const products = wobbaProducts(useSessionArtifacts(sessionId), sessionId);
  const matches = filterProducts(products, query);
  const { shown, last, rows } = productPage(matches, page);
  const searched = query.trim();

  useEffect(() => enginePort.ensureLocalMachineId(), []);
  // The answer goes to the store, which also gets new files from the transcript.
  const { error, loading, loadedOnce, reload } = useKeyedLoad(machineId && sessionId, (id) =>
    sync.refreshSessionArtifacts(id),
  );

  const search = (text: string) => {
    setQuery(text);
    setPage(0);
  };
  const canOpen = ({ status }: SessionArtifact) => isHere && status === 'available';
  const open = ({ canonicalPath }: SessionArtifact) => {
    setFailed(false);
    try {
      files.preview(
        canonicalPath,
        matches.filter(canOpen).map((product) => product.canonicalPath),
      );
    } catch {
      setFailed(true);
    }
  };

  if (products.length === 0) {
    if (error) return <LoadErrorState error={error} onRetry={reload} retrying={loading} />;
    if (loading && !loadedOnce) return <CenteredNotice />;
  }
  return (
    <View style={styles.frame}>
      {products.length > 0 && (
        <CardColumn style={styles.head}>
          <SearchField
            value={query}
            onChangeText={search}
            found={matches.length}
            placeholder={t('i18nWobba.searchProducts')}
            autoCapitalize="none"
            autoCorrect={false}
            testID="product-search"
          />
          <SectionHeading
            title={t('i18nWobba.productCount', { count: matches.length })}
            style={styles.count}
          />
        </CardColumn>
      )}
      {/* The key makes each page start at its top. */}
      <ScreenScroll key={shown} testID="products">
        <CardColumn style={styles.page}>
          {rows.length === 0 && (
            <CenteredNotice
              icon={searched && products.length > 0 ? 'search' : 'document-outline'}
              hint={
                searched && products.length > 0
                  ? t('i18nWobba.noMatchingProducts', { query: searched })
                  : t('i18nWobba.noProducts')
              }
            />
          )}
          {hasFailed && <FailureText>{t('i18nWobba.openProductError')}</FailureText>}
          {rows.length > 0 && (
            <Surface tone="grouped" padding={2}>
              {rows.map((product) => {
                const name = fileCardName(product.canonicalPath);
                return (
                  <FileCard
                    key={productKey(product)}
                    name={name}
                    subtitle={
                      canOpen(product)
                        ? fileCardSubtitle(name, product.byteSize)
                        : `${fileCardSubtitle(name)} · ${t('i18nWobba.fileUnavailable')}`
                    }
                    absolutePath={product.canonicalPath}
                    canUseLocalFilesystem={files.isLocal}
                    disabled={!canOpen(product)}
                    onOpen={() => open(product)}
                    reason="wobba-product-card"
                    isRow
                    testID="product"
                  />
                );
              })}
            </Surface>
          )}
        </CardColumn>
      </ScreenScroll>
      {matches.length > PRODUCT_PAGE_SIZE && (
        <View style={styles.foot}>
          <CardColumn style={styles.pager}>
            <Button
              label={t('i18nWobba.previousPage')}
              variant="ghost"
              disabled={shown === 0}
              onPress={() => setPage(shown - 1)}
            />
            <Text style={styles.position}>{`${shown + 1} / ${last + 1}`}</Text>
            <Button
              label={t('i18nWobba.nextPage')}
              variant="ghost"
              disabled={shown === last}
              onPress={() => setPage(shown + 1)}
            />
          </CardColumn>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: { flex: 1, minHeight: 0, backgroundColor: theme.colors.groupped.background },
  head: { paddingTop: ui.space[4] },
  count: { paddingBottom: 0 },
  page: { flexGrow: 1, gap: ui.space[2], paddingTop: ui.space[2], paddingBottom: ui.space[6] },
  position: { ...ui.type.secondary, color: theme.colors.textSecondary },
  pager: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  foot: {
    paddingVertical: ui.space[1],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
}));
