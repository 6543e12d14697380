#include "match/powerups/TurnOffers.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/board/QuibbletsPlaceableLetter.h"
#include "match/board/TurnLetters.h"
#include "match/powerups/HelpOfferDialog.h"
#include "match/powerups/MultiplierWheel.h"
#include "match/powerups/PowerUps.h"
#include "match/records/MatchResult.h"
#include "match/rules/MatchHooks.h"
#include "match/rules/TurnScoring.h"
#include "match/turn/TurnRecords.h"
#include "state/AdOffers.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "state/PuzzleDates.h"
#include "state/Tuning.h"
#include "ui/Loc.h"
#include "ui/places/Pace.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::DetachedTask;
using platform::Task;
namespace KnownETs = game::KnownETs;

namespace {

constexpr int secondChanceSeconds = 30;
constexpr auto pointsMultiplierFlag = "turn_points_percent"; // percentage that the wheel adds to the current turn
constexpr int wheelPercents[] = {20, 50, 100, 50, 20};

int PercentOf(int points, int percent) { return (points * percent + 99) / 100; }

std::string SecondsText(int seconds) {
    return Loc::alize(game::General, "time_extend", {{"seconds", std::to_string(seconds)}});
}

game::RewardedVideoOffer Video(const std::string& source, int amount) {
    return {.Reason = source, .Placement = source, .RewardedCurrency = source, .RewardedAmount = amount};
}

int MoreTimeCost() {
    const auto& tuning = game::Tuning(*GameState::Player);
    const bool isExpensive = GetExperimentVariant(ExperimentNames::CoinEconomy01) == 3;
    return isExpensive ? tuning.turn_extend_coin_cost_extended() : tuning.turn_extend_coin_cost();
}

bool IsSecondChanceAvailable(const LocalTurnState& turn) {
    const auto& player = GameState::Player->record;
    return GetExperimentVariant(ExperimentNames::SecondChance) != 0 && turn.IncorrectLetters.empty() &&
           (!player.has_second_chance_available_at() ||
            game::IsOver(game::ToTime(player.second_chance_available_at()),
                         std::chrono::hours(game::Tuning(*GameState::Player).second_chance_tuning().cooldown()),
                         GameTime::Now()));
}

} // namespace

Task<bool> TurnOffers::OfferMoreTime() {
    auto& turn = Model().Turn();
    const auto& match = Model().Match();
    const bool isNewcomerMatch =
        Model().IsInFTUEMatches() && GetExperimentVariant(ExperimentNames::CuratedFtueAdditions01) <= 1;
    if (turn.HasDoneFreeTimeExtend || isNewcomerMatch || match.IsMiniMatch() || !MayOpenPrompt(PromptKind::Help))
        co_return false;
    const auto hold = Part<MatchTimer>().PauseClock();
    MatchHooks::MoreTimeRequested(match, 30, "Turn Extend Prompt");
    Part<TurnLetters>().ReturnDraggedLetters();
    PlayClip("SecondChancePopupShown");

    const int seconds = co_await ChooseSeconds();
    HelpOffer offer{.Header = Loc::alize(game::General, "turn_extend_title"),
                    .Body = Loc::alize(game::General, "turn_extend_body", {{"time", SecondsText(seconds)}}),
                    .AcceptText = Loc::alize(game::General, "keep_playing"),
                    .DeclineText = Loc::alize("turn_offer_otherwise"),
                    .IsFree = !Feature::IsUnlocked(KnownETs::TurnOverW2E),
                    .PowerUpEtid = KnownETs::PowerUpTimeExtend,
                    .Source = "turn_extend",
                    .IsOpponentWaiting = match.IsDuelMatch()};
    offer.Coins = OfferForCoins([] { return std::optional(ResourcePrice{MoreTimeCost()}); }, "turn_extend");
    offer.Video = Video("turn_extend", 30);
    offer.BeforeVideo = [match, seconds] { MatchHooks::MoreTimeRequested(match, 2 * seconds, "Turn Extend W2E"); };
    const auto payment = co_await HelpOfferDialog::Display(std::move(offer));
    RecordPrompt(PromptKind::Help, payment != HelpPayment::Declined);

    MatchHooks::MoreTimeRequested(match, seconds + 30, "Turn Extend Accept");
    turn.HasDoneFreeTimeExtend = true;
    turn.DidGratisTurnExtend = payment == HelpPayment::Free;
    turn.DidRVTurnExtend = payment == HelpPayment::Video;
    turn.DidCoinTurnExtend = payment == HelpPayment::Coins;
    turn.DidPowerUpTurnExtend = payment == HelpPayment::PowerUp;
    if (payment != HelpPayment::Declined) Part<MatchTimer>().SetTime(seconds);
    Model().SaveLocalTurnState();
    if (payment == HelpPayment::Declined) co_return false;
    PlayClip("TimeExtend");
    co_await FlyUpText::PlayGeneric(SecondsText(seconds));
    co_return true;
}

