/**
 * A request path with encoded values: path`/persona/${id}/voice/stt`. Ids come from other people and
 * from web pages, so a value can neither leave its segment nor add a query.
 */
export function path(fixed: TemplateStringsArray, ...values: (string | number)[]): string {
  return fixed.reduce((result, part, index) => result + segment(values[index - 1] ?? '') + part);
}

function segment(value: string | number): string {
  const text = String(value);
  if (text === '' || text === '.' || text === '..') throw new Error('请求地址无效');
  return encodeURIComponent(text);
}
