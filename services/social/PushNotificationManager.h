#pragma once

#include "app/UpdateManager.h"
#include "app/util/Json.h"
#include "platform/core/Task.h"
#include "ui/Features.h"

namespace platform {
struct PushMessage;
}

namespace game {

/// The state of a subscription to a topic. In the first two states, the device has not yet applied the change.
enum class TopicState { Subscribing = 0, Unsubscribing = 1, Subscribed = 2 };

PlayerCommand CreateSetNotificationTopicStateCommand(const std::vector<std::string>& topics, TopicState state);
PlayerCommand CreateRemoveNotificationTopicCommand(std::string topic);
void AddNotificationTopicCommands(CommandTable& commands);

} // namespace game

namespace client {

class PushNotificationManager : public IUpdateable {
public:
    platform::Task<void> Init();
    /// Asks the player to allow push notifications, unless this is already allowed. Returns false if the player
    /// refuses, or if the device receives no push token.
    platform::Task<bool> PromptForPermissions();
    platform::Task<bool> ClearBadgeCount();
    bool HasGrantedPerms() const;
    /// Returns whether the player gave the permission. Returns none if the player has not answered yet.
    std::optional<bool> GetPermissionAnswer() const;
    /// For developers: makes the service send this push notification to the player.
    platform::Task<bool> SendTestNotification(std::string title, std::string body, int delayInSeconds);

    // --- Topics. These functions only store the change. The next Update applies it on the device.
    platform::Task<void> SubscribeToTopic(std::string fullTopic);
    platform::Task<void> UnsubscribeFromTopic(std::string fullTopic);
    static bool IsSubscribedToTopic(const std::string& fullTopic);
    /// Unsubscribes from all topics. Called before a change of the language, since topic names contain the language.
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
