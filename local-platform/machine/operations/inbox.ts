/** The connectors of this machine, through which messages from other platforms reach its conversations. */
import { z } from 'zod';
import { TEMPLATES } from '../connectors';
import { type MachineParts, NO_PARAMS, type Operations, operation } from './operation';

/**
 * Each request about a single connector names it by its source.
 */
const ofSource = z.object({ source: z.string() });
/**
 * For changes that depend on what the client last saw. The time is handed to the connectors
 * together with the change.
 */
const asSeen = ofSource.extend({ expectedUpdatedAt: z.number() });

/**
 * Leaves the data field out entirely if there is none. Null is still passed on as data.
 */
const done = (data?: unknown) => ({ success: true, ...(data !== undefined && { data }) });

/**
 * Translates requests into calls on the connectors and wraps the results in a common answer. No
 * state is kept here, and errors aren't caught, so a call that throws skips the success answer.
 */
export const inboxOperations = ({ connectors }: MachineParts): Operations => ({
  'inbox-connector-templates': operation(NO_PARAMS, () => done(TEMPLATES)),
  'inbox-subscription-list': operation(NO_PARAMS, () => done(connectors.list())),
  'inbox-source-status': operation(NO_PARAMS, () => done(connectors.statuses())),
  'inbox-source-sessions': operation(NO_PARAMS, () => done(connectors.mounts())),

  'inbox-bind-source': operation(ofSource.extend({ sessionId: z.string() }), ({ source, sessionId }) => {
    // Binding ties a source to one session; unbinding needs only the source.
    connectors.mount(source, sessionId);
    return done();
  }),
  'inbox-unbind-source': operation(ofSource, ({ source }) => {
    connectors.unmount(source);
    return done();
  }),
  'inbox-disconnect-source': operation(ofSource, ({ source }) => {
    // Disconnecting only pauses the source, and resuming calls the same method with false. Unlike
    // unbinding, it doesn't unmount the source.
    connectors.pause(source, true);
    return done();
  }),
  'inbox-resume-source': operation(ofSource, ({ source }) => {
    connectors.pause(source, false);
    return done();
  }),

  'inbox-rooms': operation(ofSource, ({ source }) => done(connectors.rooms(source))),
  'inbox-room-policy-set': operation(
    ofSource.extend({ routeKey: z.literal('*'), tier: z.string(), focus: z.string().optional() }),
    ({ source, tier, focus }) => {
      // The route key must be '*', so the policy applies to the source's groups as a whole. An
      // omitted focus isn't passed on, not even as undefined.
      connectors.setGroups(source, { tier, ...(focus !== undefined && { focus }) });
      return done();
    },
  ),

  'inbox-connector-delete-preflight': operation(ofSource, ({ source }) => done(connectors.state(source))),
  'inbox-connector-rename': operation(
    asSeen.extend({ displayName: z.string().trim().min(1) }),
    ({ source, displayName, expectedUpdatedAt }) => {
      // The name arrives trimmed, and one made of spaces only is refused by the schema. The state
      // is read after the change, so the answer reflects the new name.
      connectors.rename(source, displayName, expectedUpdatedAt);
      return done(connectors.state(source));
    },
  ),
  'inbox-connector-delete': operation(
    asSeen.extend({ expectedSessionId: z.string().optional() }),
    ({ source, expectedUpdatedAt, expectedSessionId }) => {
      // The expected session is optional and is passed on as it came, undefined included.
      connectors.delete(source, expectedUpdatedAt, expectedSessionId);
      return done({ source });
    },
  ),
});