Task<int> TurnOffers::ChooseSeconds() const {
    const int factor = game::GetRVBoostLevel(*GameState::Player) > 0 ? 3 : 1;
    if (GetExperimentVariant(ExperimentNames::PointsMultiplier) < 1 || !Model().Match().IsClassicMatch())
        co_return 60 * factor;
    constexpr int wheelValues[] = {30, 60, 90, 60, 30};
    WheelOffer wheel{.Header = Loc::alize(game::General, "turn_extend_title")};
    for (const int seconds : wheelValues) wheel.Values.push_back(std::to_string(seconds * factor));
    const auto chosen = co_await MultiplierWheelDialog::Display(std::move(wheel));
    co_return wheelValues[chosen.value_or(0)] * factor;
}

bool TurnOffers::ShouldShowPointsMulti(int totalScore) const {
    const Match& match = Model().Match();
    if (totalScore < 1 || match.TurnCount > 2 || GetExperimentVariant(ExperimentNames::EndTurnSequence01) < 1 ||
        !game::FeatureHooks::IsRewardedVideoAvailable())
        return false;
    if (IsDuelJourneyMatch(match)) return GetExperimentVariant(ExperimentNames::PointsMultiplier) == 1;
    return !match.IsPractice && GetExperimentVariant(ExperimentNames::PointsMultiClassicMode01) > 0 &&
           Model().State().is_prefilled() &&
           game::CountStartedMatches(*GameState::Player) > game::Newcomer::MatchesWithoutOffers;
}

Task<void> TurnOffers::OfferPointsMultiplier() {
    // Extra points that the player has already bought count for this turn, so there is no second offer.
    if (!GameState::Player || ExtraPoints(1) > 0) co_return;
    std::vector<game::Placement> placements;
    for (const auto& letter : Part<TurnLetters>().LettersIn(LetterPlace::Tile))
        placements.push_back({letter->Letter(), letter->place.cell});
    const int points = ScoreTurn(Model().State(), Model().MyPlayerId(), placements).turn.total_score();
    if (!ShouldShowPointsMulti(points)) co_return;

    const auto hold = Part<MatchTimer>().PauseClock();
    WheelOffer wheel{.Header = Loc::alize(game::General, "points_wheel_title", {{"points", FormatNumber(points)}}),
                     .ResultTextFor =
                         [points](int index) {
                             return Loc::alize(game::General, "points_wheel_result",
                                               {{"points", FormatNumber(PercentOf(points, wheelPercents[index]))}});
                         },
                     .Source = "dj_end_turn",
                     .CoinCost = 10,
                     .CommandsFor =
                         [](int index) {
                             return std::vector{game::CreateSetFlagCommand(pointsMultiplierFlag, wheelPercents[index])};
                         }};
    for (const int percent : wheelPercents) wheel.Values.push_back(FormatFactor(1 + percent / 100.));
    co_await MultiplierWheelDialog::Display(std::move(wheel));
}

int TurnOffers::ExtraPoints(int points) {
    return GameState::Player ? PercentOf(points, game::GetFlag(*GameState::Player, pointsMultiplierFlag, 0)) : 0;
}

void TurnOffers::ClearExtraPoints() { WrapErrors(Enqueue(game::CreateSetFlagCommand(pointsMultiplierFlag, 0))); }

