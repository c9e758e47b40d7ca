/** Lists what an agent can connect: the platforms, the sources of plugins, and anything else. */
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { StatusText, type StatusTone } from '@/components/ui/StatusText';
import { connectorTemplateDisplayName } from '@/sync/inbox/connectorNames';
import { lookOf, templateHint } from '@/sync/inbox/hubEntries';
import { type FoundSources, type StaticSourceState, unconnectedText } from '@/sync/inbox/sourceEntries';
import { staticConnectPrompt } from '@/sync/inbox/staticConnectPrompt';
import { getCurrentLanguage, t } from '@/text';
import { ActionRow, type ActionRowProps, ROW_ICON_SIZE } from '../ActionRow';
import { accountPrompt, askAgent, busyRow } from '../agentDraft';
import { ConnectorIcon } from '../ConnectorIcon';
import { type Folding, SourceGroup } from './SourceGroup';
import type { InboxSources } from './useInboxSources';

const ADDING = 'add';

export function AvailableSources({
  inbox,
  found: { templates, declared, hasCustom },
  folding,
}: {
  inbox: InboxSources;
  found: FoundSources;
  folding: Folding;
}) {
  const isAdding = inbox.changes.isBusy(ADDING);
  const platforms = templates.map((template) => {
    const id = `${template.pluginId ?? ''}:${template.templateId}`;
    const name = connectorTemplateDisplayName(template, getCurrentLanguage());
    return (
      <OfferRow
        key={id}
        id={id}
        title={name}
        subtitle={templateHint(template, name)}
        icon={<ConnectorIcon {...lookOf(template)} size={ROW_ICON_SIZE} fallbackIcon="git-network-outline" />}
        busy={isAdding}
        onConnect={() =>
          askAgent(inbox, {
            row: ADDING,
            prompt: () => accountPrompt(template),
          })
        }
      />
    );
  });
  const others = declared.map((source) => {
    const { plugin, sourceId, displayName, state } = source;
    const row = busyRow.instance(sourceId);
    const isChecking = state === 'checking';
    const connect = () =>
      askAgent(inbox, {
        row,
        prompt: (machine) => staticConnectPrompt(machine, source, state),
      });
    return (
      <OfferRow
        key={sourceId}
        id={sourceId}
        title={displayName}
        icon={<ConnectorIcon {...lookOf(plugin)} size={ROW_ICON_SIZE} />}
        busy={isChecking || inbox.changes.isBusy(row)}
        onConnect={isChecking ? undefined : connect}
      >
        <StatusText tone={toneOf(state)}>{unconnectedText(state)}</StatusText>
      </OfferRow>
    );
  });
  if (hasCustom) {
    others.push(
      <OfferRow
        key="custom"
        id="custom"
        title={t('inbox.addCustomOption')}
        subtitle={t('inbox.addCustomOptionHint')}
        icon={<ConnectorIcon icon="construct-outline" size={ROW_ICON_SIZE} />}
        busy={isAdding}
        onConnect={() =>
          askAgent(inbox, {
            row: ADDING,
            prompt: () => t('inbox.addSourceAgentPrompt'),
          })
        }
      />,
    );
  }

  if (platforms.length === 0 && others.length === 0) {
    return <CenteredNotice icon={null} title={t('inbox.searchNoMatch')} testID="sources-none" />;
  }
  return (
    <>
      <SourceGroup
        title={t('inbox.groupPlatforms')}
        rows={platforms}
        folding={folding}
        testID="sources-platforms"
      />
      <SourceGroup title={t('inbox.groupOtherSources')} rows={others} testID="sources-others" />
    </>
  );
}

function OfferRow({
  id,
  onConnect,
  ...row
}: Omit<ActionRowProps, 'testID' | 'action' | 'onPress'> & {
  id: string;
  onConnect: (() => void) | undefined;
}) {
  const action = onConnect && {
    label: t('inbox.connectAction'),
    run: onConnect,
    testID: `source-connect-${id}`,
  };
  return <ActionRow {...row} action={action} onPress={onConnect} testID={`source-offer-${id}`} />;
}

function toneOf(state: StaticSourceState): StatusTone {
  if (state === 'checking') return 'off';
  return state === 'not-installed' ? 'error' : 'warning';
}
