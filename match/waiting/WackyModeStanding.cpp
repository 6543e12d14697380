#include "match/waiting/WackyModeStanding.h"

#include "app/TimeManager.h"
#include "match/rules/WackyMode.h"
#include "platform/scene/Engine.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/Loc.h"

namespace client {

void WackyModeStanding::Describe(platform::Description& d) {
    d.Bind<&WackyModeStanding::wackyModeLeaderboard, &WackyModeStanding::wackyModeStateSwitch,
           &WackyModeStanding::wackyModeOverText, &WackyModeStanding::timePlace>();
}

/// The player's own place is always there, his neighbours and the time where the board and the last turn leave room.
void WackyModeStanding::Fit() {
    constexpr float leastShape = 2, tallHeight = 286, ownRow = 114;
    const auto screen = platform::Engine::Get().ScreenSize();
    const bool hasRoom = screen.y >= leastShape * screen.x;
    if (timePlace->IsActive() == hasRoom) return;
    timePlace->SetActive(hasRoom);
    platform::Node& ranking = *wackyModeLeaderboard->node;
    ranking.SetSize({ranking.Size().x, hasRoom ? tallHeight : ownRow});
}

void WackyModeStanding::OnFrame() { Fit(); } // the window may get another shape

void WackyModeStanding::Setup(const Match& match) {
    activeWackyModeEvent.reset();
    node->SetActive(match.IsWackyMode());
    if (!match.IsWackyMode()) return;
    Fit();
    format = match.FormatName;
    const auto* active = WackyMode::GetActiveMatchConfig();
    if (active && active->match_format() == format) activeWackyModeEvent = WackyMode::GetActiveEventInstance();
    wackyModeStateSwitch->SetState(activeWackyModeEvent ? "active" : "ended");
    wackyModeLeaderboard->Setup(activeWackyModeEvent);
    const auto* mode = WackyMode::GetMatchConfigByFormat(format);
    wackyModeOverText->SetText(
        Loc::alize("wacky_event_over", {{"event_name", mode ? Loc::alize(mode->name()) : format}}));
}

bool WackyModeStanding::HasEnded() {
    if (!activeWackyModeEvent || GameTime::Now() < activeWackyModeEvent->EndsOn) return false;
    activeWackyModeEvent.reset();
    return true;
}

} // namespace client
