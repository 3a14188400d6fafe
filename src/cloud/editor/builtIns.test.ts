test('what an old web view lacks does what it does elsewhere', () => {
  const owners = [
    [Object, 'hasOwn'],
    [Object, 'fromEntries'],
    [Array.prototype, 'flat'],
    [Array.prototype, 'flatMap'],
    [Array.prototype, 'at'],
    [Array.prototype, 'findLast'],
    [String.prototype, 'matchAll'],
  ] as const;
  const natives = owners.map(([owner, name]) => Object.getOwnPropertyDescriptor(owner, name) ?? {});
  const use = () => [
    Object.hasOwn({ own: 1 }, 'own'),
    Object.hasOwn({}, 'toString'),
    Object.fromEntries(new Map([['name', 1]])),
    [1, [2, [3, [4]]]].flat(2),
    [1, [2, [3]]].flat(),
    [1, 2].flatMap(number => [number, [number]]),
    [1, 2, 3].at(-1),
    [1, 2, 3].findLast(number => number < 3),
    [...'a1b22'.matchAll(/\d*/g)].map(({ 0: text, index }) => [text, index]),
  ];
  const expected = use();
  for (const [owner, name] of owners) Reflect.deleteProperty(owner, name);
  let found: unknown[] = [];
  try {
    jest.isolateModules(() => require('./page.dom/builtIns'));
    found = use();
  } finally {
    owners.forEach(([owner, name], place) => {
      Object.defineProperty(owner, name, natives[place] ?? {});
    });
  }
  expect(found).toEqual(expected);
});
