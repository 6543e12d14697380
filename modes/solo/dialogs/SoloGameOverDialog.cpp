#include "modes/solo/dialogs/SoloGameOverDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "modes/leagues/LeagueBooster.h"
#include "modes/solo/journey/SoloJourneyManager.h"
#include "modes/solo/rules/SoloMonth.h"
#include "modes/solo/SoloModeManager.h"
#include "modes/solo/SoloStreak.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using game::FeatureHooks;
using platform::Task;

namespace {
const platform::Log gameOverLog("client.SoloGameOverDialog");
} // namespace

Task<bool> SoloGameOverDialog::Display(game::SoloBoardId board) {
    const auto* finishedBoard = game::FindSoloBoardToShow(*GameState::Player, board);
    if (!finishedBoard) {
        gameOverLog.Error("cannot show solo game over dialog with null game state");
        co_return true;
    }
    auto parameters = std::make_shared<Parameters>();
    parameters->AssetName = "UI/Solo/SoloGameOverDialog";
    parameters->Board = *finishedBoard;
    const bool isLeaving = co_await ShowForAnswer(parameters);
    // Shows the ad only after the result dialog has closed.
    if (parameters->HasContinued) co_await FeatureHooks::ShowInterstitial("level_over");
    co_return isLeaving;
}

void SoloGameOverDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloGameOverDialog::DialogState, &SoloGameOverDialog::StarsFilled, &SoloGameOverDialog::TimeLabel,
           &SoloGameOverDialog::LeaguePoints, &SoloGameOverDialog::LeaguePointsLabel, &SoloGameOverDialog::Booster,
           &SoloGameOverDialog::BoosterLabel, &SoloGameOverDialog::StreakContainer,
           &SoloGameOverDialog::StreakAmountLabel, &SoloGameOverDialog::SoloJourneyNextBtn,
           &SoloGameOverDialog::SoloJourneyOver, &SoloGameOverDialog::SoloJourneyClaimBtn,
           &SoloGameOverDialog::SoloJourneyPrize, &SoloGameOverDialog::prizes>();
    d.Bind<&SoloGameOverDialog::OnTapToContinue, &SoloGameOverDialog::OnViewBoard,
           &SoloGameOverDialog::OnClaimSoloJourney, &SoloGameOverDialog::OnShareClicked>();
}

void SoloGameOverDialog::Show() {
    answer = true;
    const auto& board = Board();
    SafeSetText(TimeLabel, FormatTimeDigitalTwoParts(std::chrono::milliseconds(board.time_played_ms())));
    for (size_t i = 0; i < StarsFilled.size(); ++i) SafeSetActive(StarsFilled[i], int(i) < board.stars_earned());
    if (board.type() == game::SoloBoard::SoloJourney) {
        DialogState->SetState("solo_journey");
        const auto& journey = *ServiceLocator::SoloJourney;
        const bool isPrizeDue = journey.IsClaimable();
        const bool isOver =
            !isPrizeDue && GameState::Player->record.solo_journey_state().event_id() != journey.CurrentRun().id;
        SafeSetActive(SoloJourneyOver, isOver);
        SafeSetActive(SoloJourneyNextBtn, !isPrizeDue && !isOver);
        SafeSetActive(SoloJourneyClaimBtn, isPrizeDue);
        SafeSetActive(SoloJourneyPrize, isPrizeDue);
        if (isPrizeDue)
            ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(prizes, journey.FindPendingPrize()->rewards());
        return;
    }
    DialogState->SetState("normal");
    ShowLeaguePoints();
    ShowStreak();
    WrapErrors(OfferStreak());
    PlayClip("MatchOver");
}

void SoloGameOverDialog::ShowLeaguePoints() {
    const int points = SoloModeManager::GetLeagueCupsForSolo(Board().difficulty(), Board().stars_earned());
    SafeSetActive(LeaguePoints, points > 0);
    SafeSetText(LeaguePointsLabel, AmountText(points));
    const auto* booster = game::FindRunningLeagueBooster(GameState::Player->record, GameTime::Now());
    SafeSetActive(Booster, booster);
    if (booster) SafeSetText(BoosterLabel, fmt::format("+{}%", booster->multiplier_percent()));
}

void SoloGameOverDialog::ShowStreak() {
    const auto& player = *GameState::Player;
    const auto& meta = player.record.solo_game_state().meta_state();
    const auto now = GameTime::Now();
    const bool isStreakRunning = game::IsSoloStreakShown(player, now) && meta.has_streak_expires_after() &&
                                 !game::HasSoloStreakLapsed(player.record, now) && meta.current_streak() > 0;
    SafeSetActive(StreakContainer, isStreakRunning);
    SafeSetText(StreakAmountLabel, game::General, "solo_streak", {{"streak", std::to_string(meta.current_streak())}});
}

Task<void> SoloGameOverDialog::OfferStreak() {
    co_await OfferSoloStreak();
    ShowStreak();
}

void SoloGameOverDialog::OnTapToContinue() {
    ParametersAs<Parameters>().HasContinued = true;
    Close();
}

// --- Sharing

void SoloGameOverDialog::OnShareClicked() {
    WrapErrors(ShareDialog::Display([this, text = ShareText()](std::string_view source, bool) {
        LogShare(source);
        return text;
    }));
}

std::string SoloGameOverDialog::ShareText() const {
    const auto* mode = game::SoloMode(*GameState::Player);
    if (!mode) return {};
    const auto& board = Board();
    const auto& textKey = board.stars_earned() == 3   ? mode->share_loc_3_star()
                          : board.stars_earned() == 2 ? mode->share_loc_2_star()
                                                      : mode->share_loc_1_star();
    const auto minutes = std::max<std::int64_t>(1, board.time_played_ms() / 60'000);
    return Loc::alize(textKey, {{"difficulty", SoloModeManager::LocalizeDifficulty(board.difficulty())},
                                {"time", Loc::alize("minutes", {{"amount", std::to_string(minutes)}})}});
}

void SoloGameOverDialog::LogShare(std::string_view channel) const {
    Stats::Count(StatsAction::share_solo_challenge, {{StatsProp::type, channel == "p"   ? "text"
                                                                       : channel == "e" ? "email"
                                                                                        : "other"},
                                                     {StatsProp::stars, std::to_string(Board().stars_earned())},
                                                     {StatsProp::difficulty, Board().difficulty()}});
}

} // namespace client
