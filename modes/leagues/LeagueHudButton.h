#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

class LeagueBadgeView;

/// Shows the player's league, place and time left on the home screen. Bounces if there are new points.
class LeagueHudButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void Render();
    void OnLeaguesButtonClicked();

    platform::Ref<platform::Text> RemainingTime, Position, LeagueLabel, BoosterLabel;
    platform::Ref<LeagueBadgeView> Shield;
    platform::Ref<platform::Node> TimeBadge;             // background of the time left
    platform::Ref<platform::Node> BoosterBadge;          // shown while a booster runs
    platform::Ref<platform::Node> PositionBadge;         // background of the position
    platform::Ref<platform::Node> RisenMark, FallenMark; // since the player last saw the standings
    platform::Seconds lastUpdated{};
};

/// A badge on the tab while the result of a season is unclaimed.
class LeaguesTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

/// Opens the league, in its tab or on its own screen.
void ShowLeague(const std::string& source);

} // namespace client
