#include "services/social/PushNotificationManager.h"

#include "analytics/Stats.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/EntityTemplateManager.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "services/social/SocialManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Requirements.h"

namespace game {

PlayerCommand CreateSetNotificationTopicStateCommand(const std::vector<std::string>& topics, TopicState state) {
    PlayerCommand command;
    auto& payload = *command.mutable_set_notification_topic_state();
    payload.mutable_topics()->Assign(topics.begin(), topics.end());
    payload.set_state(int(state));
    return command;
}

PlayerCommand CreateRemoveNotificationTopicCommand(std::string topic) {
    PlayerCommand command;
    command.mutable_remove_notification_topic()->set_topic(std::move(topic));
    return command;
}

PlayerCommandResult ExecuteCommand(const SetNotificationTopicStateCommand& command, CommandScope& scope) {
    for (const std::string& topic : command.topics())
        (*scope.player.record.mutable_notification_topic_states())[topic] = command.state();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const RemoveNotificationTopicCommand& command, CommandScope& scope) {
    scope.player.record.mutable_notification_topic_states()->erase(command.topic());
    return OkResult();
}

/// Stores the push token of a device. For each device, only the latest token is kept.
PlayerCommandResult ExecuteCommand(const RecordDeviceTokenCommand& command, CommandScope& scope) {
    auto& tokens = *scope.player.record.mutable_device_tokens();
    const auto existing = std::ranges::find(tokens, command.device_id(), &DeviceToken::idfa);
    DeviceToken& device = existing == tokens.end() ? *tokens.Add() : *existing;
    if (device.idfa().empty()) {
        device.set_idfa(command.device_id());
        device.set_platform(command.platform());
    }
    device.set_token(command.token_id());
    return OkResult();
}

void AddNotificationTopicCommands(CommandTable& commands) {
    commands.Add<RecordDeviceTokenCommand>();
    commands.Add<RemoveNotificationTopicCommand>();
    commands.Add<SetNotificationTopicStateCommand>();
}

} // namespace game

