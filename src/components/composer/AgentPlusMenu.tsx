/** The plus menu of a conversation's composer with its entries, which are only made while it is open. */
import { useState } from 'react';
import { type OpenSlotItem, SlotItemTarget } from '@/components/plugins/slots/SlotItemTarget';
import { useSlotItems } from '@/hooks/useSlotItems';
import { getBuiltInProfile } from '@/sync/models/builtInProfiles';
import { useSetting } from '@/sync/store/settingsHooks';
import type { AgentInputProps } from './agentInputTypes';
import { ComposerPlusMenu } from './ComposerPlusMenu';
import { buildComposerPlusItems, buildWobbaPlusItems } from './composerPlusItems';
import { buildSlotPlusItems } from './slotPlusItems';
import type { ComposerMedia } from './useComposerMedia';

type AgentPlusMenuProps = {
  isOpen: boolean;
  onClose: () => void;
  composer: AgentInputProps;
  media: ComposerMedia;
};

export function AgentPlusMenu({ isOpen, ...rest }: AgentPlusMenuProps) {
  const [opened, setOpened] = useState<OpenSlotItem | null>(null);
  return (
    <>
      {isOpen && <OpenPlusMenu {...rest} openSlotItem={setOpened} />}
      {opened && (
        <SlotItemTarget
          open={opened}
          machineId={rest.composer.metadata?.machineId ?? null}
          onClose={() => setOpened(null)}
        />
      )}
    </>
  );
}

function OpenPlusMenu({
  onClose,
  composer,
  media,
  openSlotItem,
}: Omit<AgentPlusMenuProps, 'isOpen'> & { openSlotItem: (open: OpenSlotItem) => void }) {
  const {
    sessionId = '',
    metadata,
    currentPath,
    wobbaIm,
    plusMenu: { profileId, onWobbaCall } = {},
  } = composer;
  const profiles = useSetting('profiles');
  const slotItems = useSlotItems('composer-plus', metadata?.machineId ?? null, currentPath ?? undefined);
  const items = wobbaIm
    ? buildWobbaPlusItems(media, onWobbaCall)
    : buildComposerPlusItems(composer, {
        media,
        slotItems: buildSlotPlusItems(slotItems, (item) => openSlotItem({ item, context: { sessionId } })),
        profileName: (profiles.find(({ id }) => id === profileId) ?? getBuiltInProfile(profileId ?? ''))
          ?.name,
      });
  return (
    <ComposerPlusMenu
      open
      items={items}
      layout={wobbaIm ? 'grid' : 'list'}
      onClose={onClose}
      topObstruction={composer.topObstruction}
    />
  );
}
