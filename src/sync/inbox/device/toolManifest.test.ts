/*
 * Checks the finished manifest: its tools are grouped in the order of the capability list, and no
 * schema requires an argument that it leaves undescribed.
 */
import { expect, test } from 'vitest';
import { ALL_CAPABILITIES } from './capabilities';
import { CAPABILITY_TOOLS, DEVICE_TOOL_METADATA } from './toolManifest';

test('each tool belongs to one capability, and can only ask for arguments that it describes', () => {
  expect([...CAPABILITY_TOOLS.keys()]).toEqual(ALL_CAPABILITIES);
  expect(CAPABILITY_TOOLS.get('home')).toEqual(['iphone_home_list', 'iphone_home_set']);
  // Changes whenever a tool is added or removed.
  expect([...CAPABILITY_TOOLS.values()].flat()).toHaveLength(14);
  for (const { id, schema } of DEVICE_TOOL_METADATA) {
    expect(Object.keys(schema.properties ?? {}), id).toEqual(
      expect.arrayContaining([...(schema.required ?? [])]),
    );
  }
});
