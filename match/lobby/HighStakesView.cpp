#include "match/lobby/HighStakesView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/CreateMatchView.h"
#include "match/lobby/FindPlayerView.h"
#include "match/stakes/GameStakesManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "state/Resources.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"

namespace client {

void HighStakesOptionCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&HighStakesOptionCell::TableName, &HighStakesOptionCell::BuyInAmount, &HighStakesOptionCell::RewardAmount,
           &HighStakesOptionCell::FindPlayerButton, &HighStakesOptionCell::OnPlayClicked,
           &HighStakesOptionCell::OnFindPlayerClicked>();
}

void HighStakesOptionCell::OnNewDataReceived() {
    const game::EntityTemplate& table = *DataAs<HighStakesOptionCellData>().Table;
    TableName->SetText(GameStakesManager::GetTableName(table));
    BuyInAmount->SetText(FormatNumber(table.components().table_stakes().buy_in()));
    RewardAmount->SetText(FormatNumber(table.components().table_stakes().reward_amount()));
    FindPlayerButton->SetActive(Feature::IsUnlocked(game::KnownETs::FeatureHighStakesFindPlayer));
}

void HighStakesOptionCell::Choose(bool findsPlayer) {
    const auto& row = DataAs<HighStakesOptionCellData>();
    row.Play(row.Table->components().table_stakes().buy_in(), findsPlayer);
}

void HighStakesView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&HighStakesView::Options, &HighStakesView::Difficulty, &HighStakesView::Gems,
           &HighStakesView::ExpiryReminder>();
}

void HighStakesView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    if (!std::exchange(isBound, true)) Options->Init();
    const std::string chosen = GameState::CurrentGameDifficulty();
    if (chosen != "Medium") GameState::SetCurrentChallengesDifficulty(chosen); // tables have no boards of that size
    Difficulty->Init(GameState::CurrentChallengesDifficulty(),
                     [](const std::string& size) { GameState::SetCurrentChallengesDifficulty(size); });
    Gems->Init(game::KnownETs::ResourceGems);
    ListItems rows;
    for (const game::EntityTemplate* table : ServiceLocator::GameStakes->AllTables()) {
        const auto row = std::make_shared<HighStakesOptionCellData>();
        row->Table = table;
        row->Play = [this](int buyIn, bool findsPlayer) { Play(buyIn, findsPlayer); };
        rows.push_back(row);
    }
    Options->Populate(std::move(rows));
    if (!OnlineMatches()) return;
    const FormatConfiguration* format = OnlineMatches()->Service().FindFormat("Challenges");
    if (!format) format = OnlineMatches()->Service().FindFormat("Default");
    const int seconds = format ? int(format->ExpirySeconds) : OnlineMatches()->Service().ExpirySeconds();
    ExpiryReminder->SetText(
        Loc::alize("challenges_expiry_reminder", {{"hours", std::to_string((seconds + 1) / 3600)}}));
}

void HighStakesView::Play(int buyIn, bool findsPlayer) {
    if (!Scene().InputEnabled()) return;
    if (buyIn > game::GetGems(*GameState::Player, GameTime::Now())) {
        WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::PremiumCurrency));
    } else if (findsPlayer) {
        const auto wanted = std::make_shared<FindPlayerParams>();
        wanted->Stakes = buyIn;
        ShowScreen(FindPlayerView::ScreenId, wanted);
    } else {
        WrapErrors(
            BeginAndOpen(Scene(), {.Source = "random",
                                   .Wish = {.difficulty = GameState::CurrentChallengesDifficulty(), .stakes = buyIn}}));
    }
}

} // namespace client
