#pragma once

#include "modes/survivor/SurvivorSeat.h"
#include "platform/draw/Text.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/ScreenView.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// The start screen of tournaments. Shows the player's tickets, the seats of the opponents, and this week's ranking.
class SurvivorModeView : public ScreenView {
public:
    static constexpr const char* ScreenId = "SurvivorModeView";
    /// Where the player opened the screen from, for analytics.
    static inline std::string StatsSource;
    static void Describe(platform::Description& d);

private:
    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnFrame() override;
    bool OnEscapePressed() override { return isStarting || ScreenView::OnEscapePressed(); }
    bool IsProcessingInput() const override { return isStarting; }

    void RenderIdle();
    void RenderTickets();
    void ShowPrizes();
    void OnPlayClicked() { WrapErrors(Play(false)); }
    void OnPlayRvClicked() { WrapErrors(Play(true)); }
    void OnHelpClicked();
    void OnLeaderboardHelpClicked();
    platform::Task<void> Play(bool withVideo);
    platform::Task<void> FillSeats();
    platform::Task<void> ShowLastRanking();

    platform::Ref<platform::Text> TicketAmountLabel, TicketText, PlayersAmountLabel;
    platform::Ref<StateSwitch> PlayButtonSwitch; // states: "play", "rv" or "off"
    platform::Ref<platform::Node> Intro, Buttons, Ranking;
    platform::Ref<PlayerProfilePic> MyProfile;
    std::vector<platform::Ref<platform::Text>> PrizePlaces;
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes;
    std::vector<platform::Ref<SurvivorSeat>> BotProfiles;
    platform::Ref<EventLeaderboardWidget> RankingWidget;
    platform::Seconds lastTick{};
    bool isStarting = false;
};

void ShowSurvivorMode(const std::string& source);

} // namespace client
