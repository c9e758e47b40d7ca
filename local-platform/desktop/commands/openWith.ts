/*
 * Offers a fixed list of applications for a file and logs the choice in place of opening anything.
 */
import { z } from 'zod';
import { OperationError } from '../../contract';
import { type Commands, command, type HostParts } from '../command';

const APPLICATIONS = [
  { path: '/stand-in/Viewer', name: 'Stand-in Viewer' },
  { path: '/stand-in/Editor', name: 'Stand-in Editor' },
];

const FileSchema = z.object({ path: z.string().min(1) });

/** The platform starts no program on this computer. It logs what a real host would have opened. */
export const openWithCommands = ({ log }: HostParts): Commands => ({
  list_open_with_applications: command(FileSchema, () => APPLICATIONS),

  // An empty map: no application has an icon to show.
  get_open_with_application_icons: () => ({}),

  open_file_with_application: command(FileSchema.extend({ appPath: z.string() }), ({ path, appPath }) => {
    const application = APPLICATIONS.find((known) => known.path === appPath);
    if (!application) throw new OperationError(`no application at ${appPath}`);
    log(`A desktop host would open ${path} with ${application.name}`);
  }),

  reveal_in_folder: command(FileSchema, ({ path }) =>
    log(`A desktop host would show ${path} in the file manager`),
  ),
});
