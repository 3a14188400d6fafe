import { classifyExternalContent, parseQrLink } from './scanned';

test.each([
  ['vey://user/a vey://login/b', { kind: 'login', value: 'b' }],
  ['https://x.example/?to=vey://customer/a b/c \nmore', { kind: 'customer', value: 'a b/c ' }],
  ['vey://group/\u2028vey://group/second', { kind: 'group', value: 'second' }],
  ['vey://login/\nabc', undefined],
  ['VEY://user/a', undefined],
])('%j is the code %j', (text, link) => expect(parseQrLink(text)).toEqual(link));

test.each<readonly [string, object]>([
  [' HTTPS://Me@Host:8/a?b ', { kind: 'url', host: 'Me@Host:8', isHttps: true }],
  ['http://a.example#https', { kind: 'url', host: 'a.example', isHttps: false }],
  ['TEL:+86 (10) 12-34', { kind: 'tel', telUri: 'tel:+86101234' }],
  ['13800138000', { kind: 'tel', telUri: 'tel:13800138000' }],
  ...[
    '12800138000',
    'tel:*#06#',
    'https://a b',
    'javascript:alert(1)//https://a',
    'intent://a',
  ].map(content => [content, { kind: 'text', content }] as const),
])('%j is %j', (text, content) => expect(classifyExternalContent(text)).toMatchObject(content));
