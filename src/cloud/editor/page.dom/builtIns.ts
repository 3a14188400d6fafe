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
add(Array.prototype, 'at', function (this: unknown[], place: number) {
  return this[place < 0 ? this.length + place : place];
});
add(Array.prototype, 'findLast', function (this: unknown[], isWanted: (item: unknown) => unknown) {
  return [...this].reverse().find(item => isWanted(item));
});
