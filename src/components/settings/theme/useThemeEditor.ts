/**
 * The theme that is being edited, in the appearance that the app currently uses, and every change that the
 * theme page makes to it.
 */
import { useUnistyles } from 'react-native-unistyles';
import { Modal } from '@/modal';
import { loadCustomThemeSpecJson } from '@/sync/settings/persistence';
import { t } from '@/text';
import { uiFailureText } from '@/text/presentationFailure';
import { resolveTheme } from '@/theme/resolveTheme';
import type { ChatBackground, ThemeVariant } from '@/theme/themeSpec';
import { useThemeStore } from '@/theme/themeStore';
import type { Appearance } from '@/theme/themeTypes';
import { variantFor } from '@/theme/themeVariants';
import {
  asCustomSpec,
  chatBackgroundOf,
  editedThemeSpec,
  fillMissingVariant,
  patchVariant,
  withPickedImage,
} from './themeDraft';
import { pickThemeImage } from './themeImage';
import { copyThemeToClipboard, saveThemeToFile } from './themeTransfer';

export type ThemeEditor = ReturnType<typeof useThemeEditor>;

export function useThemeEditor() {
  const { spec: saved, draft, setDraft, setSpec, commitDraft, discardDraft } = useThemeStore();
  const appearance: Appearance = useUnistyles().theme.dark ? 'dark' : 'light';
  const spec = editedThemeSpec(draft, saved);
  const variant = variantFor(spec, appearance);
  const inherited = resolveTheme(null, appearance).colors;

  // This reads the current theme from the store, so the function stays the same while a colour is dragged,
  // and the fields that use it don't render.
  const patch = (change: ThemeVariant) => {
    const now = useThemeStore.getState();
    setDraft(patchVariant(editedThemeSpec(now.draft, now.spec), appearance, change));
  };
  const setChat = (chat: ChatBackground | undefined) => patch({ chat });

  const pickImage = async () => {
    const picked = await pickThemeImage();
    if (picked.ok) {
      const chat = withPickedImage(variant.chat, picked.image.uri);
      setDraft(patchVariant(spec, appearance, { chat }));
    } else if (picked.reason === 'error') {
      Modal.alert(t('settingsUi.pickImageFailed'), uiFailureText(picked.message));
    }
  };

  const save = () => {
    commitDraft();
    if (loadCustomThemeSpecJson() === JSON.stringify(spec)) return;
    // If the browser's storage is full, the edited theme remains a draft over the stored one.
    setSpec(saved);
    setDraft(spec);
    Modal.alert(t('common.error'), t('i18nFinal.themeNoRoom'));
  };

  return {
    spec,
    appearance,
    variant,
    /** The colours that apply if the theme sets none. */
    inherited,
    hasDraft: draft !== null,
    patch,
    setChat,
    pickImage,
    chooseChat: (kind: ChatBackground['kind'] | 'none') => {
      if (kind === 'image') void pickImage();
      else setChat(chatBackgroundOf(kind, inherited));
    },
    setTranslucentSidebar: (translucentSidebar: boolean) =>
      setDraft(asCustomSpec({ ...spec, translucentSidebar })),
    fillVariant: () => setDraft(fillMissingVariant(spec, appearance)),
    /** Replaces the whole theme. */
    takeTheme: setDraft,
    // Exports the saved theme, and not the draft.
    exportFile: () => showExportResult(saveThemeToFile(saved ?? spec)),
    copyJson: () => showExportResult(copyThemeToClipboard(saved ?? spec)),
    restore: () => setSpec(null),
    save,
    discard: discardDraft,
  };
}

async function showExportResult(exporting: ReturnType<typeof saveThemeToFile>): Promise<void> {
  const result = await exporting;
  if (result.ok) Modal.alert(t('settingsUi.exportTheme'), result.detail);
  else if (result.reason === 'error') {
    Modal.alert(t('settingsUi.exportFailed'), uiFailureText(result.message));
  }
}
