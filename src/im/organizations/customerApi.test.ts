import { customerApi } from './customerApi';

test('the address of an export encodes its values, keeps a status of 0 and leaves out the empty', () => {
  const filter = { tenantId: '7', keyword: 'a b&c', customerStatus: 0, employeeId: '' };
  expect(customerApi.tenantCustomerExport(filter)).toBe(
    '/tenant/customer/export?tenantId=7&keyword=a%20b%26c&customerStatus=0',
  );
});