Task<bool> TurnOffers::TrySecondChancePowerUp() {
    if (!GameState::Player || Model().Match().IsMiniMatch() || !IsSecondChanceAvailable(Model().Turn()))
        co_return false;
    auto wrongLetters = FindWrongLetters();
    if (wrongLetters.empty() || !MayOpenPrompt(PromptKind::Help)) co_return false;

    const auto hold = Part<MatchTimer>().PauseClock();
    PlayClip("SecondChancePopupShown");
    const auto payment = co_await OfferSecondChance(int(wrongLetters.size()));
    if (payment == HelpPayment::Declined) co_return false;
    if (payment == HelpPayment::Free) WrapErrors(Enqueue(game::CreateSecondChanceUsedCommand()));
    co_await ReturnWrongLetters(std::move(wrongLetters));
    co_return true;
}

TurnOffers::Letters TurnOffers::FindWrongLetters() const {
    auto wrongLetters = Part<TurnLetters>().LettersIn(LetterPlace::Tile);
    std::erase_if(wrongLetters, [this](const auto& letter) {
        return Part<BoardLayout>().TileAt(letter->place.cell)->IsAnswer(letter->Letter());
    });
    return wrongLetters;
}

Task<HelpPayment> TurnOffers::OfferSecondChance(int wrongLetterCount) {
    const bool isSurvivor = Model().Match().LocalType == game::LocalMatchType::SurvivorMode;
    const bool isFree = GetExperimentVariant(ExperimentNames::SecondChanceFree) >= 1 &&
                        !game::CheckFlag(*GameState::Player, "second_chance_seen");
    if (isFree) WrapErrors(Enqueue(game::CreateSetFlagCommand("second_chance_seen", 1)));
    HelpOffer offer{
        .Header = Loc::alize(game::General, "second_chance_title"),
        .Body = Loc::alize(game::General, "second_chance_body", {{"seconds", std::to_string(secondChanceSeconds)}}),
        .Picture = "Art/Match/SecondChance",
        .AcceptText = Loc::alize(game::General, "second_chance_go"),
        .DeclineText = Loc::alize("turn_offer_otherwise"),
        .IsFree = isFree,
        .Source = "second_chance",
        .IsOpponentWaiting = Model().Match().IsDuelMatch()};
    // The command that marks the second chance as used is saved together with the payment, in case the player quits
    // right after paying.
    offer.Coins = OfferForCoins(
        [isSurvivor] {
            const auto& prices = game::Tuning(*GameState::Player).second_chance_tuning();
            return std::optional(ResourcePrice{isSurvivor ? prices.survivor_mode_coin_cost() : prices.coin_cost()});
        },
        "second_chance", {game::CreateSecondChanceUsedCommand()});
    if (Feature::IsUnlocked(KnownETs::FeatureSecondChanceRv)) {
        offer.Video = Video("second_chance", 1);
        offer.Video->Reward = {game::CreateSecondChanceUsedCommand()};
        offer.VideoReplacesCoins = true;
    }
    const auto payment = co_await HelpOfferDialog::Display(std::move(offer));
    RecordPrompt(PromptKind::Help, payment != HelpPayment::Declined);
    auto properties = Part<TurnRecords>().GetMatchProperties();
    properties[StatsProp::letters_placed_incorrectly] = std::to_string(wrongLetterCount);
    properties[StatsProp::accepted] = payment != HelpPayment::Declined;
    Stats::Count(StatsAction::view_second_chance, std::move(properties));
    co_return payment;
}

Task<void> TurnOffers::ReturnWrongLetters(Letters wrongLetters) {
    // Otherwise, a letter that the player has already moved to another cell would be taken back.
    const auto touches = Part<BoardButtons>().BlockTouches();
    for (const auto& letter : wrongLetters) {
        const auto cell = letter->place.cell;
        Model().Turn().AddIncorrectLetter(letter->Letter(), cell.row, cell.col);
        Part<BoardLayout>().TileAt(cell)->SetAsIncorrect(letter->Letter());
    }
    Part<MatchTimer>().AddTime(secondChanceSeconds);
    Model().SaveLocalTurnState();
    PlayClip("TimeExtend");
    WrapErrors(FlyUpText::PlayGeneric(SecondsText(secondChanceSeconds)));
    auto& letters = Part<TurnLetters>();
    for (const auto& letter : wrongLetters) {
        if (!letter) continue;
        co_await letter->PlayIncorrectSequence(1.5f);
        co_await letters.ReturnToTray(*letter, letters.FirstFreeSlot().slot, 1.5f);
    }
    letters.Save();
}

} // namespace client
