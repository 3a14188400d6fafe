import { accountMistake, passwordMistake } from './rules';

test.each([
  ['a.b', '澄语号长度为6-32位'],
  ['123.456', '澄语号仅支持数字、英文字母、_和-'],
  ['123-456', '澄语号至少包含一个英文字母'],
  ['1_2-3Z', undefined],
])('the account name %j: %s', (account, mistake) => expect(accountMistake(account)).toBe(mistake));

test.each([
  [{ code: ' ', password: '', repeated: 'x' }, '请输入验证码'],
  [{ code: '1', password: '12345', repeated: 'x' }, '新密码至少6位'],
  [{ code: '1', password: '123456 ', repeated: '123456' }, '两次输入的密码不一致'],
  [{ code: '1', password: '      ', repeated: '      ' }, undefined],
])('the password form %j: %s', (form, mistake) => expect(passwordMistake(form)).toBe(mistake));
