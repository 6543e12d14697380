#pragma once

#include "app/util/Json.h"
#include "state/LivePlayer.h"

namespace client {

/// The layout of a message.
enum class MOTDTemplateType { Image, Body, RewardedBody, ImageRewardedBody, ImageWithTexts, ImageWithTimer };
/// What the message's button does.
enum class MOTDActionType { None, Claim, Support, URL, Store, CreateMatch, Challenges, Event };

/// A message of the day (MOTD): news from the service. A new message needs no update of the game.
struct MOTD {
    /// The id is the same in all languages, so that a player who changes the language does not see the message or its
    /// reward again.
    std::int64_t Id = 0;
    std::int64_t FormerId = 0;                 // id under which the same message was published before; 0 if it was not
    std::vector<std::string> SupportedLocales; // languages in which the message is shown; if empty, all
    platform::Time LiveDate;
    std::optional<platform::Time> ExpiresDate;
    MOTDTemplateType Template = MOTDTemplateType::Body;
    MOTDActionType ActionType = MOTDActionType::None;
    std::vector<game::Grant> Grants;
    std::string Header, Body, ActionText, ActionUrl, ImageUrl, BadgeLabel, RewardsLabel;
    /// If true, the rewards are given when the message is shown; if false, when the player taps its button.
    bool RewardOnOpen = false;
    bool ShowRays = false, ShowPostedOn = true, ShowRewardsSection = true;
    /// If true, the message is also shown after its end date, and to players who joined after its start.
    bool AlwaysLive = false;
    std::optional<game::RequirementSet> Requirements;
    int Duration = 7; // number of days for which a message without ExpiresDate is shown; 0 means forever

    static std::expected<MOTD, std::string> Parse(const json::object& raw, const game::LivePlayer& player);

    bool IsLive() const;
    bool IsExpired() const;
    bool IsRelevantToPlayer() const;
    bool HasBeenSeen() const;
    bool WasRewarded() const;
};

} // namespace client
