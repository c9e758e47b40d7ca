/** Imports and exports themes by files and the clipboard. Nothing here throws: the results include the failures. */
import { getStringAsync } from 'expo-clipboard';
import { pickTextDocument, saveDocumentFile } from '@/platform/documentFiles';
import { t } from '@/text';
import { captureUiFailure, PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { MAX_CHAT_IMAGE_CHARS, serializeThemeSpec, type ThemeSpec } from '@/theme/themeSpec';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';

export type ThemeIoResult<Payload> =
  | ({ ok: true } & Payload)
  | { ok: false; reason: 'error'; message: UiFailure }
  | { ok: false; reason: 'cancelled' };

/** Twice the size of a theme with the two largest images. Only a file that was chosen by mistake is larger. */
const THEME_FILE_MAX_BYTES = 4 * MAX_CHAT_IMAGE_CHARS;

/** File systems allow names of 255 bytes, and a letter takes up to four. */
const FILE_NAME_MAX_LETTERS = 50;

export function themeFileName({ name }: ThemeSpec): string {
  const letters = [...name.replace(/[^\p{L}\p{N}_-]+/gu, '-')].slice(0, FILE_NAME_MAX_LETTERS).join('');
  return `${letters.replace(/^-+|-+$/g, '') || 'theme'}.norvo-theme.json`;
}

export function copyThemeToClipboard(spec: ThemeSpec): Promise<ThemeIoResult<{ detail: string }>> {
  return ioResult(async () => {
    const outcome = await copyTextToClipboard(serializeThemeSpec(spec));
    if (outcome === 'failed') throw new PresentationFailure('common.copyFailed');
    return { detail: t('i18nFinal.themeCopied') };
  });
}

export function saveThemeToFile(spec: ThemeSpec): Promise<ThemeIoResult<{ detail: string }>> {
  return ioResult(async () => {
    const fileName = themeFileName(spec);
    const saved = await saveDocumentFile({
      fileName,
      text: serializeThemeSpec(spec),
      mimeType: 'application/json',
      dialogTitle: t('i18nFinal.themeExport'),
    });
    return {
      detail:
        saved.kind === 'saved'
          ? t('i18nFinal.themeSaved', { uri: saved.uri })
          : t('i18nFinal.themeExported', { name: fileName }),
    };
  });
}

export function readThemeFile(): Promise<ThemeIoResult<{ text: string }>> {
  return ioResult(async () => {
    const file = await pickTextDocument(['application/json', 'text/plain', '*/*']);
    if (!file) return null;
    if (file.size > THEME_FILE_MAX_BYTES) throw new PresentationFailure('i18nFinal.themeUnknown');
    return { text: await file.readText() };
  });
}

export function readThemeClipboard(): Promise<ThemeIoResult<{ text: string }>> {
  return ioResult(async () => {
    const text = await getStringAsync();
    if (!text?.trim()) throw new PresentationFailure('i18nFinal.themeClipboardEmpty');
    return { text };
  });
}

/** `work` returns null if the user cancels. */
export async function ioResult<Payload>(
  work: () => Promise<Payload | null>,
): Promise<ThemeIoResult<Payload>> {
  try {
    const payload = await work();
    return payload === null ? { ok: false, reason: 'cancelled' } : { ok: true, ...payload };
  } catch (error) {
    return { ok: false, reason: 'error', message: captureUiFailure(error) };
  }
}
