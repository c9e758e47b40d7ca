/** A conversation that a search has found, with the matching messages. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Highlighted } from '@/components/ui/Highlighted';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { SessionSearchHit, SessionSearchResult } from '@/sync/ops/sessionLists';
import { excerptWithoutShareMarker } from '@/sync/share/shareMessage';
import { excerptWithSkillNames } from '@/sync/submissions/skillBlocks';
import { t } from '@/text';
import { formatTimeOrMoment } from '@/text/formatMoment';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { withoutAnswer } from '@/utils/hiddenValues';
import { plainExcerpt } from '@/utils/plainExcerpt';
import { readableMessageText } from '@/utils/readableMessageText';
import { focusOpenedHit } from './openedHit';

export type ResultRowProps = {
  result: SessionSearchResult;
  query: string;
  /** The message from which the user comes back. */
  openedId: string | null;
  onOpen: (result: SessionSearchResult, hit?: SessionSearchHit) => void;
};

export function ResultRow({ result, query, openedId, onOpen }: ResultRowProps) {
  const { title, sessionId, archived, hits, hitCount } = result;
  const hidden = hitCount - hits.length;
  const terms = [query.trim().toLowerCase()].filter(Boolean);
  return (
    <View style={styles.card} testID="search-result">
      <PlainPressable feedback="fill" onPress={() => onOpen(result, hits[0])} style={styles.header}>
        <Text numberOfLines={1} style={styles.title}>
          {title || sessionId}
        </Text>
        {archived && <Text style={styles.archived}>{t('sessionSearch.archived')}</Text>}
      </PlainPressable>
      {hits.map((hit) => (
        <PlainPressable
          key={hit.messageId}
          ref={hit.messageId === openedId ? focusOpenedHit : undefined}
          feedback="fill"
          onPress={() => onOpen(result, hit)}
          style={styles.hit}
          testID="search-hit"
        >
          <Text style={styles.meta}>
            {[hitKindLabel(hit), formatTimeOrMoment(hit.timestamp ?? '')].filter(Boolean).join(' · ')}
          </Text>
          <Highlighted text={shownExcerpt(hit)} terms={terms} numberOfLines={3} style={styles.snippet} />
        </PlainPressable>
      ))}
      {hidden > 0 && <Text style={styles.more}>{t('sessionSearch.moreHits', { count: hidden })}</Text>}
    </View>
  );
}

function shownExcerpt({ kind, snippet }: SessionSearchHit): string {
  const excerpt = excerptWithSkillNames(readableMessageText(kind, snippet));
  return plainExcerpt(kind === 'user' ? excerptWithoutShareMarker(withoutAnswer(excerpt)) : excerpt);
}

/** Names who wrote the message. Null for an unknown kind. */
function hitKindLabel({ kind, source }: SessionSearchHit): string | null {
  switch (kind) {
    case 'user':
      return t('sessionSearch.kindUser');
    case 'agent':
      return t('sessionSearch.kindAgent');
    case 'external':
      return t('sessionSearch.kindExternal', { source: source ?? '?' });
    default:
      return null;
  }
}

const styles = StyleSheet.create((theme) => ({
  card: {
    marginBottom: ui.space[3],
    padding: ui.space[1],
    borderRadius: ui.radius.card,
    backgroundColor: theme.colors.groupped.card,
  },
  header: {
    minHeight: ui.control.default,
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    borderRadius: ui.radius.control,
  },
  title: { ...ui.type.body, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
  archived: { ...ui.type.caption, color: theme.colors.textSecondary },
  hit: {
    gap: 2,
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderRadius: ui.radius.control,
  },
  meta: { ...ui.type.caption, color: theme.colors.textSecondary },
  snippet: { ...ui.type.secondary, color: theme.colors.textSecondary },
  more: {
    ...ui.type.caption,
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    color: theme.colors.textSecondary,
  },
}));
