/** What the server pushes over the socket. A payload that doesn't fit its schema is dropped. */
import { z } from 'zod';
import { FeedItemSchema } from '../account/feedItem';
import { RelationshipUpdatedEventSchema } from '../account/userProfile';
import { GitHubProfileSchema, ImageRefSchema, WechatProfileSchema } from '../settings/profile';

/** A record as JSON text; the codec reads it. */
const VersionedTextSchema = z.object({ version: z.number(), value: z.string() });

/**
 * Both kinds of content carry their payload as a plain string in `c`, and `t` alone tells them
 * apart. Nothing is decoded at this point, so a message with unreadable text still passes. A third
 * value of `t` fails the message, and with it the whole new-message update that holds it.
 */
export const ApiMessageSchema = z.object({
  id: z.string(),
  seq: z.number(),
  content: z.discriminatedUnion('t', [
    z.object({ t: z.literal('encrypted'), c: z.string() }),
    z.object({ t: z.literal('plaintext'), c: z.string() }),
  ]),
  createdAt: z.number(),
});

/**
 * The value of `t` picks the one shape that is checked, so an unknown `t` is a failure and not a
 * fallback. The session's id is `sid` in new-message and delete-session, but `id` in new-session
 * and update-session. A machine's metadata comes as one record with its version in update-machine,
 * yet as two flat fields, `metadata` and `metadataVersion`, in new-machine. Fields marked nullish
 * may be null or absent, and handlers must expect both. A batch stands or falls as a whole: `{
 * key: 'a', value: null, version: 3 }` passes, but one change without a version fails all the
 * others with it.
 */
const UpdateBodySchema = z.discriminatedUnion('t', [
  z.object({ t: z.literal('new-message'), sid: z.string(), message: ApiMessageSchema }),
  z.object({ t: z.literal('new-session'), id: z.string(), createdAt: z.number(), updatedAt: z.number() }),
  z.object({ t: z.literal('delete-session'), sid: z.string() }),
  z.object({
    t: z.literal('update-session'),
    id: z.string(),
    agentState: VersionedTextSchema.nullish(),
    metadata: VersionedTextSchema.nullish(),
  }),
  z.object({
    t: z.literal('update-account'),
    id: z.string(),
    settings: z.object({ value: z.string().nullish(), version: z.number() }).nullish(),
    firstName: z.string().nullish(),
    lastName: z.string().nullish(),
    avatar: ImageRefSchema.nullish(),
    github: GitHubProfileSchema.nullish(),
    wechat: WechatProfileSchema.nullish(),
  }),
  z.object({
    t: z.literal('update-machine'),
    machineId: z.string(),
    metadata: VersionedTextSchema.nullish(),
    hostState: VersionedTextSchema.nullish(),
    active: z.boolean().optional(),
    activeAt: z.number().optional(),
  }),
  RelationshipUpdatedEventSchema.extend({ t: z.literal('relationship-updated') }),
  FeedItemSchema.omit({ counter: true }).extend({ t: z.literal('new-feed-post') }),
  z.object({
    t: z.literal('kv-batch-update'),
    /** A key without a value was deleted. */
    changes: z.array(z.object({ key: z.string(), value: z.string().nullish(), version: z.number() })),
  }),
  z.object({
    t: z.literal('new-machine'),
    machineId: z.string(),
    seq: z.number().optional(),
    metadata: z.string().nullish(),
    metadataVersion: z.number().optional(),
    hostState: z.string().nullish(),
    hostStateVersion: z.number().optional(),
    active: z.boolean().optional(),
    activeAt: z.number().optional(),
    createdAt: z.number().optional(),
    updatedAt: z.number().optional(),
  }),
]);

/** A lasting change, under the socket event "update". */
export const ApiUpdateContainerSchema = z.object({
  id: z.string(),
  seq: z.number(),
  body: UpdateBodySchema,
  createdAt: z.number(),
});

/**
 * Kept apart from the union below so that it can also be used alone; `type` must stay a literal,
 * because the union selects by it. The last two fields may be absent but not null:
 * `thinkingStatus: null` fails the whole payload.
 */
export const ApiEphemeralActivityUpdateSchema = z.object({
  type: z.literal('activity'),
  /** The session's id. */
  id: z.string(),
  active: z.boolean(),
  activeAt: z.number(),
  thinking: z.boolean(),
  thinkingStatus: z.string().optional(),
  backgroundRunCount: z.number().optional(),
});

/** A momentary update, under the socket event "ephemeral". */
export const ApiEphemeralUpdateSchema = z.discriminatedUnion('type', [
  z.looseObject({
    type: z.literal('live-call'),
    action: z.enum(['ring', 'answered', 'declined', 'missed']),
    callUuid: z.string(),
    call: z.record(z.string(), z.unknown()).optional(),
    timestamp: z.number(),
  }),
  ApiEphemeralActivityUpdateSchema,
  z.object({
    type: z.literal('usage'),
    /** The session's id. */
    id: z.string(),
    key: z.string(),
    timestamp: z.number(),
    tokens: z.object({
      total: z.number(),
      input: z.number(),
      output: z.number(),
      cache_creation: z.number(),
      cache_read: z.number(),
    }),
    /** In yuan. */
    cost: z.object({ total: z.number(), input: z.number(), output: z.number() }),
  }),
  z.object({
    type: z.literal('machine-activity'),
    id: z.string(),
    active: z.boolean(),
    activeAt: z.number(),
  }),
  z.looseObject({ type: z.literal('hypothesis-push'), agentId: z.string(), event: z.string() }),
  z.looseObject({
    type: z.literal('daemon-notification'),
    /** The machine whose daemon sent it. */
    sourceMachineId: z.string(),
    channel: z.string(),
    data: z.unknown().optional(),
  }),
  z.looseObject({
    type: z.literal('machine-update'),
    machineId: z.string(),
    hostedMachineId: z.string().nullish(),
    operationId: z.string(),
    timestamp: z.number(),
  }),
]);

/**
 * These types are derived from the schemas, so a field is added or changed there and the types
 * follow.
 */
export type ApiMessage = z.infer<typeof ApiMessageSchema>;
export type ApiUpdateContainer = z.infer<typeof ApiUpdateContainerSchema>;
/**
 * The union of bodies is reached through the container because its schema is not exported.
 * Checking `t` narrows a body to one shape.
 */
export type ApiUpdateBody = ApiUpdateContainer['body'];
/**
 * Members built with `looseObject` keep keys that the schema doesn't name, typed as unknown; those
 * built with `z.object` lose them in parsing.
 */
export type ApiEphemeralUpdate = z.infer<typeof ApiEphemeralUpdateSchema>;
