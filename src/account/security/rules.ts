/** What is wrong with what was typed, in words for the person; undefined when nothing is. */

export function accountMistake(account: string): string | undefined {
  if (account === '') return '请输入澄语号';
  if (account.length < 6 || account.length > 32) return '澄语号长度为6-32位';
  if (!/^[\w-]+$/.test(account)) return '澄语号仅支持数字、英文字母、_和-';
  if (!/[a-z]/i.test(account)) return '澄语号至少包含一个英文字母';
  return undefined;
}

export function phoneMistake({ phone, code }: { phone: string; code: string }) {
  if (phone.trim() === '') return '请输入新手机号';
  if (code.trim() === '') return '请输入验证码';
  return undefined;
}

export function passwordMistake(form: { code: string; password: string; repeated: string }) {
  if (form.code.trim() === '') return '请输入验证码';
  if (form.password.length < 6) return '新密码至少6位';
  if (form.password !== form.repeated) return '两次输入的密码不一致';
  return undefined;
}

export const maskPhone = (phone: string) => phone.replace(/(\d{3})\d{4}(\d{4})/, '$1****$2');
