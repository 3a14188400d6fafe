/** What web pages may see, hear and know on Android. */
const changedLibrary = require('./changedLibrary');

const CLIENT = 'RNCWebChromeClient.java';

/**
 * The web view gives camera and microphone to every page that wants them, unasked, once the app itself
 * may use them. Here the person is asked each time, as an iPhone does.
 */
const METHOD = 'public void onPermissionRequest(final PermissionRequest request) {\n';

const QUESTION = `        final Activity activity = mWebView.getThemedReactContext().getCurrentActivity();
        if (activity == null) {
            request.deny();
            return;
        }
        new android.app.AlertDialog.Builder(activity)
            .setMessage("允许 " + request.getOrigin().getHost() + " 使用摄像头或麦克风吗？")
            .setPositiveButton("允许", (dialog, which) -> allow(request))
            .setNegativeButton("拒绝", (dialog, which) -> request.deny())
            .setOnCancelListener(dialog -> request.deny())
            .show();
    }

    private void allow(final PermissionRequest request) {
`;

/**
 * The web view asks the person for the exact position alone, a question that Android ignores: a page
 * was refused without one. Whoever grants the exact position grants the rough one, which is enough.
 */
const EXACT = 'Manifest.permission.ACCESS_FINE_LOCATION';
const ROUGH = 'Manifest.permission.ACCESS_COARSE_LOCATION';

/**
 * A page may ask for the camera in place of the album, which it gets only once the app may use that. Left
 * without an answer, its field would never open again: it gets the album.
 */
const CAMERA = 'if (isCaptureEnabled';

module.exports = config =>
  changedLibrary(
    config,
    'react-native-webview/android/src/main/java/com/reactnativecommunity/webview',
    [
      [CLIENT, METHOD, METHOD + QUESTION],
      [
        CLIENT,
        `Collections.singletonList(${EXACT})`,
        `java.util.Arrays.asList(${EXACT}, ${ROUGH})`,
      ],
      [CLIENT, `permission.equals(${EXACT})`, `permission.equals(${ROUGH})`],
      ['RNCWebViewModuleImpl.java', `${CAMERA})`, `${CAMERA} && photoIntent != null)`],
    ],
  );
