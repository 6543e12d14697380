#pragma once

#include "platform/core/Colour.h"
#include "platform/core/Time.h"
#include "platform/devices/DeviceHost.h"
#include "platform/scene/Signal.h"

#include <map>
#include <set>

namespace platform {

struct PushMessage {
    std::string from, to, type, link, collapseKey, error;
    bool hasNotification = false; ///< the system showed a notification
    bool wasOpened = false;       ///< the player tapped the notification
    std::map<std::string, std::string> data;
};

/// A local notification, which the device shows at `fireTime`.
struct LocalNotification {
    std::string title, text, smallIcon, largeIcon;
    Colour colour;
    Time fireTime;
    std::string data; ///< returned by LaunchData if the player opens the game by tapping the notification
};

struct OpenedLink {
    std::string url;
    std::string rawQuery; ///< the part after the first "?"; the whole link if it has no "?"
    std::map<std::string, std::string> query;
};

/// Push messages, local notifications, and links that open the game.
class MessageHub {
public:
    MessageHub(DeviceBridge& bridge, DeviceHost& host) : bridge(bridge), host(host) {}

    /// Checks the device's push service, and repairs it if necessary. Returns "Available", or a text that says what is
    /// wrong.
    Task<DeviceResult<std::string>> Prepare() { return bridge.Ask<std::string>("MessageHub.Prepare", {}, "Available"); }

    // --- Push messages.
    /// Sets whether the push service requests its token by itself.
    void SetRegistersItself(bool value) { bridge.Send("MessageHub.SetRegistersItself", {{"value", value}}); }
    Task<DeviceResult<std::string>> GetToken() {
        return bridge.Ask<std::string>("MessageHub.GetToken", {}, "local-" + host.DeviceId());
    }
    Task<DeviceResult<bool>> AskPermission() { return bridge.Ask("MessageHub.AskPermission", {}, true); }
    Task<DeviceResult<bool>> Subscribe(std::string topic);
    Task<DeviceResult<bool>> Unsubscribe(std::string topic);
    const std::set<std::string>& Topics() const { return topics; }
    Signal<const std::string&> tokenReceived;
    Signal<const PushMessage&> messageReceived;

    // --- Local notifications.
    void CreateNotificationChannel(std::string_view id, std::string_view name, std::string_view description) {
        bridge.Send("MessageHub.MakeChannel", {{"id", id}, {"name", name}, {"description", description}});
    }
    int Schedule(LocalNotification notification);
    void Cancel(int id);
    void CancelAll();
    const std::map<int, LocalNotification>& Scheduled() const { return scheduled; }
    /// Returns the data of the notification that the player opened the game with; empty for none.
    std::string LaunchData() { return bridge.Read<std::string>("MessageHub.LaunchData", {}); }

    // --- Links that open the game. Only links that begin with one of the origins count.
    void SetLinkOrigins(std::vector<std::string> origins);
    /// Handles a link that the player tapped outside the game. Returns whether it begins with one of the origins.
    bool OpenLink(std::string url);
    Signal<const OpenedLink&> linkOpened;

private:
    DeviceBridge& bridge;
    DeviceHost& host;
    std::set<std::string> topics;
    std::map<int, LocalNotification> scheduled;
    int lastId = 0;
    std::vector<std::string> linkOrigins;
};

} // namespace platform
