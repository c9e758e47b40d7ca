import type { OfficePackage } from './officePackage';
import { descendants, parseXml } from './xml';

/** What a part of the document refers to, by the ids that it uses. `type` is the last word of the relation's name. */
export function relatedParts(
  document: OfficePackage,
  path: string,
): Map<string, { path: string; type: string; isExternal: boolean }> {
  const [, folder = '', name = ''] = /^(.*\/)?([^/]*)$/.exec(path) ?? [];
  const relations = descendants(parseXml(document.text(`${folder}_rels/${name}.rels`)), 'Relationship');
  return new Map(
    relations.map(({ attributes: { Id = '', Target = '', Type = '', TargetMode } }) => {
      const isExternal = TargetMode === 'External';
      const type = Type.slice(Type.lastIndexOf('/') + 1);
      return [Id, { path: isExternal ? Target : resolved(folder, Target), type, isExternal }] as const;
    }),
  );
}

function resolved(folder: string, target: string): string {
  if (target.startsWith('/')) return target.slice(1);
  const names: string[] = [];
  for (const name of (folder + target).split('/')) {
    if (name === '..') names.pop();
    else if (name !== '.') names.push(name);
  }
  return names.join('/');
}
