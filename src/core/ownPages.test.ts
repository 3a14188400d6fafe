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

const OWN = 'https://saas.chengyu.example';
test.each([
  [`${OWN}/p?token=t&id=7&tenantId=1&saasToken=s`, `${OWN}/p?id=7`],
  [`${OWN}/?code=c#/p?veyUserId=1&id=7&phone=138`, `${OWN}/#/p?id=7`],
  [`${OWN}/p#access_token=t`, `${OWN}/p`],
  [`${OWN}/code=1?zipcode=2&q=a%20b#top`, `${OWN}/code=1?zipcode=2&q=a%20b#top`],
  ['https://a.cn/join?code=c#token=t', 'https://a.cn/join?code=c#token=t'],
])('%s is passed on as %s', (address, expected) => {
  expect(withoutCredentials(address)).toBe(expected);
});
