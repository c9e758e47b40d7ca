/** The sources of a machine's models, and the ways to add another one. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { SettingsCard } from '@/components/ui/page/SettingsCard';
import { FloatingPopover } from '@/components/ui/popover/FloatingPopover';
import { MenuRow } from '@/components/ui/popover/MenuRow';
import { popoverListStyles } from '@/components/ui/popover/popoverListStyles';
import { Text } from '@/components/ui/Text';
import type { ModelSource, ModelSourcesData } from '@/sync/models/modelSources';
import type { UsageRowKey } from '@/sync/models/usageRows';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { ModelSettingsActions } from './ModelSettingsV4';
import { SourceCard } from './SourceCard';
import { sectionStyles } from './sectionStyles';

const MENU_WIDTH = 300;
const TILE_MIN_WIDTH = 200;

type Way = {
  id: string;
  icon: IconName;
  label: string;
  detail?: string;
  run: (() => void) | undefined;
  /** Texts of the tile that offers this way while the list is empty. */
  tile?: { title: string; body: string; button: string };
};

export function SourcesTab({
  data,
  sources,
  uses,
  highlighted,
  actions,
}: {
  data: ModelSourcesData;
  sources: readonly ModelSource[];
  uses: ReadonlyMap<string, readonly UsageRowKey[]>;
  /** The key of the source that the user has followed a link to. */
  highlighted: string | null;
  actions: ModelSettingsActions;
}) {
  const ways = waysToAdd(data.signedIn, actions).filter(({ run }) => run);
  return (
    <View style={styles.tab}>
      <View style={styles.head}>
        <Text style={[sectionStyles.note, styles.intro]}>{t('modelV4.sourcesIntro')}</Text>
        {ways.length > 0 && <AddSourceButton ways={ways} />}
      </View>
      {sources.length === 0 && (
        <SettingsCard testID="model-sources-empty">
          <Text style={styles.title}>{t('modelV4.noSourcesTitle')}</Text>
          <Text style={sectionStyles.note}>{t('modelV4.noSourcesBody')}</Text>
          <View style={styles.tiles}>
            {ways.map((way) => way.tile && <EmptyTile key={way.id} {...way} {...way.tile} />)}
          </View>
        </SettingsCard>
      )}
      {sources.map((source) => (
        <SourceCard
          key={source.key}
          source={source}
          data={data}
          uses={uses}
          isHighlighted={source.key === highlighted}
          actions={actions}
        />
      ))}
    </View>
  );
}

function waysToAdd(signedIn: boolean, actions: ModelSettingsActions): Way[] {
  return [
    {
      id: 'subscription',
      icon: 'ribbon-outline',
      label: t('modelV4.addSubscription'),
      detail: t('modelV4.addSubscriptionDetail'),
      run: actions.onAddSubscription,
      tile: {
        title: t('modelV4.addSubscription'),
        body: t('modelV4.emptySub'),
        button: t('modelV4.connectSubscription'),
      },
    },
    {
      id: 'managed',
      icon: 'sparkles-outline',
      label: t(signedIn ? 'modelV4.topUpManaged' : 'modelV4.signInManaged'),
      detail: t('modelV4.managedDetail'),
      run: actions.onManaged,
      tile: {
        title: t(signedIn ? 'modelV4.topUpManaged' : 'modelV4.signInManaged'),
        body: t('modelV4.emptyManaged'),
        button: t(signedIn ? 'modelV4.recharge' : 'modelV4.signIn'),
      },
    },
    {
      id: 'key',
      icon: 'key-outline',
      label: t('modelV4.addKey'),
      detail: t('modelV4.addKeyDetail'),
      run: actions.onAddKey,
      tile: { title: t('modelV4.addKey'), body: t('modelV4.emptyKey'), button: t('modelV4.addKey') },
    },
    {
      id: 'import',
      icon: 'download-outline',
      label: t('modelV4.importKeys'),
      run: actions.onImportKeys,
    },
  ];
}

function AddSourceButton({ ways }: { ways: readonly Way[] }) {
  const anchor = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  return (
    <View ref={anchor} collapsable={false}>
      <Button
        size="compact"
        label={`＋ ${t('modelV4.addSource')}`}
        onPress={() => setOpen(!isOpen)}
        testID="model-source-add"
      />
      <FloatingPopover
        visible={isOpen}
        anchorRef={anchor}
        onClose={() => setOpen(false)}
        width={MENU_WIDTH}
        placement="bottom-end"
        testID="model-source-add-menu"
      >
        <View style={popoverListStyles.list}>
          {ways.map(({ id, icon, label, detail, run }) => (
            <MenuRow
              key={id}
              icon={icon}
              label={label}
              hint={detail}
              onPress={() => {
                setOpen(false);
                run?.();
              }}
              testID={`model-source-add-${id}`}
            />
          ))}
        </View>
      </FloatingPopover>
    </View>
  );
}

function EmptyTile({
  id,
  icon,
  title,
  body,
  button,
  run,
}: Pick<Way, 'id' | 'icon' | 'run'> & NonNullable<Way['tile']>) {
  const { text } = useUnistyles().theme.colors;
  return (
    <View style={styles.tile}>
      <Icon name={icon} size={22} color={text} />
      <Text style={styles.title}>{title}</Text>
      <Text style={[sectionStyles.note, styles.tileBody]}>{body}</Text>
      <Button
        size="compact"
        variant="secondary"
        label={button}
        onPress={run}
        style={sectionStyles.save}
        testID={`model-source-empty-${id}`}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  tab: { gap: ui.space[3] },
  head: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  intro: { flex: 1 },
  title: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: ui.space[3], marginTop: ui.space[2] },
  tile: {
    flexGrow: 1,
    flexBasis: TILE_MIN_WIDTH,
    gap: ui.space[2],
    padding: ui.space[4],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHigh,
  },
  // Aligns the buttons of the tiles in one line.
  tileBody: { flexGrow: 1 },
}));
