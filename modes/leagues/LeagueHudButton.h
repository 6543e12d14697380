#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

class LeagueBadgeView;

/// The player's league on the home screen: its name, his place and the time left. It hops when he comes back with new
/// points.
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
    platform::Ref<platform::Node> TimeBadge;           // around the time
    platform::Ref<platform::Node> BoosterBadge;        // while one runs
    platform::Ref<platform::Node> PositionBadge;       // around it
    platform::Ref<platform::Node> HasRisen, HasFallen; // since he last saw the standings
    platform::Seconds lastUpdated{};
};

/// Beside the tab: last week's result waits for him.
class LeaguesTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

/// Turns to the player's league, wherever it is to be found.
void ShowLeague(const std::string& source);

} // namespace client
