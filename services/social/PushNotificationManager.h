#pragma once

#include "app/UpdateManager.h"
#include "app/util/Json.h"
#include "platform/core/Task.h"
#include "ui/Features.h"

namespace platform {
struct PushMessage;
}

namespace game {

/// What the device's subscription to a topic is, and what it should become.
enum class TopicState { Wished = 0, Unwanted = 1, Subscribed = 2 };

PlayerCommand CreateSetNotificationTopicStateCommand(const std::vector<std::string>& topics, TopicState state);
PlayerCommand CreateRemoveNotificationTopicCommand(std::string topic);
void AddNotificationTopicCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Tells the service how to reach this device, and keeps its subscriptions in line with what the player may hear of.
/// Without a service only the device's own notifications reach the player.
class PushNotificationManager : public IUpdateable {
public:
    platform::Task<void> Init();
    /// Whether the device can be reached afterwards.
    platform::Task<bool> PromptForPermissions();
    platform::Task<bool> ClearBadgeCount();
    bool HasGrantedPerms() const;
    /// What he said when he was asked; nothing before that.
    std::optional<bool> Answer() const;
    /// For developers: the service sends one back.
    platform::Task<bool> SendTestNotification(std::string title, std::string body, int delayInSeconds);

    // --- Wishes; the device follows with the next pass over them.
    platform::Task<void> SubscribeToTopic(std::string fullTopic);
    platform::Task<void> UnsubscribeFromTopic(std::string fullTopic);
    static bool IsSubscribedToTopic(const std::string& fullTopic);
    /// Names carry the player's language, so they end with it.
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
