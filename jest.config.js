/** Real SQLite, sockets and HTTP from Node; doubles stand only for native modules. */
module.exports = {
  preset: 'jest-expo',
  testMatch: ['<rootDir>/{src,server,test}/**/*.test.{ts,tsx}'],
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
    '^expo-sqlite$': '<rootDir>/test/doubles/expo-sqlite.ts',
    '^react-native-tcp-socket$': '<rootDir>/test/doubles/tcp-socket.ts',
    '^axios$': '<rootDir>/node_modules/axios/dist/node/axios.cjs',
  },
};
