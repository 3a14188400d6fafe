/**
 * On Android the web view gives camera and microphone to every page that wants them, unasked, once the
 * app itself may use them. Here the person is asked each time, as an iPhone does.
 */
const changedLibrary = require('./changedLibrary');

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

module.exports = config =>
  changedLibrary(
    config,
    'react-native-webview/android/src/main/java/com/reactnativecommunity/webview',
    { 'RNCWebChromeClient.java': [METHOD, METHOD + QUESTION] },
  );
