/**
 * iOS names the Wi-Fi only to an app with this entitlement. A free developer account can't sign
 * one, so a build for the local service goes without and clocks by its position.
 */
const { withEntitlementsPlist } = require('expo/config-plugins');

module.exports = config =>
  withEntitlementsPlist(config, entitlements => {
    if (!process.env.EXPO_PUBLIC_LOCAL_SERVICE) {
      entitlements.modResults['com.apple.developer.networking.wifi-info'] = true;
    }
    return entitlements;
  });
