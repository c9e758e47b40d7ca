/** Lists the files that a conversation's agent has created or changed. */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { FileCard } from '@/components/fileCards/FileCard';
import { fileCardName, fileCardSubtitle } from '@/components/fileCards/fileCardText';
import { useSessionFiles } from '@/components/files/useSessionFiles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { SearchField } from '@/components/ui/SearchField';
import { FailureText } from '@/components/ui/StatusText';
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
  const list = useRef<ScrollView>(null);

  useEffect(() => enginePort.ensureLocalMachineId(), []);
  // The answer goes to the store, which also gets new files from the transcript.
  const { error, loading, loadedOnce, reload } = useKeyedLoad(machineId && sessionId, (id) =>
    sync.refreshSessionArtifacts(id),
  );

  const search = (text: string) => {
    setQuery(text);
    setPage(0);
  };
  const turnTo = (to: number) => {
    setPage(to);
    list.current?.scrollTo({ y: 0, animated: false });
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
      <ScrollView ref={list} keyboardShouldPersistTaps="handled" style={styles.list} testID="products">
        <CardColumn style={styles.page}>
          {products.length > 0 && (
            <SearchField
              compact
              value={query}
              onChangeText={search}
              found={matches.length}
              placeholder={t('i18nWobba.searchProducts')}
              autoCapitalize="none"
              autoCorrect={false}
              testID="product-search"
            />
          )}
          <Text style={styles.secondary}>{t('i18nWobba.productCount', { count: matches.length })}</Text>
          {rows.length === 0 && (
            <CenteredNotice
              icon={null}
              hint={
                searched && products.length > 0
                  ? t('i18nWobba.noMatchingProducts', { query: searched })
                  : t('i18nWobba.noProducts')
              }
            />
          )}
          {hasFailed && <FailureText>{t('i18nWobba.openProductError')}</FailureText>}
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
                fill
                testID="product"
              />
            );
          })}
        </CardColumn>
      </ScrollView>
      {matches.length > PRODUCT_PAGE_SIZE && (
        <View style={styles.foot}>
          <CardColumn style={styles.pager}>
            <Button
              label={t('i18nWobba.previousPage')}
              variant="ghost"
              disabled={shown === 0}
              onPress={() => turnTo(shown - 1)}
            />
            <Text style={styles.secondary}>{`${shown + 1} / ${last + 1}`}</Text>
            <Button
              label={t('i18nWobba.nextPage')}
              variant="ghost"
              disabled={shown === last}
              onPress={() => turnTo(shown + 1)}
            />
          </CardColumn>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  frame: { flex: 1, minHeight: 0, backgroundColor: theme.colors.groupped.background },
  list: { flex: 1 },
  page: { gap: ui.space[2], paddingTop: ui.space[4], paddingBottom: ui.space[6] },
  secondary: { ...ui.type.secondary, color: theme.colors.textSecondary },
  pager: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  foot: {
    paddingVertical: ui.space[1],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
}));
