/** React Native's test environment with Node's own network classes, so that requests are real. */
const { mkdtempSync } = require('node:fs');
const { join } = require('node:path');
const ReactNativeEnvironment = require('jest-expo/src/preset/nativeEnvironment.js');

const MACHINE_ZONE = Intl.DateTimeFormat().resolvedOptions().timeZone;

function setZone(zone) {
  process.env.TZ = zone;
}

/** Milliseconds. No test waits so long. */
const LONG = 60_000;

/**
 * On two cores or fewer Jest starts no workers, and ends only when nothing is planned any more: what was
 * queried would keep it for ten minutes.
 */
const forNobody = setTimeout =>
  Object.assign((act, delay, ...args) => {
    const timer = setTimeout(act, delay, ...args);
    return delay > LONG ? timer.unref() : timer;
  }, setTimeout);

class Environment extends ReactNativeEnvironment {
  async setup() {
    await super.setup();
    // Each test file has a folder: what one leaves running can't lock the database of the next.
    const folder = join(process.env.SQLITE_TEST_FOLDER, 'file-');
    this.global.process.env.SQLITE_TEST_FOLDER = mkdtempSync(folder);
    // A test's own `process.env` is a copy, which the clock doesn't read.
    this.global.setDeviceZone = setZone;
    this.global.setTimeout = forNobody(this.global.setTimeout);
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

  /**
   * An app that a test has ended may go on complaining. Jest calls the whole run failed for that, but
   * only on two cores or fewer, where it starts no workers.
   */
  handleTestEvent({ name }) {
    if (name !== 'run_finish') return;
    for (const level of ['debug', 'info', 'log', 'warn', 'error']) {
      this.global.console[level] = () => {};
    }
  }

  async teardown() {
    setZone(MACHINE_ZONE);
    await super.teardown();
  }
}

module.exports = Environment;
