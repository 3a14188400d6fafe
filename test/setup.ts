/** Runs before each test file. Doubles stand only for what a phone's native modules do. */
const { nodeNetwork } = globalThis as unknown as { nodeNetwork: Record<string, unknown> };
for (const [name, value] of Object.entries(nodeNetwork)) {
  Object.defineProperty(globalThis, name, { value, configurable: true, writable: true });
}

// What the app notes for its developer would hide what a test has to say.
console.debug = () => {};

// Screens wait for a real service and a real database, beside everything else that runs. It is less than
// a test's own limit, so that a failure tells what is there instead.
require('@testing-library/react-native/dist/config').configure({ asyncUtilTimeout: 50_000 });

jest.mock('@react-native-async-storage/async-storage', () =>
  jest.requireActual('@react-native-async-storage/async-storage/jest/async-storage-mock'),
);

jest.mock('react-native/Libraries/Modal/Modal', () => ({
  __esModule: true,
  ...require('./doubles/modal'),
}));
