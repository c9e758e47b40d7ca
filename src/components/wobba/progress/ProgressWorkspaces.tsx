/** A persona's work, with one card for each project. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import type { ProgressWorkspace } from '@/sync/personas/workspaces/progressWorkspaces';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { toggled } from '@/utils/toggled';
import { projectMenu } from '../threads/projectMenu';
import { MENU_BUTTON_WIDTH, RowWithMenu } from '../threads/RowWithMenu';
import { EmptyNote, type ItemFocus, type ProgressScope, SubLabel } from './progressPieces';
import { ThreadRow } from './ThreadRow';
import { WorkItemCard } from './WorkItemCard';
import { countsLine, mainTouchLine, NO_WORKSPACES } from './workspaceTexts';

type SharedProps = ProgressScope & ItemFocus;

export function ProgressWorkspacesSection({
  cards,
  ...shared
}: SharedProps & { cards: readonly ProgressWorkspace[] }) {
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set());
  if (cards.length === 0) return <EmptyNote text={NO_WORKSPACES} />;
  return cards.map((card) => (
    <ProgressWorkspaceCard
      key={card.repoKey}
      {...shared}
      card={card}
      collapsed={collapsed.has(card.repoKey)}
      onToggleRepo={() => setCollapsed(toggled(collapsed, card.repoKey))}
    />
  ));
}

function ProgressWorkspaceCard({
  card,
  collapsed,
  onToggleRepo,
  expanded,
  target,
  onToggleItem,
  ...scope
}: SharedProps & { card: ProgressWorkspace; collapsed: boolean; onToggleRepo: () => void }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const { repoLabel, repoOpenPath, repoExists, isGeneralFallback, mainTouch, items, unlinkedThreads } = card;
  const { wobbaThreadById } = scope;
  const repo = { repoOpenPath, repoExists };
  const threads = [...items.flatMap(({ item }) => item.threads), ...unlinkedThreads];

  return (
    <View style={styles.card} testID={`progress-repo-${card.repoKey}`}>
      <RowWithMenu buildMenu={() => projectMenu(card, threads, scope)}>
        {() => (
          <PlainPressable
            aria-expanded={!collapsed}
            onPress={onToggleRepo}
            feedback="fill"
            style={[styles.header, !collapsed && styles.divided]}
          >
            <Icon
              name={collapsed ? 'chevron-forward' : 'chevron-down'}
              size={ui.space[4]}
              color={textSecondary}
            />
            <Icon
              name={isGeneralFallback ? 'layers-outline' : 'folder-open-outline'}
              size={ui.space[5]}
              color={textSecondary}
            />
            <View style={styles.words}>
              <Text numberOfLines={1} style={styles.title}>
                {repoLabel}
              </Text>
              <Text numberOfLines={1} style={styles.note}>
                {countsLine(card)}
              </Text>
            </View>
          </PlainPressable>
        )}
      </RowWithMenu>
      {!collapsed && (mainTouch || threads.length > 0 || items.length > 0) && (
        <View style={styles.body}>
          {mainTouch && (
            <View style={styles.mainTouch}>
              <Icon name="sparkles-outline" size={ui.space[4]} color={textSecondary} />
              <Text numberOfLines={1} style={styles.note}>
                {mainTouchLine(mainTouch)}
              </Text>
            </View>
          )}
          {items.map((progress) => {
            const { todoId } = progress.item;
            return (
              <WorkItemCard
                key={todoId}
                {...scope}
                {...repo}
                progress={progress}
                open={expanded.has(todoId)}
                focused={todoId === target}
                onToggle={() => onToggleItem(todoId)}
              />
            );
          })}
          {items.length > 0 && unlinkedThreads.length > 0 && <SubLabel text={t('i18nSession.wiThreads')} />}
          {unlinkedThreads.map((thread) => (
            <ThreadRow
              key={thread.threadId}
              {...scope}
              {...repo}
              thread={thread}
              onOpen={scope.onOpenThread}
              workdirExists={wobbaThreadById.get(thread.threadId)?.workdirExists}
            />
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    overflow: 'hidden',
    borderRadius: ui.radius.card,
    borderWidth: 1,
    borderColor: theme.colors.divider,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingVertical: ui.space[3],
    paddingLeft: ui.space[3],
    paddingRight: MENU_BUTTON_WIDTH,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: 'transparent',
  },
  divided: { borderBottomColor: theme.colors.divider },
  words: { flex: 1, minWidth: 0 },
  title: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  note: { ...ui.type.caption, flexShrink: 1, color: theme.colors.textSecondary },
  body: { gap: ui.space[2], padding: ui.space[2] },
  mainTouch: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[2],
    paddingHorizontal: ui.space[2],
  },
}));
