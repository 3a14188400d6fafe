/**
 * Android starts an app that it had ended with the intent which once opened it. Where that was a share,
 * the app would be given it again, hours after it was sent.
 */
const { withMainActivity } = require('expo/config-plugins');
const replaced = require('./replaced');

const START = '    super.onCreate(null)\n';

const FORGETTING = `    val isFromHistory = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (savedInstanceState != null || isFromHistory) intent = Intent(this, javaClass)
`;

module.exports = config =>
  withMainActivity(config, activity => {
    const changes = [
      ['import android.os.Build\n', 'import android.content.Intent\nimport android.os.Build\n'],
      [START, FORGETTING + START],
    ];
    activity.modResults.contents = changes.reduce(
      (contents, [from, to]) => replaced(contents, from, to),
      activity.modResults.contents,
    );
    return activity;
  });
