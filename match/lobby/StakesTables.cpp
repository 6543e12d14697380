#include "match/lobby/StakesTables.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "economy/offers/OutOfResources.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/stakes/GameStakesManager.h"
#include "match/stakes/StarsEvent.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/RewardLook.h"

namespace client {

namespace {

int LeaguePointsForWinning(int buyIn) {
    return game::FeatureHooks::GetLeaguePointsForAction(
        fmt::format("Win{}StakesMatch{}", GameState::CurrentChallengesDifficulty(), buyIn), 1);
}

} // namespace

void HighStakesOptionCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&HighStakesOptionCell::TableName, &HighStakesOptionCell::price, &HighStakesOptionCell::RewardAmount,
           &HighStakesOptionCell::LeagueRewardAmount, &HighStakesOptionCell::LeagueRewardObj,
           &HighStakesOptionCell::FindPlayerButton, &HighStakesOptionCell::Icon, &HighStakesOptionCell::StarCounts,
           &HighStakesOptionCell::EventLayout, &HighStakesOptionCell::NormalLayout,
           &HighStakesOptionCell::OnPlayClicked, &HighStakesOptionCell::OnFindPlayerClicked>();
}

void HighStakesOptionCell::OnFirstFrame() {
    if (!GameState::Player) return;
    GameState::Player->events.On<game::ResourceChangedModelEvent>(*this, [this](const auto&) { OnNewDataReceived(); });
}

void HighStakesOptionCell::OnNewDataReceived() {
    const game::EntityTemplate& table = *DataAs<HighStakesOptionCellData>().Table;
    const game::StakesTableComponent& config = table.components().table_stakes();
    TableName->SetText(GameStakesManager::GetTableName(table));
    price->SetCurrency(game::KnownETs::ResourceGems, config.buy_in());
    price->ShowAsUnaffordable(!CanPay({config.buy_in(), game::KnownETs::ResourceGems}));
    const auto& prizeText = DataAs<HighStakesOptionCellData>().CanFindPlayer ? FormatNumber : AmountText;
    RewardAmount->SetText(prizeText(config.reward_amount()));
    if (const auto icon = platform::Sprite::Parse(config.table_icon())) Icon->sprite = *icon;
    for (size_t i = 0; i < StarCounts.size(); ++i) StarCounts[i]->SetActive(int(i) < config.star_count());
    const int points =
        Feature::IsUnlocked(game::KnownETs::FeatureLeagues) ? LeaguePointsForWinning(config.buy_in()) : 0;
    LeagueRewardObj->SetActive(points > 0);
    LeagueRewardAmount->SetText(prizeText(points));
    ObserveRun(*this, &CurrentStarsEvent, [this] { OnNewDataReceived(); });
    const bool isEventRunning = IsStarsEventRunning();
    EventLayout->SetActive(isEventRunning);
    NormalLayout->SetActive(!isEventRunning);
    FindPlayerButton->SetActive(DataAs<HighStakesOptionCellData>().CanFindPlayer &&
                                Feature::IsUnlocked(game::KnownETs::FeatureHighStakesFindPlayer));
}

void HighStakesOptionCell::Play(bool choosesOpponent) {
    const auto& row = DataAs<HighStakesOptionCellData>();
    const int buyIn = row.Table->components().table_stakes().buy_in();
    if (CanPay({buyIn, game::KnownETs::ResourceGems}))
        row.Play(buyIn, choosesOpponent);
    else
        WrapErrors(OutOfPremiumDialog::Display());
}

ListItems ListTables(std::function<void(int buyIn, bool choosesOpponent)> play, bool canFindPlayer) {
    ListItems rows;
    for (const game::EntityTemplate* table : ServiceLocator::GameStakes->AllTables()) {
        const auto row = std::make_shared<HighStakesOptionCellData>();
        row->Table = table;
        row->CanFindPlayer = canFindPlayer;
        row->Play = play;
        rows.push_back(row);
    }
    return rows;
}

std::string ChooseTableSize() {
    const std::string chosenSize = GameState::CurrentGameDifficulty();
    if (chosenSize != PuzzleDifficulty_Medium) GameState::SetCurrentChallengesDifficulty(chosenSize);
    return GameState::CurrentChallengesDifficulty();
}

std::string DescribeTurnTimeLimit() {
    if (!OnlineMatches()) return "";
    const MatchManager& service = OnlineMatches()->Service();
    const FormatConfiguration* format = service.FindFormat("Challenges");
    if (!format) format = service.FindFormat("Default");
    const int seconds = format ? format->ExpirySeconds : service.ExpirySeconds();
    return Loc::alize("challenges_expiry_reminder", {{"hours", std::to_string((seconds + 1) / 3600)}});
}

} // namespace client
