/** The ideas of one persona, which the user can read, accept and reject. */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { LayoutAnimation, ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { moveUser } from '@/components/navigation/backTrail';
import { type IsStillHere, notePlace } from '@/components/navigation/notePlace';
import { useOpenIdea } from '@/components/navigation/openIdea';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { ContentColumn } from '@/components/ui/layout/ContentColumn';
import { PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useHardwareBack } from '@/hooks/useHardwareBack';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { type Idea, type IdeaDecision, type IdeasTarget, isHandledIdea } from '@/sync/personas/ideas';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { failureText } from '@/utils/errorText';
import { IdeaCard } from './IdeaCard';
import { IdeaDetail } from './IdeaDetail';
import { createIdeaList } from './ideaList';

export type WobbaIdeasProps = {
  ownerId: string;
  target: IdeasTarget;
  /** Padding below the content, in points. */
  bottomClear?: number;
  /** The decision counts for a user who has left the ideas meanwhile, too, but must not navigate then. */
  onAccepted: (idea: Idea, isHere: IsStillHere) => void;
};

function showIdea(id: string | null): void {
  moveUser(() => {
    useOpenIdea.setState({ id });
    return 'none';
  });
}

/** Another persona or machine gets a new list. */
export function WobbaIdeas(props: WobbaIdeasProps) {
  const { ownerId, target } = props;
  return (
    <ScopedIdeas key={JSON.stringify([ownerId, target === 'local' ? null : target.machineId])} {...props} />
  );
}

function ScopedIdeas({ ownerId, target, bottomClear = 0, onAccepted }: WobbaIdeasProps) {
  const [list] = useState(() => createIdeaList(ownerId, target, animateListChange));
  const { ideas, error, loading, saving } = useStore(list.store);
  const selectedId = useOpenIdea(({ id }) => id);
  useEffect(() => () => useOpenIdea.setState({ id: null }), []);
  const [expandedId, setExpandedId] = useState<string | null>(null);
  const [showsHandled, setShowsHandled] = useState(false);

  useEffect(() => {
    void list.load();
    return list.stop;
  }, [list]);
  const localMachineId = useLocalMachineId();
  useMachineReturn(target === 'local' ? localMachineId : target.machineId, list.load);

  const selected = ideas.find(({ id }) => id === selectedId);
  const visible = showsHandled ? ideas : ideas.filter((idea) => !isHandledIdea(idea));
  const isBusy = loading || saving !== null;

  const closeDetail = () => showIdea(null);
  useHardwareBack(selected && !saving ? closeDetail : null);
  const scroll = useRef<ScrollView>(null);
  const listOffset = useRef(0);
  const showsDetail = selected !== undefined;
  // An idea opens at its beginning, and the list returns to its last scroll position.
  useLayoutEffect(() => {
    scroll.current?.scrollTo({ y: showsDetail ? 0 : listOffset.current, animated: false });
  }, [showsDetail]);

  const collapse = () => setExpandedId(null);
  const decide = async ({ id }: Idea, decision: IdeaDecision) => {
    const isHere = notePlace();
    const decided = await list.decide(id, decision);
    if (!decided) return;
    collapse();
    if (isHandledIdea(decided) && useOpenIdea.getState().id === id) closeDetail();
    if (decided.status === 'accepted') onAccepted(decided, isHere);
  };

  return (
    // Browsers report the scrolling, but not that a finger begins to drag.
    <ScrollView
      ref={scroll}
      onScrollBeginDrag={collapse}
      onScroll={({ nativeEvent }) => {
        collapse();
        if (!showsDetail) listOffset.current = nativeEvent.contentOffset.y;
      }}
      scrollEventThrottle={100}
      style={styles.scroll}
      contentContainerStyle={{ paddingBottom: bottomClear + ui.space[6] }}
      testID="ideas"
    >
      <ContentColumn variant={showsDetail ? 'reading' : 'wide'}>
        <PageTitleBlock title={t('i18nWobba.ideas')} />
        {loading && (
          <View style={styles.loading}>
            <ActivityIndicator size="small" />
            <Text style={styles.hint}>{t('i18nWobba.syncingIdeas')}</Text>
          </View>
        )}
        {error !== null && (
          <Surface border style={styles.failure}>
            <Text style={styles.heading}>{t('i18nWobba.ideasSyncFailed')}</Text>
            <LoadErrorState
              variant="banner"
              error={error}
              humanMessage={failureText(error)}
              retrying={isBusy}
              onRetry={list.load}
            />
          </Surface>
        )}
        {!loading && error === null && visible.length === 0 && !selected && (
          <Surface border style={styles.empty}>
            <Text style={styles.heading}>{t('i18nWobba.noIdeas')}</Text>
            <Text style={styles.hint}>{t('i18nWobba.ideasHint')}</Text>
          </Surface>
        )}
        {selected ? (
          <IdeaDetail
            idea={selected}
            loading={loading}
            saving={saving}
            onClose={closeDetail}
            onDecide={decide}
          />
        ) : (
          <>
            {visible.length > 0 && <Text style={styles.hint}>{t('i18nWobba.ideasDecisionHint')}</Text>}
            {visible.length > 0 && (
              <View style={styles.list}>
                {visible.map((idea, index) => (
                  <IdeaCard
                    key={idea.id}
                    idea={idea}
                    expanded={idea.id === expandedId}
                    pending={isBusy}
                    divider={index < visible.length - 1}
                    onExpand={(expanded) =>
                      setExpandedId((shown) => (expanded ? idea.id : shown === idea.id ? null : shown))
                    }
                    onDetail={() => showIdea(idea.id)}
                    onDecide={decide}
                  />
                ))}
              </View>
            )}
            <Button
              variant="ghost"
              label={t(showsHandled ? 'i18nWobba.hideRejected' : 'i18nWobba.showRejected')}
              disabled={saving !== null}
              onPress={() => {
                collapse();
                setShowsHandled(!showsHandled);
              }}
              style={styles.handled}
              testID="ideas-handled"
            />
          </>
        )}
        {saving !== null && (
          <Text aria-live="polite" style={[styles.hint, styles.saving]}>
            {t('i18nWobba.savingChoice')}
          </Text>
        )}
      </ContentColumn>
    </ScrollView>
  );
}

/** This has no effect in browsers. */
function animateListChange(): void {
  LayoutAnimation.configureNext(LayoutAnimation.Presets.easeInEaseOut);
}

const styles = StyleSheet.create((theme) => ({
  scroll: { flex: 1 },
  loading: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2], marginBottom: ui.space[4] },
  failure: { gap: ui.space[2], marginBottom: ui.space[4] },
  heading: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  empty: { gap: ui.space[1] },
  hint: { ...ui.type.secondary, color: theme.colors.textSecondary },
  // The pressed background of a card extends beyond its content, which stays aligned with the title.
  list: { marginTop: ui.space[2], marginHorizontal: -ui.space[2] },
  handled: { alignSelf: 'center', marginTop: ui.space[3] },
  saving: { marginTop: ui.space[3], textAlign: 'center' },
}));
