#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

class LeagueBadgeView;

/// Shows the player's league, place and time left on the home screen. Plays a bounce animation after new points.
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
    platform::Ref<platform::Node> TimeBadge;     // contains the countdown
    platform::Ref<platform::Node> BoosterBadge;  // visible while a booster is active
    platform::Ref<platform::Node> PositionBadge; // background of the text `Position`
    /// `RisenMark` is visible if the player's place has improved since the player last viewed the standings,
    /// `FallenMark` if it has worsened.
    platform::Ref<platform::Node> RisenMark, FallenMark;
    platform::Seconds lastUpdated{};
};

/// Shows a badge on the leagues tab while the result of an ended season is unclaimed.
class LeaguesTabBadge : public platform::Component {
public:
    static void Describe(platform::Description&) {}

private:
    void OnFirstFrame() override;
    void Render();
};

/// Opens the leagues tab. If an experiment leaves no room for that tab in the tab bar, opens the league as a separate
/// screen instead.
void ShowLeague(const std::string& source);

} // namespace client
