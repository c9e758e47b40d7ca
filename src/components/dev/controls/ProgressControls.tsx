/** A persona's progress with made-up work of every kind. The first page of finished tasks fails once. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { parseDecisionCard } from '@/attention/decisionCard';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { WobbaProgressTab } from '@/components/wobba/progress/WobbaProgressTab';
import type { WorkItemPageViews } from '@/sync/tasks/workItemPages';
import { parseWobbaWorkItems, type WorkItemsSection } from '@/sync/tasks/workItemRecords';
import { ControlSection } from './ControlSection';

type Wire = Record<string, unknown>;

const MACHINE = 'made-up-machine';
const MAIN = 'made-up-conversation';
const HOME = '/home/gardener';
const GARDEN = `${HOME}/projects/garden`;
const SHED = `${HOME}/projects/shed`;
const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

const ignore = () => {};

export function ProgressControls() {
  const [made] = useState(() => makeUp(Date.now()));
  const [view, setView] = useState<'items' | 'waiting' | 'workspaces' | 'empty'>('items');
  const [pages, setPages] = useState(made.firstPages);
  useEffect(() => {
    useDecisionDockStore.getState().putCards(made.cards);
    return () =>
      useDecisionDockStore.setState(({ cards }) => ({
        cards: cards.filter(({ sourceMachineId }) => sourceMachineId !== MACHINE),
      }));
  }, [made]);
  const loadMore = (section: WorkItemsSection) => {
    if (section === 'history') setPages({ ...pages, history: made.allPages.history });
    else if (pages.done.failed) setPages({ ...pages, done: made.allPages.done });
    else setPages({ ...pages, done: { ...pages.done, failed: true } });
  };
  return (
    <ControlSection title="Progress of a persona">
      <SegmentedTabs
        items={[
          { key: 'items', label: 'Tasks' },
          { key: 'waiting', label: 'What waits' },
          { key: 'workspaces', label: 'Projects' },
          { key: 'empty', label: 'Nothing' },
        ]}
        active={view}
        onChange={setView}
        testIdPrefix="progress-view"
      />
      <View style={styles.frame}>
        <WobbaProgressTab
          key={view}
          data={view === 'empty' ? made.nothing : made.data}
          pages={view === 'empty' ? undefined : pages}
          onLoadMore={loadMore}
          focus={view === 'waiting' ? 'waiting' : null}
          initialExpanded={view === 'items' ? ['todo:lights'] : []}
          initialViewMode={view === 'workspaces' ? 'workspaces' : 'items'}
          wobbaId="made-up-persona"
          mainSessionId={view === 'empty' ? 'nobody' : MAIN}
          machineId={MACHINE}
          onOpenThread={ignore}
          onOpenAttachment={ignore}
          touchedWorkspaces={made.touched}
          wobbaWorkdir={GARDEN}
          homeDir={HOME}
        />
      </View>
    </ControlSection>
  );
}

function makeUp(now: number) {
  // An id must not be a word, because the views replace ids by names.
  const thread = (name: string, state: string, more: Wire = {}) => ({
    threadId: `thread:${name}`,
    state,
    title: `Look after the ${name}`,
    createdAtMs: now - DAY,
    workdir: GARDEN,
    ...more,
  });
  const item = (name: string, title: string, more: Wire = {}) => ({
    todoId: `todo:${name}`,
    title,
    wobbaId: 'made-up-persona',
    createdAtMs: now - DAY,
    updatedAtMs: now - DAY,
    ...more,
  });
  const ask = (cardId: string, title: string, more: Wire = {}) => ({
    cardId,
    title,
    open: true,
    createdAtMs: now - 95 * MINUTE,
    ...more,
  });
  const done = (count: number, from: number) =>
    Array.from({ length: count }, (_, index) =>
      item(`done-${from + index}`, `Weed bed ${from + index}`, { todoStatus: 'completed' }),
    );
  const old = ['paths', 'hedge', 'gate'].map((id) => thread(id, 'closed', { summary: 'Swept and closed' }));
  const plan = { path: `${GARDEN}/plan.pdf`, name: 'plan.pdf', size: 48_300 };
  const work = {
    wobbaId: 'made-up-persona',
    items: [
      item('lights', 'Put lights along the path and the whole way to the shed, so that nobody falls', {
        note: 'The electrician of todo_9999 has sent an offer. It holds for two weeks, and covers the path, the shed and the gate.',
        acceptance: 'rework',
        threads: [
          thread('cables', 'closed', { summary: 'All cables are in the ground' }),
          thread('lamps', 'running', {
            summary: 'Compares lamps for card_lamps1',
            deadlineAtMs: now + 65 * MINUTE,
            lastMilestone: 'Five lamps fit the path',
            lastMilestoneAtMs: now - 12 * MINUTE,
          }),
          thread('switches', 'handed_back', { workdir: SHED, machine: 'mini' }),
          thread('fuses', 'unknown', { deadlineAtMs: now - 3 * MINUTE, workdir: SHED }),
        ],
        cards: [
          ask('card_lamps1', 'Which lamps shall I order?', {
            threadId: 'thread:lamps',
            blocking: true,
            attachments: [plan],
          }),
          ask('card_elsewhere', 'May I dig up the lawn?'),
          ask('card_cables', 'How deep shall the cables lie?', { open: false }),
        ],
      }),
      item('soil', 'Test the soil', {
        threads: [thread('soil', 'failed', { summary: 'The probe is broken' })],
      }),
      item('pond', 'Clean the pond', { threads: [thread('pond', 'stopped')] }),
      item('bench', 'Paint the bench', {
        acceptance: 'awaiting_review',
        threads: [thread('bench', 'handed_back')],
      }),
      ...['roses', 'herbs', 'beans', 'peas', 'kale', 'leeks', 'onions', 'garlic'].map((id, index) =>
        item(id, `Water the ${id}`, {
          todoStatus: 'in_progress',
          planIndex: index,
          threads: index > 3 ? [] : [thread(id, 'running', { workdir: index % 2 ? SHED : GARDEN })],
        }),
      ),
      item('seeds', 'Order seeds', { waitingOn: 'external' }),
      item('compost', 'Turn the compost'),
      ...done(2, 1),
    ],
    unlinked: {
      threads: [thread('birds', 'running', { workdir: '', title: 'made-up-a1b2c3' })],
      cards: [
        ask('card_birds', 'Shall I feed the birds?', { threadId: 'thread:birds' }),
        ask('card_cat', 'May the cat come in?', { open: false }),
      ],
    },
    doneTotal: 5,
    unlinkedClosedCount: old.length,
  };
  const nothing = read({ wobbaId: 'made-up-persona' });
  const data = read(work);
  const rest = { loading: false, failed: false };
  const firstPages: WorkItemPageViews = {
    done: { ...rest, rows: [], hasMore: true, total: 5 },
    history: { ...rest, rows: [], hasMore: true, total: old.length },
  };
  const allPages: WorkItemPageViews = {
    done: { ...rest, rows: read({ ...work, items: done(3, 3) }).items, hasMore: false, total: 5 },
    history: {
      ...rest,
      rows: read({ ...work, unlinked: { threads: old, cards: [] } }).unlinked.threads,
      hasMore: false,
      total: old.length,
    },
  };
  const options = [
    { id: 'yes', label: 'Yes' },
    { id: 'no', label: 'No' },
  ];
  const cards = [
    { id: 'card_lamps1', title: 'Which lamps shall I order?' },
    { id: 'card_birds', title: 'Shall I feed the birds?' },
    { id: 'card_old', title: 'Shall I mow the lawn?', status: 'answered' },
  ].flatMap(
    (wire) =>
      parseDecisionCard({
        kind: 'confirm',
        status: 'pending',
        version: 1,
        sessionId: MAIN,
        wobbaId: MAIN,
        sourceMachineId: MACHINE,
        createdAtMs: now,
        options,
        ...wire,
      }) ?? [],
  );
  const touched = [
    { repoRoot: GARDEN, lastFile: 'beds/plan.md', touchCount: 3, lastTouchedAtMs: now, exists: true },
    { repoRoot: `${HOME}/projects/orchard`, touchCount: 1, lastTouchedAtMs: now, exists: true },
  ];
  return { data, nothing, firstPages, allPages, cards, touched };
}

function read(wire: Wire) {
  const data = parseWobbaWorkItems(wire);
  if (!data) throw new Error('The made-up work can not be read');
  return data;
}

const styles = StyleSheet.create((theme) => ({
  frame: { height: 760, borderWidth: 1, borderColor: theme.colors.divider },
}));
