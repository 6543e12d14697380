#include "lobby/motd/MOTDManager.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "lobby/motd/MOTDDialog.h"
#include "lobby/motd/MOTDLayoutTemplate.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "services/social/events/LiveOps.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/Grants.h"
#include "ui/places/HomeEntries.h"

namespace game {

PlayerCommand CreateMarkMOTDSeenCommand(std::int64_t motdId) {
    MarkMOTDSeenCommand payload;
    payload.set_motd_id(motdId);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const MarkMOTDSeenCommand& command, CommandScope& scope) {
    auto& seen = *scope.player.record.mutable_seen_motds();
    if (!client::Contains(seen, command.motd_id())) seen.Add(command.motd_id());
    return OkResult();
}

PlayerCommand CreateMarkMOTDRewardedCommand(std::int64_t motdId, const std::vector<Grant>& rewards) {
    MarkMOTDRewardedCommand payload;
    payload.set_motd_id(motdId);
    payload.mutable_grants()->Assign(rewards.begin(), rewards.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const MarkMOTDRewardedCommand& command, CommandScope& scope) {
    auto& rewarded = *scope.player.record.mutable_rewarded_motds();
    if (client::Contains(rewarded, command.motd_id())) return OkResult();
    ProcessGrants(scope.player, command.grants(), scope.now, scope.CreateContext(GrantContextType::MOTD));
    rewarded.Add(command.motd_id());
    return OkResult();
}

} // namespace game

namespace client {

void MOTDManager::Init() {
    ParseAll(GameState::ProductConfiguration.motds_configuration());
    SortMOTDs();
}

void MOTDManager::ParseAll(std::string_view text) {
    if (text.empty()) return;
    boost::system::error_code error;
    const json::value messages = json::parse(text, error);
    if (error) return logger.Error("Caught error parsing MOTDs {}", error.message());
    if (!messages.is_array()) return;
    for (const json::value& element : messages.get_array()) {
        if (!element.is_object()) {
            logger.Error("MOTD was not an object ");
            continue;
        }
        if (auto motd = MOTD::Parse(element.get_object(), *GameState::Player))
            AddMOTD(std::move(*motd));
        else
            logger.Error("Failed to parse motd: {}", motd.error());
    }
}

platform::Task<void> MOTDManager::OnSessionStart(bool) {
    // Added to the ids of campaigns, so that they differ from the ids of other messages.
    constexpr std::int64_t LiveOpsMotdOffset = 300'000'000;
    for (const LiveOpsInstance& campaign : LiveOpsInstance::ParseAll(ServiceLocator::Social->InitResponse()))
        for (const json::object& effect : campaign.EffectsOf(LiveOpsInstance::Message)) {
            // Not null: LiveOpsInstance::ParseAll leaves out campaigns with an invalid effect.
            json::object raw = *SafeGetDict(effect, "MOTD");
            raw["Id"] = campaign.UniqueId + LiveOpsMotdOffset;
            raw["LiveDate"] = std::int64_t(platform::ToUnixTime(campaign.StartsOn));
            raw["ExpiresDate"] = std::int64_t(platform::ToUnixTime(campaign.EndsOn));
            if (auto motd = MOTD::Parse(raw, *GameState::Player))
                AddMOTD(std::move(*motd));
            else
                logger.Error("Failed to parse MOTD effect: {}", motd.error());
        }
    SortMOTDs();
    co_return;
}

void MOTDManager::AddMOTD(MOTD motd) { allMotds.push_back(std::move(motd)); }

void MOTDManager::SortMOTDs() { std::ranges::stable_sort(allMotds, std::greater(), &MOTD::LiveDate); }

bool MOTDManager::CheckRequirements(const MOTD& motd) {
    return !motd.Requirements ||
           game::CheckVisibleAndUnlocked(&*motd.Requirements, *GameState::Player, GameTime::Now());
}

bool MOTDManager::IsVisibleToPlayer(const MOTD& motd) {
    return motd.IsRelevantToPlayer() && motd.IsLive() && CheckRequirements(motd) &&
           (motd.AlwaysLive || !motd.IsExpired());
}

std::vector<MOTD> MOTDManager::GetRelevantMOTDs() const {
    std::vector<MOTD> relevant;
    std::ranges::copy_if(allMotds, std::back_inserter(relevant), &IsVisibleToPlayer);
    return relevant;
}

bool MOTDManager::HasUnreadMOTDs() const {
    auto shownMessages = allMotds | std::views::filter(&IsVisibleToPlayer) | std::views::take(MOTDDialog::maxMotds);
    return std::ranges::any_of(shownMessages,
                               [](const MOTD& motd) { return !motd.HasBeenSeen() && !motd.IsExpired(); });
}

void UnreadMessagesBadge::Describe(platform::Description& d) { d.Bind<&UnreadMessagesBadge::Dot>(); }

void UnreadMessagesBadge::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &UnreadMessagesBadge::Render);
    Render();
}

void UnreadMessagesBadge::Render() { Dot->SetActive(ServiceLocator::MOTDs && ServiceLocator::MOTDs->HasUnreadMOTDs()); }

static bool HasNewMessages() {
    return ServiceLocator::MOTDs->HasUnreadMOTDs() && Feature::IsUnlocked(game::KnownETs::FeatureMOTD);
}

void RegisterMOTD(Features& features) {
    features.commands->Add<game::MarkMOTDSeenCommand>(game::SavePolicy::Deferred);
    features.commands->Add<game::MarkMOTDRewardedCommand>();
    features.Manager(ServiceLocator::MOTDs);
    features.AtSessionStart(ServiceLocator::MOTDs, &MOTDManager::OnSessionStart);
    features.Widget<MOTDLayoutTemplate>();
    features.Widget<UnreadMessagesBadge>();
    features.Layout<MOTDDialog>("UI/Dialogs/MOTDDialog");

    HomeEntries& home = HomeEntries::Get();
    home.AddBadge(HomeBadge::Messages, [] {
        return ServiceLocator::MOTDs->HasRelevantMOTDs() && Feature::IsUnlocked(game::KnownETs::FeatureMOTD);
    });
    home.AddBadge(HomeBadge::UnreadMessages, &HasNewMessages);
    home.AddDestination(game::KnownETs::FeatureMOTD, [](const std::string&) { WrapErrors(MOTDDialog::Display()); });
    home.AddPrompt(HomePrompt::MessageOfTheDay, [](HomeArrival) -> platform::Task<bool> {
        if (!HasNewMessages()) co_return false;
        WrapErrors(MOTDDialog::Display());
        co_return true;
    });
}

} // namespace client
