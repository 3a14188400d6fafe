const { mkdtempSync } = require('node:fs');
const { tmpdir } = require('node:os');
const { join } = require('node:path');

module.exports = () => {
  process.env.SQLITE_TEST_FOLDER = mkdtempSync(join(tmpdir(), 'sqlite-'));
};
