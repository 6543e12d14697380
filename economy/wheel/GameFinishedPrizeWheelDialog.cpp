#include "economy/wheel/GameFinishedPrizeWheelDialog.h"

#include "ads/videos/Interstitial.h"
#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/wheel/PrizeWheelDialog.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/Loc.h"

namespace client {

using game::FeatureHooks;
using namespace std::chrono_literals;

namespace {

constexpr int GameFinishedWheelEtid = game::KnownETs::PrizeWheelGameFinished;
constexpr const char *Placement = "game_finished_prize_wheel", *SeenCounter = "game_finished_pw_seen",
                     *SpinsCounter = "game_finished_pw_spins";
constexpr std::array PrizeIndices{0, 6, 3, 4, 7, 6, 4, 1, 5, 6, 4, 3, 5};

int GetCounter(const char* counter) { return game::GetCounterValue(*GameState::Player, counter); }

/// Returns the index of the player's next prize among the prizes that the content defines for the wheel.
int NextPrizeIndex() { return PrizeIndices[std::size_t(GetCounter(SpinsCounter)) % PrizeIndices.size()]; }

game::PrizeWheelRewardGrantedModelEvent NextSpin() {
    const game::LivePlayer& player = *GameState::Player;
    const auto& wheel = *ET::Find<game::PrizeWheelComponent>(GameFinishedWheelEtid);
    const float multiplier = game::GetPrizeWheelMultiplier(player);
    const auto items = game::GetPrizeWheelItems(wheel, player, GameTime::Now(), multiplier).Items;
    const auto& id = wheel.tables(0).items(NextPrizeIndex()).item_id();
    const auto won = std::ranges::find(items, id, &game::PrizeWheelItem::item_id);
    game::PrizeWheelRewardGrantedModelEvent spin;
    spin.set_prize_index(won == items.end() ? 0 : int(won - items.begin()));
    spin.mutable_prizes()->Assign(items.begin(), items.end());
    return spin;
}

} // namespace

bool GameFinishedPrizeWheelDialog::ShouldShow() {
    return GetExperimentVariant(ExperimentNames::GameFinishedRoulette) >= 1 &&
           GetCounter(SeenCounter) < int(PrizeIndices.size()) &&
           (FeatureHooks::IsRewardedVideoAvailable() || FeatureHooks::IsInterstitialReady());
}

platform::Task<bool> GameFinishedPrizeWheelDialog::DisplayGameFinished() {
    Stats::Count(StatsAction::game_finished_roulette_view, {{StatsProp::trigger, GetCounter(SeenCounter) + 1}});
    WrapErrors(Enqueue(game::CreateIncrementCounterCommand(*GameState::Player, SeenCounter)));
    if (GetExperimentVariant(ExperimentNames::FtueDetails) >= 1)
        return PrizeWheelDialog::DisplayAs("UI/Dialogs/PrizeWheelDialog", GameFinishedWheelEtid,
                                           InfiniteWheel{.FavoursNewPlayers = true});
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = "UI/Dialogs/GameFinishedPrizeWheelDialog";
    parameters->IsSystemDialog = true;
    return ShowForAnswer(std::move(parameters));
}

void GameFinishedPrizeWheelDialog::Describe(platform::Description& d) {
    using Dialog = GameFinishedPrizeWheelDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::prizeWheel, &Dialog::spinButton, &Dialog::OnRvSpinClicked>();
}

void GameFinishedPrizeWheelDialog::Show() {
    if (!prizeWheel->Setup(GameFinishedWheelEtid)) Close();
}

platform::DetachedTask<bool> GameFinishedPrizeWheelDialog::ShowAd(game::Grant prize) {
    std::vector reward{game::CreateIncrementCounterCommand(*GameState::Player, SpinsCounter),
                       game::CreateRewardGrantsCommand({std::move(prize)}, game::GrantContextType::Roulette)};
    if (FeatureHooks::IsRewardedVideoAvailable())
        co_return bool(
            co_await FeatureHooks::WatchRewardedVideo({Placement, Placement, Placement, 1, std::move(reward)}));
    if (!FeatureHooks::IsInterstitialReady()) co_return false;
    const bool isShown = co_await ShowInterstitialAd(Placement, Placement, std::move(reward));
    if (!isShown)
        WrapErrors(AlertDialog::DisplayFailure(Loc::alize(game::General, "ad_failed_title"),
                                               Loc::alize(game::General, "ad_failed_body"), {}, true));
    co_return isShown;
}

platform::Task<void> GameFinishedPrizeWheelDialog::BeginSpinThisWheel() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || answer) co_return;
    const int prizeIndex = NextPrizeIndex();
    const auto spin = NextSpin();
    const auto& prize = spin.prizes(spin.prize_index());
    if (!co_await ShowAd(prize.grant())) co_return;
    answer = true;
    spinButton->SetActive(false);
    Stats::Count(StatsAction::game_finished_roulette_spin, {{StatsProp::reward, prizeIndex}});
    co_await prizeWheel->SpinToPrize(spin);
    co_await platform::Wait(500ms);
    co_await SingleRewardCelebrationDialog::Display(prize.grant(), {}, true);
    AnswerDialog::Close();
}

void GameFinishedPrizeWheelDialog::Close() {
    if (!isBusy) AnswerDialog::Close();
}

} // namespace client
