import { useState } from 'react';
import {
  type PreviewEntry,
  type PreviewPagerState,
  previewEntryKey,
  previewGroupStep,
  previewPagerState,
} from '@/components/fileCards/previewEntries';
import { listedPreview, previewGroup } from '@/components/fileCards/previewGroups';
import type { GalleryStep } from '@/components/media/galleryModel';
import { useSessionArtifacts } from '@/sync/store/transcriptHooks';
import { currentPreviewKey, outputFilesGroup } from './outputFilesGroup';

export type PreviewNavigation = PreviewPagerState & { go: (step: GalleryStep) => void };

/** The file that a pager shows, and the navigation to its neighbours: null for a file that stands alone. */
export function usePreviewNavigation(initial: PreviewEntry): {
  entry: PreviewEntry;
  entryKey: string;
  navigation: PreviewNavigation | null;
} {
  const initialKey = previewEntryKey(initial);
  const [shown, setShown] = useState({ initialKey, entry: initial });
  // The route was opened again with another file.
  if (shown.initialKey !== initialKey) setShown({ initialKey, entry: initial });
  const entry = shown.initialKey === initialKey ? shown.entry : initial;

  const sessionId = initial.kind === 'session' ? initial.sessionId : '';
  const artifacts = useSessionArtifacts(sessionId);
  const registered = previewGroup(initial.group);
  const outputs = registered || !sessionId ? null : outputFilesGroup(sessionId, artifacts);
  const entries = registered ?? outputs?.entries;

  const groupKey = currentPreviewKey(entry, outputs);
  const state = previewPagerState(entries, groupKey);
  const go = (step: GalleryStep) => {
    const next = previewGroupStep(entries, groupKey, step);
    if (next) setShown({ initialKey, entry: { ...next, group: initial.group } });
  };
  const entryKey = previewEntryKey(entry);
  return {
    // Anyone can write a URL, with any name for the file.
    entry: listedPreview(entryKey, initial.group) ?? entry,
    entryKey,
    navigation: state && state.count > 1 ? { ...state, go } : null,
  };
}
