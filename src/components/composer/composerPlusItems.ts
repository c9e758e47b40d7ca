/** The entries of the plus menu in a conversation's composer. An entry without an action is left out. */
import { namedIcon } from '@/components/ui/icons/isIconName';
import { MAX_ATTACHMENT_BYTES } from '@/sync/attachments/composerAttachments';
import { openCefBrowserPane } from '@/sync/browserPane/paneToggle';
import { t } from '@/text';
import type { AgentInputProps, ComposerAction } from './agentInputTypes';
import type { ComposerPlusItem } from './plusMenu';
import type { ComposerMedia } from './useComposerMedia';
import { WOBBA_PLUS_ICON, WOBBA_PLUS_LABEL, type WobbaPlusItemId, wobbaPlusItemIds } from './wobbaComposer';

type Extras = {
  media: ComposerMedia;
  /** The entries that host plugins and the user have added. */
  slotItems: readonly ComposerPlusItem[];
  /** The name of the profile with the id `profileId`. */
  profileName: string | undefined;
};

export function buildComposerPlusItems(
  { sessionId, content, agent = {}, plusMenu = {}, goal = {} }: AgentInputProps,
  { media, slotItems, profileName }: Extras,
): ComposerPlusItem[] {
  const { pendingImages = [], pendingAttachments = [] } = content;
  const selected = ({ length }: readonly unknown[]) =>
    length > 0 && t('i18nSession.selected', { count: length });
  const active = (count = 0) => t('i18nSession.enabledCount', { count });
  const fileHint = content.attachmentsUseLocalPaths
    ? t('i18nSession.chooseLocal')
    : t('i18nSession.fileLimit', { mb: Math.floor(MAX_ATTACHMENT_BYTES / 1024 / 1024) });

  return [
    ...pluginPlusItems(plusMenu.composerActions ?? [], sessionId),
    ...slotItems,
    ...entry(media.canImage && media.pickImages, {
      id: 'image',
      label: t('i18nSession.addImages'),
      detail: selected(pendingImages) || null,
      icon: 'image-outline',
    }),
    ...entry(media.hasCamera && (media.canImage || media.canAttach) && media.takePhoto, {
      id: 'camera',
      label: t('i18nSession.takePhoto'),
      icon: 'camera-outline',
    }),
    ...entry(media.canAttach && media.pickFiles, {
      id: 'file',
      label: t('i18nSession.uploadFiles'),
      detail: selected(pendingAttachments) || fileHint,
      icon: 'document-attach-outline',
    }),
    ...entry(plusMenu.onProfileClick, {
      id: 'profile',
      label: t('i18nSession.profile'),
      detail: profileName ?? plusMenu.profileId,
      icon: 'person-outline',
    }),
    ...entry(plusMenu.onSkillClick, {
      id: 'skills',
      label: 'Skills',
      detail: active(plusMenu.activeSkillCount),
      icon: 'extension-puzzle-outline',
    }),
    ...entry(plusMenu.onAgentClick, {
      id: 'agents',
      label: 'Agents',
      detail: t('i18nSession.availableCount', { count: plusMenu.agentCount ?? 0 }),
      icon: 'cube-outline',
    }),
    ...entry(agent.onMcpClick, {
      id: 'mcp',
      label: 'MCP',
      detail: active(agent.activeMcpCount),
      icon: 'git-network-outline',
    }),
    ...entry(goal.onGoalModeClick, {
      id: 'goal',
      label: t('i18nSession.goalMode'),
      detail: goal.goalModeActive ? t('i18nSession.enabled') : t('i18nSession.tapEnable'),
      icon: 'flag-outline',
    }),
    ...entry(plusMenu.onWobbaCall, { id: 'call', label: WOBBA_PLUS_LABEL.call, icon: WOBBA_PLUS_ICON.call }),
  ];
}

/** The entries of the plus menu in the compact chat with a persona. */
export function buildWobbaPlusItems(media: ComposerMedia, onWobbaCall?: () => void): ComposerPlusItem[] {
  const { canImage, canAttach, hasCamera } = media;
  const ids = wobbaPlusItemIds({
    platform: 'mobile',
    canImage: canImage || canAttach,
    cameraAvailable: hasCamera && (canImage || canAttach),
    canFile: canAttach,
    canCall: !!onWobbaCall,
  });
  const actions: Record<WobbaPlusItemId, () => void> = {
    image: media.pickImagesOrFiles,
    camera: media.takePhoto,
    file: media.pickFiles,
    call: () => onWobbaCall?.(),
  };
  return ids.map((id) => ({
    id,
    label: WOBBA_PLUS_LABEL[id],
    icon: WOBBA_PLUS_ICON[id],
    onPress: actions[id],
  }));
}

/** The simple composer of the developer screens uses these, too. */
export function pluginPlusItems(
  actions: readonly ComposerAction[],
  sessionId: string | undefined,
): ComposerPlusItem[] {
  return actions.map(({ id, pluginId, title, description, icon, event }) => ({
    id: `plugin:${pluginId ?? 'plugin'}:${id}`,
    label: title,
    detail: description,
    icon: namedIcon(icon, 'extension-puzzle-outline'),
    onPress: () => {
      const url = event.url.trim();
      // If no browser can open, there is nothing else to show.
      if (event.type.toLowerCase() === 'openurl' && url) openCefBrowserPane(url, sessionId).catch(() => {});
    },
  }));
}

/** Returns no entry if there is no action. */
export function entry(
  onPress: (() => void) | false | undefined,
  item: Omit<ComposerPlusItem, 'onPress'>,
): ComposerPlusItem[] {
  return onPress ? [{ ...item, onPress }] : [];
}
