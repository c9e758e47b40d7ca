import { showToast } from '@/components/ui/toast/toast';
import { useAction } from '@/hooks/useAction';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { saveUriFile } from '@/utils/saveFile';
import { fileNameForUri } from '@/utils/saveRequest';

/** Saves an image to the device and reports the result. `source` provides a better version of the image than `uri`. */
export function useSaveMedia(uri: string | null, fileName?: string, source?: () => Promise<string>) {
  const { run, busy } = useAction();
  const save = () => {
    if (!uri) return;
    const write = async () => {
      const saved = source ? await source() : uri;
      const result = await saveUriFile({
        uri: saved,
        fileName: fileNameForUri(saved, fileName),
        dialogTitle: t('common.saveImage'),
      });
      if (!result.ok) throw new Error(result.message);
    };
    void run(write, {
      onDone: () => showToast({ title: t('common.savedToDevice') }),
      onFailure: (error) =>
        showToast({ type: 'error', title: t('common.saveFailed'), message: failureText(error) }),
    });
  };
  return { saving: busy, save };
}
