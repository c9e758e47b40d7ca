import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { SandboxWebView, type SandboxWebViewHandle } from '@/components/generativeUi/sandbox/SandboxWebView';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { RELAY_OFFICE_MAX_BYTES } from '@/files/stream/relayFile';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { readFileBase64 } from '@/platform/readFileBase64';
import { t } from '@/text';
import { loadPdfLibrary } from './pdfLibrary';
import { buildPdfPage, characterMapAnswer, readPdfPageMessage } from './pdfPage';
import { readCharacterMap } from './readCharacterMap';

export type PdfViewProps = {
  /** The URL of a file on the web or on this device. */
  uri: string;
  title: string;
  onError: (message: string) => void;
  onLink?: (href: string) => void;
};

/** Divisible by four, so that each piece is Base64 by itself. */
const PIECE_CHARS = 1_048_576;

export function PdfView({ uri, title, onError, onLink }: PdfViewProps) {
  const view = useRef<SandboxWebViewHandle>(null);
  const [isShown, setIsShown] = useState(false);
  const { data, error } = useKeyedLoad(uri, (_uri, { signal }) => openPdf(uri, signal), { deadlineMs: null });
  const fail = useEffectEvent((reason: Error) => onError(reason.message));
  useEffect(() => {
    if (error) fail(error);
  }, [error]);
  if (!data) return <CenteredNotice hint={t('common.loading')} />;

  const answerWithMap = async (name: string) => {
    const map = await readCharacterMap(name).catch(() => null);
    view.current?.post(characterMapAnswer(name, map));
  };
  const handleMessage = (said: unknown) => {
    const message = readPdfPageMessage(said);
    switch (message?.type) {
      case 'listening':
        for (let at = 0; at < data.base64.length; at += PIECE_CHARS) {
          view.current?.post(data.base64.slice(at, at + PIECE_CHARS));
        }
        return view.current?.post('');
      case 'shown':
        setIsShown(true);
        return;
      case 'failed':
        return onError(message.error);
      case 'link':
        return onLink?.(message.href);
      case 'characterMap':
        return void answerWithMap(message.name);
    }
  };
  return (
    <>
      <SandboxWebView
        ref={view}
        document={data.document}
        workers
        onMessage={handleMessage}
        title={title}
        testID="file-pdf"
      />
      {!isShown && (
        <View style={styles.waiting}>
          <CenteredNotice hint={t('common.loading')} />
        </View>
      )}
    </>
  );
}

async function openPdf(uri: string, signal: AbortSignal) {
  const [library, base64] = await Promise.all([
    loadPdfLibrary(),
    readFileBase64(uri, RELAY_OFFICE_MAX_BYTES, signal),
  ]);
  return { document: buildPdfPage(library), base64 };
}

const styles = StyleSheet.create({
  waiting: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
});
