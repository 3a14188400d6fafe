/** Real SQLite, sockets and HTTP from Node; doubles stand only for native modules. */
const { resolveBabelOptions } = require('jest-expo/src/resolveBabelOptions');

const babel = resolveBabelOptions(__dirname);

const phone = (platform, options) => ({
  ...options,
  // Node can't follow import() out of a test, require() it can.
  transform: {
    '\\.[jt]sx?$': [
      'babel-jest',
      {
        ...babel,
        // The phones' engine, which leaves much as it is written: half the work, and what they run.
        caller: { ...babel.caller, platform, engine: 'hermes' },
        plugins: ['@babel/plugin-transform-dynamic-import'],
      },
    ],
  },
  testEnvironment: '<rootDir>/test/environment.js',
  setupFilesAfterEnv: ['<rootDir>/test/setup.ts'],
  globalSetup: '<rootDir>/test/globalSetup.js',
  globalTeardown: '<rootDir>/test/teardown.js',
  // The preset's list with the packages that come only as ES modules.
  transformIgnorePatterns: [
    '/node_modules/(?!(react-native|@react-native|expo|@expo|@react-navigation|standard-navigation|hono/|@noble/))',
    '/node_modules/@react-native/babel-preset/',
  ],
  moduleNameMapper: {
    '^expo-(audio|location/next|video)$': '<rootDir>/test/doubles/absent.ts',
    '/platform/media/emojiPictures$': '<rootDir>/test/doubles/emojiPictures.ts',
    '^react-native-(audio-api|incall-manager|webrtc)$': '<rootDir>/test/doubles/absent.ts',
    '^expo-crypto$': '<rootDir>/test/doubles/expo-crypto.ts',
    '^expo-secure-store$': '<rootDir>/test/doubles/expo-secure-store.ts',
    '^expo-sqlite$': '<rootDir>/test/doubles/expo-sqlite.ts',
    '^jpush-react-native$': '<rootDir>/test/doubles/jpush-react-native.ts',
    '^react-native-tcp-socket$': '<rootDir>/test/doubles/tcp-socket.ts',
    '^stacktrace-js$': '<rootDir>/test/doubles/stacktrace-js.ts',
  },
});

module.exports = {
  // The first start of the service in a file also compiles it, beside everything else that runs.
  testTimeout: 60_000,
  projects: [
    phone('ios', {
      preset: 'jest-expo',
      // With <rootDir>, Jest finds nothing in a folder that is named "app [2]".
      testMatch: ['**/{src,server}/**/*.test.{ts,tsx}'],
    }),
    // What the systems do differently is for the whole app to show.
    phone('android', {
      preset: 'jest-expo/android',
      displayName: 'Android',
      testMatch: ['**/src/app/App.test.tsx'],
    }),
  ],
};
