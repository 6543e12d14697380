#include "modes/solo/SoloGameHeader.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "content/KnownETs.h"
#include "modes/solo/dialogs/SoloGameHowToPlayDialog.h"
#include "modes/solo/rules/SoloTime.h"
#include "modes/solo/SoloModeManager.h"
#include "platform/motion/Move.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using std::chrono::milliseconds;
using std::chrono::seconds;

namespace {

/// The number of stars that the player gets for completing the board now, and the play time at which a star is lost.
struct EarnableStars {
    int stars = 1;
    milliseconds starLostAt = milliseconds::max();
};

EarnableStars GetEarnableStars(const game::SoloBoard& board, milliseconds timePlayed) {
    const auto* limits = game::SoloStarLimits(*GameState::Player, board.difficulty());
    if (!limits) return {};
    const seconds threeStarLimit(limits->time_limit_3_stars_seconds()),
        twoStarLimit(limits->time_limit_2_stars_seconds());
    if (timePlayed < threeStarLimit) return {3, threeStarLimit};
    if (timePlayed < twoStarLimit) return {2, twoStarLimit};
    return {};
}

} // namespace

void SoloGameHeader::Describe(platform::Description& d) {
    d.Bind<&SoloGameHeader::TimerText, &SoloGameHeader::CoinWidget, &SoloGameHeader::RewardSwitch,
           &SoloGameHeader::StarsFilled, &SoloGameHeader::StarsContainer, &SoloGameHeader::LeagueRewards,
           &SoloGameHeader::OnTimerTapped>();
    d.Optional<&SoloGameHeader::NormalTimerColor, &SoloGameHeader::PulsingTimerColor>();
}

void SoloGameHeader::Init(const game::SoloBoard& board) {
    isMetaMode = SoloModeManager::IsSoloMetaEnabled();
    boardType = board.type();
    RewardSwitch->SetState(isMetaMode ? "stars" : "cups");
    // Shows the rewards for solving the board quickly. A board of the quest has none.
    RewardSwitch->node->SetActive(boardType != game::SoloBoard::ProgressionQuest);
    CoinWidget->Init(KnownETs::Coins);
    Pulse(false);
    shownStars = 0;
    RenderTimer(board);
}

void SoloGameHeader::RenderTimer(const game::SoloBoard& board) {
    const auto timePlayed = game::SoloPlayTime(board, GameTime::Now());
    SafeSetText(TimerText, FormatTimeDigitalTwoParts(timePlayed));
    const auto earnable = GetEarnableStars(board, timePlayed);
    const int stars = board.is_complete() ? board.stars_earned() : earnable.stars;
    if (stars != shownStars) RenderRewards(board, stars);
    const bool isStarExpiring = !board.is_complete() && earnable.starLostAt != milliseconds::max() &&
                                earnable.starLostAt - timePlayed < seconds(10);
    if (isStarExpiring != pulse.IsRunning()) Pulse(isStarExpiring);
}

void SoloGameHeader::RenderRewards(const game::SoloBoard& board, int stars) {
    shownStars = stars;
    for (size_t i = 0; i < StarsFilled.size(); ++i) SafeSetActive(StarsFilled[i], int(i) < stars);
    SafeSetText(LeagueRewards, AmountText(SoloModeManager::GetLeagueCupsForSolo(board.difficulty(), stars)));
}

void SoloGameHeader::Pulse(bool on) {
    pulse.Stop();
    platform::Node& target = isMetaMode ? *StarsContainer : *TimerText->node;
    StarsContainer->SetScale(1);
    TimerText->node->SetScale(1);
    SafeSetColor(TimerText, on && !isMetaMode ? PulsingTimerColor : NormalTimerColor);
    if (on) pulse = platform::ScaleTo(target, 1.2f, {.length = platform::Seconds(1), .loops = platform::Endless});
}

void SoloGameHeader::OnTimerTapped() { WrapErrors(SoloGameHowToPlayDialog::Display(boardType)); }

} // namespace client
