import { resolveCloudTenantId } from './cloudTenant';

test.each([
  [' 1001 ', '42', '1001'],
  ['', '42', '-42'],
  [null, ' 1234567890123456789 ', '-1234567890123456789'],
  [null, '042', null],
  [null, '0', null],
  [null, 'abc', null],
  [null, undefined, null],
])('company %j and user %j give tenant %j', (tenantId, userId, expected) => {
  expect(resolveCloudTenantId(tenantId, userId)).toBe(expected);
});
