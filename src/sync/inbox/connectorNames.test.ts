/*
 * Checks how names are chosen for sources, templates and platforms, and when a type label gets the
 * word for connector added. One small catalogue serves the name cases; its templates lack
 * different fields, so that each fallback is reached.
 */
import { expect, test } from 'vitest';
import {
  compareConnectorTemplates,
  connectorPlatformDisplayName,
  connectorSourceDisplayName,
  formatConnectorTypeLabel,
} from './connectorNames';

const TEMPLATES = [
  {
    templateId: 'mail',
    pluginId: 'p',
    displayName: ' Mail ',
    displayNameLocalized: { 'zh-Hans': '邮箱', de: ' ' },
  },
  { templateId: 'bare', driver: 'mail-driver', displayOrder: 2 },
  { templateId: 'first', pluginName: 'Plugin', displayOrder: 1 },
];

test('a source is called as the user does, else as what it was made from', () => {
  // "plain" has its own id as its display name, which doesn't count as a name. Its plugin matches
  // no template either, so the first template with the id "mail" is used.
  const subscriptions = [
    { id: 'own', displayName: 'Ada’s', templateId: 'mail' },
    { id: 'plain', displayName: 'plain', templateId: 'mail', pluginId: 'another' },
  ];
  const catalogue = { subscriptions, templates: TEMPLATES };
  const named = (source: string, language: string) => connectorSourceDisplayName(source, catalogue, language);
  // The German name is blank, so the trimmed general name "Mail" takes its place.
  expect([named('own', 'en'), named('plain', 'de'), named('plain', 'zh-Hant')]).toEqual([
    'Ada’s',
    'Mail',
    '邮箱',
  ]);
  expect([named('first', 'en'), named('bare', 'en'), named('unknown', 'en')]).toEqual([
    'Plugin',
    'bare',
    'unknown',
  ]);
});

test('templates have an order of their own; those without a place come last, by name', () => {
  // "Aa" and "mail" have no `displayOrder`, so their names decide between them.
  const sorted = [...TEMPLATES, { templateId: 'Aa' }].sort((a, b) => compareConnectorTemplates(a, b, 'en'));
  expect(sorted.map(({ templateId }) => templateId)).toEqual(['first', 'bare', 'Aa', 'mail']);
  expect(connectorPlatformDisplayName('mail-driver', TEMPLATES, 'en')).toBe('bare');
  expect(connectorPlatformDisplayName('sms', TEMPLATES, 'en')).toBe('sms');
});

// The ending must be a word of its own in Latin and Cyrillic, so "Myconnector" still gets the
// wording, but Chinese has no blanks to ask for. A blank platform stays empty and never reaches
// the wording.
test.each([
  [' Mail ', '<Mail>'],
  ['  ', ''],
  ['飞书连接器', '飞书连接器'],
  ['Mail Connector', 'Mail Connector'],
  ['connector', 'connector'],
  ['Myconnector', '<Myconnector>'],
  ['my_connector', '<my_connector>'],
  ['Éconnector', 'Éconnector'],
  ['Почта Коннектор', 'Почта Коннектор'],
  ['Медиаконнектор', '<Медиаконнектор>'],
  ['Connector hub', '<Connector hub>'],
])('the type label of "%s" is "%s"', (platform, label) => {
  expect(formatConnectorTypeLabel(platform, (params) => `<${params.platform}>`)).toBe(label);
});
