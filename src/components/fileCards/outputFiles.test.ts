/*
 * Checks how artifact records become the list of output files. One test covers which records are
 * dropped and how the rest are ordered; the table covers what is derived from the path alone.
 */
import { expect, test } from 'vitest';
import type { SessionArtifact } from '@/sync/store/types';
import { outputFilesFromArtifacts } from './outputFiles';

/**
 * Equal times by default, so that records without their own times fall back to the order of their
 * ids.
 */
const artifact = (displayPath: string, more?: Partial<SessionArtifact>): SessionArtifact => ({
  id: displayPath,
  sessionId: 's',
  canonicalPath: `/w/${displayPath}`,
  updatedAtMs: 5,
  kind: 'file',
  status: 'available',
  displayPath,
  ...more,
});

test('lists the files that are there, the newest first', () => {
  // The times compared are 7, 7, 5, 5 and 1: `newest` beats `new` by its update at 6 against 5,
  // and `old` sinks despite its update at 9.
  const artifacts = [
    artifact('b'),
    artifact('a'),
    artifact('old', { modifiedAtMs: 1, updatedAtMs: 9 }),
    artifact('new', { modifiedAtMs: 7 }),
    artifact('newest', { modifiedAtMs: 7, updatedAtMs: 6 }),
    artifact('gone', { status: 'missing' }),
    artifact('page', { kind: 'url' }),
  ];
  const titles = outputFilesFromArtifacts(artifacts).map(({ title }) => title);
  expect(titles).toEqual(['newest', 'new', 'a', 'b', 'old']);
});

test.each([
  ['src\\App.TSX', 'code', 'App.TSX', 'TSX code'],
  ['a/b.png', 'artifact', 'b.png', 'PNG image'],
  ['a.tar.gz', 'artifact', 'a.tar.gz', 'GZ file'],
  ['a.zip', 'artifact', 'a.zip', 'Archive'],
  ['.x/Makefile', 'artifact', 'Makefile', 'File'],
  ['out/', 'artifact', 'out/', 'File'],
  ['a.constructor', 'artifact', 'a.constructor', 'CONSTRUCTOR file'],
])('%s is %s called %s: %s', (path, kind, title, detail) => {
  expect(outputFilesFromArtifacts([artifact(path)])).toEqual([
    {
      id: path,
      kind,
      path,
      title,
      detail,
      absolutePath: `/w/${path}`,
      source: 'artifact',
      sourceSessionId: 's',
    },
  ]);
});
