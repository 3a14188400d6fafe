/** Android lays a ground under its three buttons, as light or dark as the phone was when the app began. */
const { withMainActivity } = require('expo/config-plugins');
const replaced = require('./replaced');

const NEXT_METHOD = '  /**\n   * Returns the name of the main component';

/**
 * The app's own choice of a theme comes later, and as a change of the same setting. `newConfig` may say
 * what the phone has chosen instead.
 */
const FOLLOWING = `  override fun onConfigurationChanged(newConfig: Configuration) {
    super.onConfigurationChanged(newConfig)
    if (Build.VERSION.SDK_INT < Build.VERSION_CODES.Q) return
    val theme = resources.configuration.uiMode and Configuration.UI_MODE_NIGHT_MASK
    WindowInsetsControllerCompat(window, window.decorView).isAppearanceLightNavigationBars =
        theme != Configuration.UI_MODE_NIGHT_YES
  }

`;

module.exports = config =>
  withMainActivity(config, activity => {
    const changes = [
      [
        'import android.os.Build\n',
        'import android.content.res.Configuration\nimport android.os.Build\n',
      ],
      [
        'import com.facebook.react.ReactActivity\n',
        'import androidx.core.view.WindowInsetsControllerCompat\nimport com.facebook.react.ReactActivity\n',
      ],
      [NEXT_METHOD, FOLLOWING + NEXT_METHOD],
    ];
    activity.modResults.contents = changes.reduce(
      (contents, [from, to]) => replaced(contents, from, to),
      activity.modResults.contents,
    );
    return activity;
  });
