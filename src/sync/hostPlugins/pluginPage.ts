import { z } from 'zod';
import { machineGetHostPluginPage } from '../ops/plugins';

export type PluginPageAddress = {
  machineId: string;
  pluginId: string;
  page: string;
  /** The conversation for whose project the page acts. The machine has to admit it. */
  ownerSessionId?: string;
};

const PageSchema = z.object({ html: z.string().min(1) });

/** The HTML of a plugin's page. */
export async function fetchPluginPage({
  machineId,
  pluginId,
  page,
  ownerSessionId,
}: PluginPageAddress): Promise<string> {
  const answer = await machineGetHostPluginPage(machineId, pluginId, page, ownerSessionId);
  const { data } = PageSchema.safeParse(answer);
  if (!data) throw new Error(`Page not available: ${pluginId}/${page}`);
  return data.html;
}
