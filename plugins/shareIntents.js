/** What other apps share on Android, before the sharing library sees it. */
const { withMainActivity } = require('expo/config-plugins');
const replaced = require('./replaced');

const START = '    super.onCreate(null)\n';

/**
 * Android starts an app that it had ended with the intent which once opened it. Where that was a share,
 * the app would be given it again, hours after it was sent.
 */
const FORGETTING = `    val isFromHistory = intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    if (savedInstanceState != null || isFromHistory) intent = Intent(this, javaClass)
    nameKind(intent)
`;

const NEXT_METHOD = '  /**\n   * Returns the name of the main component';

/**
 * By "text/plain" the library understands words alone, by any other kind files alone. Nor does it see
 * words that bring a format along.
 */
const KINDS = `  override fun onNewIntent(intent: Intent) {
    nameKind(intent)
    super.onNewIntent(intent)
  }

  private fun nameKind(shared: Intent) {
    if (shared.action != Intent.ACTION_SEND) return
    val text = shared.getCharSequenceExtra(Intent.EXTRA_TEXT)
    if (text != null) shared.putExtra(Intent.EXTRA_TEXT, text.toString())
    if (!shared.hasExtra(Intent.EXTRA_STREAM)) shared.type = "text/plain"
    else if (text == null && shared.type == "text/plain") shared.type = "text/*"
  }

`;

module.exports = config =>
  withMainActivity(config, activity => {
    const changes = [
      ['import android.os.Build\n', 'import android.content.Intent\nimport android.os.Build\n'],
      [START, FORGETTING + START],
      [NEXT_METHOD, KINDS + NEXT_METHOD],
    ];
    activity.modResults.contents = changes.reduce(
      (contents, [from, to]) => replaced(contents, from, to),
      activity.modResults.contents,
    );
    return activity;
  });
