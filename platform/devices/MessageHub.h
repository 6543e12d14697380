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
    bool hasNotification = false; ///< the system showed something to the player
    bool wasOpened = false;       ///< and he tapped it
    std::map<std::string, std::string> data;
};

/// A notification that the device itself shows at its time.
struct LocalNotification {
    std::string title, text, smallIcon, largeIcon;
    Colour colour;
    Time fireTime;
    std::string data; ///< comes back when the player opens the game with it
};

struct OpenedLink {
    std::string url;
    std::string rawQuery; ///< after the first "?"; the whole link without one
    std::map<std::string, std::string> query;
};

/// What reaches the player, or the game, from outside while he does something else.
class MessageHub {
public:
    MessageHub(DeviceDesk& desk, DeviceHost& host) : desk(desk), host(host) {}

    /// Repairs what the service needs on the device. "Available", or what is wrong.
    Task<DeviceAnswer<std::string>> Prepare() { return desk.Ask<std::string>("MessageHub.Prepare", {}, "Available"); }

    // --- Messages that our services push.
    void SetRegistersItself(bool value) { desk.Tell("MessageHub.SetRegistersItself", {{"value", value}}); }
    Task<DeviceAnswer<std::string>> GetToken() {
        return desk.Ask<std::string>("MessageHub.GetToken", {}, "local-" + host.DeviceId());
    }
    Task<DeviceAnswer<bool>> AskPermission() { return desk.Ask("MessageHub.AskPermission", {}, true); }
    Task<DeviceAnswer<bool>> Subscribe(std::string topic);
    Task<DeviceAnswer<bool>> Unsubscribe(std::string topic);
    const std::set<std::string>& Topics() const { return topics; }
    Signal<const std::string&> tokenReceived;
    Signal<const PushMessage&> messageReceived;

    // --- Notifications by the device itself.
    void MakeChannel(std::string_view id, std::string_view name, std::string_view description) {
        desk.Tell("MessageHub.MakeChannel", {{"id", id}, {"name", name}, {"description", description}});
    }
    int Schedule(LocalNotification notification);
    void Cancel(int id);
    void CancelAll();
    const std::map<int, LocalNotification>& Scheduled() const { return scheduled; }
    /// The data of the one that the player opened the game with; empty when he did not.
    std::string LaunchData() { return desk.Read<std::string>("MessageHub.LaunchData", {}); }

    // --- Links that open the game. It gets only those that begin with one of these.
    void SetLinkOrigins(std::vector<std::string> origins);
    /// The player tapped a link somewhere. Whether it is one of ours.
    bool OpenLink(std::string url);
    Signal<const OpenedLink&> linkOpened;

private:
    DeviceDesk& desk;
    DeviceHost& host;
    std::set<std::string> topics;
    std::map<int, LocalNotification> scheduled;
    int lastId = 0;
    std::vector<std::string> linkOrigins;
};

} // namespace platform
