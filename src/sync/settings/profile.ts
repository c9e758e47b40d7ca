/** The signed-in account as the server last reported it, and the names and picture that screens show for it. */
import { z } from 'zod';
import { deepFreeze } from './records';

export const ImageRefSchema = z.object({
  width: z.number(),
  height: z.number(),
  thumbhash: z.string(),
  path: z.string(),
  url: z.string(),
});

export const GitHubProfileSchema = z.object({
  id: z.number(),
  login: z.string(),
  name: z.string(),
  avatar_url: z.string(),
  email: z.string().optional(),
  bio: z.string().nullable(),
});

export const WechatProfileSchema = z.object({
  openid: z.string(),
  unionid: z.string().optional(),
  nickname: z.string(),
  headimgurl: z.string(),
  sex: z.number().optional(),
  language: z.string().optional(),
  city: z.string().optional(),
  province: z.string().optional(),
  country: z.string().optional(),
});

/**
 * A field with a default may be absent from the input; `firstName`, `lastName`, `avatar` and
 * `github` may be null but must be present, or the whole parse fails. Unknown keys are dropped,
 * except inside `apple`.
 */
export const ProfileSchema = z.object({
  id: z.string(),
  timestamp: z.number(),
  firstName: z.string().nullable(),
  lastName: z.string().nullable(),
  email: z.string().nullable().default(null),
  hasPassword: z.boolean().optional(),
  apple: z.looseObject({ id: z.string(), email: z.string().nullish() }).nullish(),
  username: z.string().nullable().default(null),
  avatar: ImageRefSchema.nullable(),
  github: GitHubProfileSchema.nullable(),
  wechat: WechatProfileSchema.nullable().default(null),
  connectedServices: z.array(z.string()).default(() => []),
});

export type Profile = z.infer<typeof ProfileSchema>;

/**
 * Builds a new object at each call, so that a failed parse returns a profile, and a
 * `connectedServices` array, that isn't shared with the frozen defaults.
 */
function createDefaults(): Profile {
  return {
    id: '',
    timestamp: 0,
    firstName: null,
    lastName: null,
    email: null,
    username: null,
    avatar: null,
    github: null,
    wechat: null,
    connectedServices: [],
  };
}

export const profileDefaults = deepFreeze(createDefaults());

/**
 * Never keeps part of a bad input: one field of the wrong type gives the full defaults, with an
 * empty `id`, instead of an error.
 */
export function profileParse(input: unknown): Profile {
  return ProfileSchema.safeParse(input).data ?? createDefaults();
}

/**
 * Uses `||`, so empty strings fall through like null. First name 'F' with last name '' gives 'F'
 * without a trailing space; with both empty, the username is next.
 */
export function getDisplayName(profile: Profile): string | null {
  return (
    [profile.firstName, profile.lastName].filter(Boolean).join(' ') ||
    profile.username ||
    profile.wechat?.nickname ||
    profile.github?.name ||
    profile.github?.login ||
    profile.email ||
    null
  );
}

export function getAvatarUrl(profile: Profile): string | null {
  return profile.avatar?.url || profile.github?.avatar_url || null;
}

export function getBio(profile: Profile): string | null {
  return profile.github?.bio || null;
}
