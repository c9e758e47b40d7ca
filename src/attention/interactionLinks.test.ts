import { expect, test } from 'vitest';
import {
  buildInteractionDeepLink,
  buildInteractionLink,
  interactionRouteFromDeepLink,
  interactionRouteFromLink,
  parseInteractionTarget,
} from './interactionLinks';

const BASE = 'https://server.test/app';
const locator = { type: 'interaction', version: 1, machineId: 'M:1', requestId: 'R' };

test('a request is reached by the links that were built for it', () => {
  const deepLink = buildInteractionDeepLink(locator);
  expect(deepLink).toBe('norvo-host://interact?v=1&machine=M%3A1&request=R');
  expect(interactionRouteFromDeepLink(deepLink)).toBe('/interact?machine=M%3A1&request=R');

  const link = buildInteractionLink(`${BASE}//`, { machineId: 'M:1', requestId: 'R' });
  expect(link).toBe('https://server.test/app/interact?machine=M%3A1&request=R');
  expect(interactionRouteFromLink(link, BASE)).toBe('/interact?machine=M%3A1&request=R');
});

test.each([
  ['norvo://interact/?request=R&machine=M&v=1', '/interact?machine=M&request=R'],
  ['PELLU://interact?v=1&machine=M&request=R', '/interact?machine=M&request=R'],
  ['other://interact?v=1&machine=M&request=R', null],
  ['norvo://interact?v=2&machine=M&request=R', null],
  ['norvo://interact?v=1&machine=M', null],
  ['norvo://interact?v=1&machine=M&request=R&x=1', null],
  ['norvo://interact?v=1&machine=M&machine=M&request=R', null],
  ['norvo://interact?v=1&machine=M&request=.R', null],
  ['norvo://interact:80?v=1&machine=M&request=R', null],
  ['norvo://me@interact?v=1&machine=M&request=R', null],
  ['norvo://interact/more?v=1&machine=M&request=R', null],
  ['norvo://interact?v=1&machine=M&request=R#top', null],
  ['norvo:interact?v=1&machine=M&request=R', null],
  ['', null],
])('the deep link %s leads to %s', (link, route) => {
  expect(interactionRouteFromDeepLink(link)).toBe(route);
});

test.each([
  [`${BASE}/interact?machine=M`, BASE, '/interact?machine=M'],
  [`${BASE}/interact?machine=M`, 'https://other.test/app', null],
  [`${BASE}/interact?machine=M`, `${BASE}?a=1`, null],
  [`${BASE}/interact/?machine=M`, BASE, null],
  [`${BASE}/interact?machine=M#top`, BASE, null],
  [`${BASE}/interact?request=R`, BASE, null],
  [`${BASE}/interact?machine=M&request=`, BASE, null],
  ['http://localhost:80/interact?machine=M', 'http://localhost', '/interact?machine=M'],
  ['http://server.test/interact?machine=M', 'http://server.test', null],
  ['no link', BASE, null],
  [`${BASE}/interact?machine=M`, 'no base', null],
])('the link %s under %s leads to %s', (link, base, route) => {
  expect(interactionRouteFromLink(link, base)).toBe(route);
});

test('links are built for sound targets and addresses only', () => {
  const target = { machineId: 'M' };
  expect(() => buildInteractionLink('no base', { machineId: '' })).toThrow('Invalid interaction target');
  expect(() => buildInteractionLink('https://me:x@server.test', target)).toThrow(
    'Invalid interaction web base',
  );
  expect(() => buildInteractionLink('no base', target)).toThrow(TypeError);
  expect(() => buildInteractionDeepLink({ ...locator, version: 2 })).toThrow('Invalid interaction locator');
});

test('a target names one machine and at most one request', () => {
  expect(parseInteractionTarget({ machine: 'M' })).toStrictEqual({ machineId: 'M' });
  expect(parseInteractionTarget({ machine: 'M', request: null })).toBeNull();
  expect(parseInteractionTarget({ machine: ['M', 'N'] })).toBeNull();
});
