#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// How a message is laid out.
enum class MOTDTemplateType { Image, Body, RewardedBody, ImageRewardedBody, ImageWithTexts, ImageWithTimer };
/// What the message's button does.
enum class MOTDActionType { None, Claim, Support, URL, Store, CreateMatch, Challenges, Event };

/// A message of the day: news that reach the game without an update.
struct MOTD {
    std::int64_t Id = 0;                       // the same in all languages, so that a message is read and rewarded once
    std::int64_t FormerId = 0;                 // id of an earlier release of the same message; 0 for none
    std::vector<std::string> SupportedLocales; // empty: every language
    platform::Time LiveDate;
    std::optional<platform::Time> ExpiresDate;
    MOTDTemplateType Template = MOTDTemplateType::Body;
    MOTDActionType ActionType = MOTDActionType::None;
    std::vector<game::Grant> Grants;
    std::string Header, Body, ActionText, ActionUrl, ImageUrl, BadgeLabel, RewardsLabel;
    bool RewardOnOpen = false; // grants the rewards when the message is shown; otherwise its button does
    bool ShowRays = false, ShowPostedOn = true, ShowRewardsSection = true;
    bool AlwaysLive = false; // shown even after its end, and to players who joined later
    std::optional<game::RequirementSet> Requirements;
    int Duration = 7; // days, for a message without ExpiresDate; 0: for ever

    static std::expected<MOTD, std::string> Parse(const json::object& raw, const game::LivePlayer& player);

    bool IsLive() const;
    bool IsExpired() const;
    /// Whether the message is meant for the player's language, and is not older than the account.
    bool IsRelevantToPlayer() const;
    bool HasBeenSeen() const;
    bool WasRewarded() const;
};

} // namespace client