namespace client {

using game::TopicState;
using platform::Task;

namespace {

/// Name of the flag that records, while the game is offline, that the player has allowed push notifications.
constexpr const char* agreedOfflineFlag = "offline_pn_reg";
constexpr const char* answerKey = "PushAnswer";
constexpr int refused = 1, agreed = 2;

platform::MessageHub& Hub() { return platform::Devices::Get().messages; }

std::optional<TopicState> StateOf(const std::string& topic) {
    const auto& states = GameState::Player->record.notification_topic_states();
    const auto found = states.find(topic);
    return found == states.end() ? std::nullopt : std::optional(TopicState(found->second));
}

} // namespace

void RegisterPushNotifications(Features& features) {
    game::AddNotificationTopicCommands(*features.commands);
    features.At(LifecycleEvent::Resume, [] {
        const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
        if (social && social->PushNotifs) WrapErrors(social->PushNotifs->ClearBadgeCount());
    });
    game::FeatureHooks::UnsubscribeFromTopics = []() -> Task<void> {
        const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
        if (social && social->PushNotifs) co_await social->PushNotifs->UnsubscribeFromAllTopics();
    };
}

// --- Push tokens

Task<void> PushNotificationManager::Init() {
    Hub().tokenReceived.Add(*this, &PushNotificationManager::OnTokenReceived);
    Hub().messageReceived.Add(*this, &PushNotificationManager::OnMessageReceived);
    if (ServiceLocator::Social->IsOffline()) co_return;
    tokenFetched = co_await FetchToken();
    if (!tokenFetched.empty()) co_await RegisterTokenIfNeeded(tokenFetched);
    UpdateManager::Register(*this);
}

Task<std::string> PushNotificationManager::FetchToken() {
    const auto token = co_await Hub().GetToken();
    if (token) co_return *token;
    logger.Error("Got no token: {}", token.error().message);
    co_return "";
}

Task<bool> PushNotificationManager::Post(std::string name, json::object members) {
    if (ServiceLocator::Social->IsOffline()) co_return false;
    co_return (co_await ServiceLocator::Social->PostCommand("Notifications", {{name, std::move(members)}})).Successful;
}

Task<bool> PushNotificationManager::RegisterTokenIfNeeded(std::string token) {
    if (ServiceLocator::Social->IsOffline()) { // while offline, only stores that the player allows notifications
        if (!HasGrantedPerms()) co_await Enqueue(game::CreateSetFlagCommand(agreedOfflineFlag, 1));
        co_return false;
    }
    if (std::ranges::count(ServiceLocator::Social->Me().PushNotificationTokens, token, &PushNotificationToken::Token))
        co_return false;
    ServiceLocator::Social->AddMyToken({Environment::DeviceId(), token, "Android"});
    // Subscribes this device to the player's own topic, through which the service reaches all of the player's devices.
    co_await Hub().Subscribe(std::to_string(ServiceLocator::Social->Me().PlayerId));
    co_return co_await Post("Register", {{"Token", token}});
}

void PushNotificationManager::OnTokenReceived(const std::string& token) {
    tokenFetched = token;
    if (!token.empty()) WrapErrors(RegisterTokenIfNeeded(token));
}

void PushNotificationManager::OnMessageReceived(const platform::PushMessage& message) {
    if (!message.error.empty()) logger.Error("OnMessageReceived | Error: {}", message.error);
    if (message.hasNotification) WrapErrors(ClearBadgeCount());
    const auto found = message.data.find("data");
    const auto data =
        found == message.data.end() ? json::object() : ParseJsonObject(found->second).value_or(json::object());
    const std::string id = SafeGetString(data, "statsId"), additionalStats = SafeGetString(data, "statsAdditional");
    if (id.empty()) return;
    StatsProps properties{{StatsProp::type, "push"}, {StatsProp::opened, message.wasOpened}, {StatsProp::id, id}};
    if (!additionalStats.empty()) properties[StatsProp::additional_source] = additionalStats;
    Stats::Count(StatsAction::notification, std::move(properties));
    logger.Info("Push Notification | statsId:{}, statsAdditional:{}, opened:{}", id, additionalStats,
                message.wasOpened);
}

bool PushNotificationManager::HasGrantedPerms() const {
    return ServiceLocator::Social->IsOffline() ? game::CheckFlag(*GameState::Player, agreedOfflineFlag)
                                               : !ServiceLocator::Social->Me().PushNotificationTokens.empty();
}

std::optional<bool> PushNotificationManager::GetPermissionAnswer() const {
    const int storedAnswer = platform::Devices::Get().store.preferences.GetInt(answerKey);
    return storedAnswer > 0 ? std::optional(storedAnswer == agreed) : std::nullopt;
}

Task<bool> PushNotificationManager::PromptForPermissions() {
    Hub().SetRegistersItself(true);
    if (GetPermissionAnswer() == true) co_return true;
    Stats::Count(StatsAction::pn_prompt);
    const bool agrees = (co_await Hub().AskPermission()).value_or(false);
    auto& preferences = platform::Devices::Get().store.preferences;
    preferences.SetInt(answerKey, agrees ? agreed : refused);
    preferences.Save();
    if (agrees) tokenFetched = co_await FetchToken();
    const bool accepted = agrees && !tokenFetched.empty();
    if (accepted) co_await RegisterTokenIfNeeded(tokenFetched);
    Stats::Count(StatsAction::pn_prompt_result, {{StatsProp::accepted, accepted}});
    co_return accepted;
}

Task<bool> PushNotificationManager::ClearBadgeCount() { co_return co_await Post("ClearBadge", {}); }

Task<bool> PushNotificationManager::SendTestNotification(std::string title, std::string body, int delayInSeconds) {
    co_return co_await Post("TestNotif", {{"Body", body}, {"Title", title}, {"Delay", delayInSeconds}});
}

// --- Topics

std::string PushNotificationManager::GetFullTopic(const std::string& topic, bool appendAppId, bool localizeTopic) {
    std::string name = appendAppId ? fmt::format("{}_{}", GameConstants::AppId, topic) : topic;
    const std::string locale = ServiceLocator::Preferences->Locale();
    if (localizeTopic && locale != "en-US") name += "_" + locale;
    return name;
}

Task<void> PushNotificationManager::SubscribeToTopic(std::string fullTopic) {
    const auto state = StateOf(fullTopic);
    if (state == TopicState::Subscribing || state == TopicState::Subscribed) co_return;
    const TopicState next = state == TopicState::Unsubscribing ? TopicState::Subscribed : TopicState::Subscribing;
    co_await Enqueue(game::CreateSetNotificationTopicStateCommand({fullTopic}, next));
}

Task<void> PushNotificationManager::UnsubscribeFromTopic(std::string fullTopic) {
    const auto state = StateOf(fullTopic);
    if (!state || state == TopicState::Unsubscribing) co_return;
    if (state == TopicState::Subscribing)
        co_await Enqueue(game::CreateRemoveNotificationTopicCommand(fullTopic));
    else
        co_await Enqueue(game::CreateSetNotificationTopicStateCommand({fullTopic}, TopicState::Unsubscribing));
}

bool PushNotificationManager::IsSubscribedToTopic(const std::string& fullTopic) {
    const auto state = StateOf(fullTopic);
    return state == TopicState::Subscribing || state == TopicState::Subscribed;
}

Task<void> PushNotificationManager::UnsubscribeFromAllTopics() {
    // A copy, since each command in the loop changes the states.
    const auto states = GameState::Player->record.notification_topic_states();
    for (const auto& [topic, state] : states) co_await UnsubscribeFromTopic(topic);
}

void PushNotificationManager::Update() {
    if (!isSyncing && GameState::Player) WrapErrors(SyncNotificationTopics());
}

Task<void> PushNotificationManager::SyncNotificationTopics() {
    isSyncing = true;
    const struct SyncScope {
        bool& isSyncing;
        // Also runs after an exception, which would otherwise block all later updates.
        ~SyncScope() { isSyncing = false; }
    } syncScope{isSyncing};
    const auto topics =
        ServiceLocator::GlobalEntityTemplateManager->GetEntityTemplatesByTag(game::EntityTag::NotificationTopic, false);
    for (const game::EntityTemplate* entry : topics) {
        const auto& topic = entry->components().notification_topic();
        const std::string name = GetFullTopic(topic.topic(), topic.append_app_id(), topic.localized());
        const bool isEligible =
            game::CheckRequirements(topic.requirements(), *GameState::Player, GameTime::Now()).Successful;
        if (isEligible != StateOf(name).has_value())
            co_await (isEligible ? SubscribeToTopic(name) : UnsubscribeFromTopic(name));
    }
    // A copy, since each command in the loop changes the states.
    const auto states = GameState::Player->record.notification_topic_states();
    for (const auto& [topic, state] : states) {
        if (TopicState(state) == TopicState::Subscribing && co_await Hub().Subscribe(topic))
            co_await Enqueue(game::CreateSetNotificationTopicStateCommand({topic}, TopicState::Subscribed));
        if (TopicState(state) == TopicState::Unsubscribing && co_await Hub().Unsubscribe(topic))
            co_await Enqueue(game::CreateRemoveNotificationTopicCommand(topic));
    }
}

} // namespace client
