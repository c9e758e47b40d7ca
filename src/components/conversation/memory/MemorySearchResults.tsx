/*
 * Shows one state of a memory search: a failure with a retry, a wait, no matches, or the list of
 * matching pages. The caller owns the search and passes in its answer together with the terms,
 * which are highlighted in the hits. A pressed hit is turned into a topic before it is handed
 * back, so the caller can open it like any other topic.
 */
import { StyleSheet } from 'react-native-unistyles';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { Highlighted } from '@/components/ui/Highlighted';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { KeyedLoad } from '@/loading/useKeyedLoad';
import {
  hitAsTopic,
  type MemorySearchAnswer,
  type MemorySearchHit,
  type MemoryTopic,
} from '@/sync/personas/memory/memoryRecords';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { DetailGroup } from '../detail/detailParts';
import { topicPlaceLabel } from './topicPlaceLabel';

export type MemorySearchResultsProps = {
  answer: Pick<KeyedLoad<MemorySearchAnswer>, 'data' | 'error' | 'loading' | 'reload'>;
  /**
   * Highlighted in each hit, and joined with spaces for the notice that nothing was found: "red"
   * and "beans" become "red beans".
   */
  terms: readonly string[];
  onOpen: (topic: MemoryTopic) => void;
};

export function MemorySearchResults({ answer, terms, onOpen }: MemorySearchResultsProps) {
  const { data, error, loading, reload } = answer;
  // Tested before the data, so a failure is shown even if an earlier answer is still there.
  if (error) {
    return (
      <LoadErrorState
        error={error}
        onRetry={reload}
        retrying={loading}
        humanMessage={t('i18nWobba.searchFailed')}
      />
    );
  }
  // Neither an error nor an answer yet. This must come before `data` is taken apart below.
  if (!data) return <CenteredNotice />;
  const { results, total, truncated } = data;
  if (results.length === 0) {
    return <CenteredNotice icon={null} hint={t('i18nWobba.memoryNotFound', { terms: terms.join(' ') })} />;
  }
  // A truncated answer names both numbers, such as 50 shown of 80 found; otherwise the total is
  // enough. The key of a hit joins scope and path, so the same path in two scopes gives two
  // distinct rows.
  return (
    <DetailGroup
      title={
        truncated
          ? t('i18nWobba.pagesTruncated', { count: total, shown: results.length })
          : t('i18nWobba.pagesFound', { count: total })
      }
    >
      {results.map((hit) => (
        <Hit
          key={`${hit.scope}:${hit.path}`}
          hit={hit}
          terms={terms}
          onPress={() => onOpen(hitAsTopic(hit))}
        />
      ))}
    </DetailGroup>
  );
}

function Hit({
  hit,
  terms,
  onPress,
}: {
  hit: MemorySearchHit;
  terms: readonly string[];
  onPress: () => void;
}) {
  // An empty snippet is left out. The `!!` matters, since React Native can't draw a bare string,
  // even an empty one, outside a text element.
  return (
    <PlainPressable feedback="fill" onPress={onPress} style={styles.hit} testID="memory-hit">
      <Highlighted text={hit.title} terms={terms} numberOfLines={2} style={styles.title} />
      <Text style={styles.place}>{topicPlaceLabel(hit)}</Text>
      {!!hit.snippet && (
        <Highlighted text={hit.snippet} terms={terms} numberOfLines={3} style={styles.snippet} />
      )}
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  hit: { gap: 2, padding: ui.space[4] },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  place: { ...ui.type.caption, color: theme.colors.textSecondary },
  snippet: { ...ui.type.secondary, color: theme.colors.textSecondary },
}));
