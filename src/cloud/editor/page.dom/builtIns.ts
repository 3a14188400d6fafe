/** What the editor calls and old web views lack, back to Chrome 61. Building the page translates syntax only. */
function add(owner: object, name: string, value: unknown): void {
  if (!(name in owner))
    Object.defineProperty(owner, name, { value, configurable: true, writable: true });
}

add(
  Object,
  'hasOwn',
  (object: object, name: PropertyKey) =>
    Object.getOwnPropertyDescriptor(object, name) !== undefined,
);
add(Object, 'fromEntries', (entries: Iterable<[PropertyKey, unknown]>) => {
  const object: Record<PropertyKey, unknown> = {};
  for (const [name, value] of entries) object[name] = value;
  return object;
});
add(Array.prototype, 'flat', function (this: unknown[], depth = 1): unknown[] {
  const lists = this.map(item => (Array.isArray(item) && depth > 1 ? item.flat(depth - 1) : item));
  return ([] as unknown[]).concat(...lists);
});
add(Array.prototype, 'flatMap', function (this: unknown[], change: (item: unknown) => unknown) {
  return ([] as unknown[]).concat(...this.map(item => change(item)));
});
add(Array.prototype, 'at', function (this: unknown[], place: number) {
  return this[place < 0 ? this.length + place : place];
});
add(Array.prototype, 'findLast', function (this: unknown[], isWanted: (item: unknown) => unknown) {
  return [...this].reverse().find(item => isWanted(item));
});
add(String.prototype, 'matchAll', function (this: string, pattern: RegExp) {
  const search = new RegExp(pattern);
  const matches: RegExpExecArray[] = [];
  for (let match = search.exec(this); match; match = search.exec(this)) {
    matches.push(match);
    if (match[0] === '') search.lastIndex += 1;
  }
  return matches;
});
