import { mayGetCredentials, withoutCredentials } from './ownPages';

test.each([
  ['https://saas.chengyu.example/pages/a?b=1', true],
  ['HTTPS://Approval.chengyu.example:443#/start', true],
  ['http://saas.chengyu.example/', false],
  ['https://saas.chengyu.example:8443/', false],
  ['https://saas.chengyu.example.evil.example/', false],
  ['https://saas.chengyu.example@evil.example/', false],
  ['https://saas.chengyu.example\\@evil.example/', false],
  ['javascript:1', false],
])('%s may get credentials: %s', (address, expected) => {
  expect(mayGetCredentials(address)).toBe(expected);
});

test.each([
  ['https://a.cn/p?token=t&id=7&tenantId=1&saasToken=s', 'https://a.cn/p?id=7'],
  ['https://a.cn/?code=c#/p?veyUserId=1&id=7&phone=138', 'https://a.cn/#/p?id=7'],
  ['https://a.cn/p#access_token=t', 'https://a.cn/p'],
  ['https://a.cn/code=1?zipcode=2&q=a%20b#top', 'https://a.cn/code=1?zipcode=2&q=a%20b#top'],
])('%s is passed on as %s', (address, expected) => {
  expect(withoutCredentials(address)).toBe(expected);
});
