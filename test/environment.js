/** React Native's test environment with Node's own network classes, so that requests are real. */
const ReactNativeEnvironment = require('jest-expo/src/preset/nativeEnvironment.js');

class Environment extends ReactNativeEnvironment {
  async setup() {
    await super.setup();
    // Under one name each: the preset defines its own under the usual names before tests run.
    this.global.nodeNetwork = {
      fetch,
      Headers,
      Request,
      Response,
      FormData,
      Blob,
      File,
      WebSocket,
    };
  }
}

module.exports = Environment;
