const { rmSync } = require('node:fs');

module.exports = () => rmSync(process.env.SQLITE_TEST_FOLDER, { recursive: true, force: true });
