// Push. The vendor's library is Objective-C without a module, so it is reached by name.

public override func application(
  _ application: UIApplication,
  didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data
) {
  tellPushVendor("registerDeviceToken:", deviceToken)
  super.application(application, didRegisterForRemoteNotificationsWithDeviceToken: deviceToken)
}

@objc(jpushNotificationCenter:willPresentNotification:withCompletionHandler:)
func pushArrived(
  _ center: UNUserNotificationCenter, notification: UNNotification, done: @escaping (Int) -> Void
) {
  passOn(notification, as: "ARRIVED")
  done(Int(UNNotificationPresentationOptions([.banner, .list, .sound]).rawValue))
}

@objc(jpushNotificationCenter:didReceiveNotificationResponse:withCompletionHandler:)
func pushOpened(
  _ center: UNUserNotificationCenter, response: UNNotificationResponse, done: @escaping () -> Void
) {
  passOn(response.notification, as: "OPENED")
  done()
}

@objc(networkDidReceiveMessage:)
func pushMessageArrived(_ message: Notification) {
  let name = Notification.Name("J_CUSTOM_NOTIFICATION_EVENT")
  NotificationCenter.default.post(name: name, object: message.userInfo)
}

// The library's protocol requires these two; the app has nothing to do in them.
@objc(jpushNotificationCenter:openSettingsForNotification:)
func pushSettingsAsked(_ center: UNUserNotificationCenter, notification: UNNotification?) {}

@objc(jpushNotificationAuthorization:withInfo:)
func pushAuthorizationChanged(_ status: UInt, info: NSDictionary?) {}

private let firstTap = FirstTap()

/// Hears the tap that starts the app, long before the library does. When that starts, its React
/// Native module passes on the first that waits in its queue: only the last tap may wait there.
private final class FirstTap: NSObject, UNUserNotificationCenterDelegate {
  func userNotificationCenter(
    _ center: UNUserNotificationCenter, didReceive response: UNNotificationResponse,
    withCompletionHandler done: @escaping () -> Void
  ) {
    let request = response.notification.request
    if request.trigger is UNPushNotificationTrigger {
      let module = NSClassFromString("RCTJPushEventQueue") as? NSObject.Type
      let shared = module?.perform(NSSelectorFromString("sharedInstance"))?.takeUnretainedValue()
      let taps = (shared as? NSObject)?.value(forKey: "_notificationQueue") as? NSMutableArray
      taps?.setArray([request.content.userInfo])
    }
    done()
  }
}

/// The library's React Native module listens for these names and tells the app.
private func passOn(_ notification: UNNotification, as event: String) {
  let content = notification.request.content.userInfo
  let isRemote = notification.request.trigger is UNPushNotificationTrigger
  if isRemote { tellPushVendor("handleRemoteNotification:", content) }
  let name = Notification.Name("J_\(isRemote ? "APNS" : "LOCAL")_NOTIFICATION_\(event)_EVENT")
  NotificationCenter.default.post(name: name, object: content)
}

private func tellPushVendor(_ method: String, _ argument: Any) {
  guard let vendor = NSClassFromString("JPUSHService") as? NSObject.Type else { return }
  _ = vendor.perform(NSSelectorFromString(method), with: argument)
}
