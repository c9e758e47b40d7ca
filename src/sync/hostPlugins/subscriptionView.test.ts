/*
 * Checks what is shown for a subscription in its different states, from nothing known to connected
 * and tested. Each row gives a status and a sign-in mode to subscriptionView and names only the
 * fields that matter for it. A second test covers when the vendor's own tool is started in a
 * terminal.
 */
import { expect, it } from 'vitest';
import type { SubscriptionStatus } from './subscriptionOps';
import { needsTerminalSignIn, subscriptionView } from './subscriptionView';

/**
 * Each state builds on the one before: signed out, signed in, then allowed and connected. None
 * sets `reachable` or `installed`, which therefore count as not known.
 */
const OUT = { vendor: 'codex', loggedIn: false, granted: false, connected: false };
const IN = { ...OUT, loggedIn: true };
const CONNECTED = { ...IN, granted: true, connected: true };

it.each<[Partial<SubscriptionStatus> | undefined, 'agent' | 'terminal', object]>([
  [undefined, 'terminal', { tone: 'unknown', title: 'Not signed in', action: { kind: 'connect' } }],
  [OUT, 'agent', { tone: 'unknown', action: { kind: 'guided', disabled: false } }],
  [
    { ...OUT, installed: false },
    'agent',
    {
      tone: 'bad',
      title: expect.stringMatching(/^codex is not/),
      action: { kind: 'guided', disabled: true },
    },
  ],
  // Once the tool is signed in, nobody needs to be led through it.
  [IN, 'agent', { tone: 'attention', action: { kind: 'connect', label: 'Allow your agents to use it' } }],
  [
    CONNECTED,
    'terminal',
    { tone: 'good', title: 'Connected, not tested yet', action: { kind: 'disconnect' } },
  ],
  [{ ...CONNECTED, reachable: true }, 'terminal', { tone: 'good', title: 'Connected, the vendor answers' }],
  [
    { ...CONNECTED, reachable: false, error: 'Quota used up' },
    'terminal',
    { tone: 'bad', hint: 'Quota used up', isError: true },
  ],
])('%j in %s mode', (status, authMode, shown) => {
  // An undefined status stays undefined, since the view has to cope with one that hasn't been
  // read.
  const full = status && { ...OUT, ...status };
  expect(subscriptionView('codex', full, authMode)).toMatchObject(shown);
});

// Each refusal changes one condition of the first line: the mode, the sign-in, or the vendor.
it('only tools that can sign in in a terminal are started there', () => {
  expect(needsTerminalSignIn('claude', OUT, 'terminal')).toBe(true);
  expect(needsTerminalSignIn('claude', OUT, 'agent')).toBe(false);
  expect(needsTerminalSignIn('claude', IN, 'terminal')).toBe(false);
  expect(needsTerminalSignIn('antigravity', OUT, 'terminal')).toBe(false);
});
