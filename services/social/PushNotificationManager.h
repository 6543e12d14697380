#pragma once

#include "app/UpdateManager.h"
#include "app/util/Json.h"
#include "platform/core/Task.h"
#include "ui/Features.h"

namespace platform {
struct PushMessage;
}

namespace game {

/// State of a topic subscription: requested, to be cancelled, or active.
enum class TopicState { Subscribing = 0, Unsubscribing = 1, Subscribed = 2 };

PlayerCommand CreateSetNotificationTopicStateCommand(const std::vector<std::string>& topics, TopicState state);
PlayerCommand CreateRemoveNotificationTopicCommand(std::string topic);
void AddNotificationTopicCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Registers this device for push notifications, and keeps its topic subscriptions up to date. Without a service there
/// are local notifications only.
class PushNotificationManager : public IUpdateable {
public:
    platform::Task<void> Init();
    /// Returns whether the device can receive push notifications.
    platform::Task<bool> PromptForPermissions();
    platform::Task<bool> ClearBadgeCount();
    bool HasGrantedPerms() const;
    /// The player's answer to the permission prompt; none before that.
    std::optional<bool> GetPermissionAnswer() const;
    /// For developers: the service sends this notification back.
    platform::Task<bool> SendTestNotification(std::string title, std::string body, int delayInSeconds);

    // --- Topics. The device subscribes with the next update.
    platform::Task<void> SubscribeToTopic(std::string fullTopic);
    platform::Task<void> UnsubscribeFromTopic(std::string fullTopic);
    static bool IsSubscribedToTopic(const std::string& fullTopic);
    /// For a change of language, as topic names contain it.
    platform::Task<void> UnsubscribeFromAllTopics();
    static std::string GetFullTopic(const std::string& topic, bool appendAppId, bool localizeTopic);

private:
    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }
    platform::Task<void> SyncNotificationTopics();
    void OnTokenReceived(const std::string& token);
    void OnMessageReceived(const platform::PushMessage& message);
    platform::Task<bool> Post(std::string name, json::object members);
    platform::Task<std::string> FetchToken();
    platform::Task<bool> RegisterTokenIfNeeded(std::string token);

    std::string tokenFetched;
    bool isSyncing = false;
};

void RegisterPushNotifications(Features& features);

} // namespace client
