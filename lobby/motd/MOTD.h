#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// How a message is laid out.
enum class MOTDTemplateType { Image, Body, RewardedBody, ImageRewardedBody, ImageWithTexts, ImageWithTimer };
/// What its button does.
enum class MOTDActionType { None, Claim, Support, URL, Store, CreateMatch, Challenges, Event };

/// A message of the day: news that reach the game without an update.
struct MOTD {
    std::int64_t Id = 0;                       // the same in all its languages, so that it is read and paid once
    std::int64_t FormerId = 0;                 // under which the same message went out before
    std::vector<std::string> SupportedLocales; // none: every language
    platform::Time LiveDate;
    std::optional<platform::Time> ExpiresDate;
    MOTDTemplateType Template = MOTDTemplateType::Body;
    MOTDActionType ActionType = MOTDActionType::None;
    std::vector<game::Grant> Grants;
    std::string Header, Body, ActionText, ActionUrl, ImageUrl, BadgeLabel, RewardsLabel;
    bool RewardOnOpen = false; // else the button gives them
    bool ShowRays = false, ShowPostedOn = true, ShowRewardsSection = true;
    bool AlwaysLive = false; // also for players who came later, and after its end
    std::optional<game::RequirementSet> Requirements;
    int Duration = 7; // days, for a message without an end; 0: for ever

    /// The error says what is wrong with it.
    static std::expected<MOTD, std::string> Parse(const json::object& raw, const game::LivePlayer& player);

    bool IsLive() const;
    bool IsExpired() const;
    /// Whether the player's language is among those it is meant for, and he was there when it came.
    bool IsRelevantToPlayer() const;
    bool HasBeenSeen() const;
    bool WasRewarded() const;
};

} // namespace client
