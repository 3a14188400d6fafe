/** For a native module that screens import and no test uses: a test that does mocks its file in platform/. */
export {};
