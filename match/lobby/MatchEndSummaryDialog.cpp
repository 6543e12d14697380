#include "match/lobby/MatchEndSummaryDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lobby/MatchList.h"
#include "match/records/CompletedMatches.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Resources.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

struct SummaryParams : AnswerDialogParams<bool> {
    std::vector<Match> completedMatches;
};

struct MatchEndHeaderData : ListCellData {
    EndedMatches::OfDifficulty Of;
};

struct MatchEndCellData : ListCellData {
    Match match;
    bool won = false;
};

int GetStreak(const std::string& difficulty) {
    const auto& stats = GameState::Player->record.player_stats();
    const auto found = stats.find(difficulty);
    return found == stats.end() ? 0 : found->second.cur_win_streak();
}

} // namespace

void MatchEndHeader::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchEndHeader::HeaderText, &MatchEndHeader::streakText>();
}

void MatchEndHeader::OnNewDataReceived() {
    const auto& of = DataAs<MatchEndHeaderData>().Of;
    HeaderText->SetText(Loc::Difficulty(of.Difficulty));
    streakText->node->SetActive(of.Streak > 0);
    streakText->SetText(Loc::alize(of.Lost.empty() ? "match_summary_streak" : "match_summary_streak_lost",
                                   {{"streak", FormatNumber(of.Streak)}}));
}

void MatchEndListItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchEndListItem::profilePic, &MatchEndListItem::nameText, &MatchEndListItem::matchText,
           &MatchEndListItem::mainStateSwitch>();
}

void MatchEndListItem::OnNewDataReceived() {
    const auto& row = DataAs<MatchEndCellData>();
    mainStateSwitch->SetState(row.won ? "won" : "lost");
    matchText->SetText(DescribeResult(row.match));
    WrapErrors(Setup());
}

Task<void> MatchEndListItem::Setup() {
    const Match match = DataAs<MatchEndCellData>().match;
    if (match.OpponentId() > 0) co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
    if (DataAs<MatchEndCellData>().match.UniqueId != match.UniqueId) co_return; // the cell shows another one now
    const PlayerProfile* profile = FindOpponentProfile(match);
    nameText->SetText(GetOpponentName(match));
    co_await profilePic->InitAsOther(profile ? std::optional(*profile) : std::nullopt);
}

Task<bool> MatchEndSummaryDialog::Display(std::vector<Match> completedMatches) {
    auto parameters = std::make_shared<SummaryParams>();
    parameters->AssetName = "UI/Dialogs/MatchEndSummary/MatchEndSummaryDialog";
    parameters->completedMatches = std::move(completedMatches);
    return ShowForAnswer(std::move(parameters));
}

void MatchEndSummaryDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&MatchEndSummaryDialog::list, &MatchEndSummaryDialog::buttonStateSwitch,
           &MatchEndSummaryDialog::keepStreakCostText, &MatchEndSummaryDialog::OnSaveStreakClicked>();
}

void MatchEndSummaryDialog::Show() {
    ended = SumUp(ParametersAs<SummaryParams>().completedMatches, &GetStreak,
                  [](int streak) { return game::GetKeepStreakCoinCost(*GameState::Player, streak); });
    ListItems rows;
    for (const auto& entry : ended.difficulties) {
        const auto header = std::make_shared<MatchEndHeaderData>();
        header->Of = entry;
        rows.push_back(header);
        for (const auto* matches : {&entry.Won, &entry.Lost})
            for (const Match& match : *matches) {
                const auto row = std::make_shared<MatchEndCellData>();
                row->match = match;
                row->won = matches == &entry.Won;
                rows.push_back(row);
            }
    }
    list->Show<MatchEndHeaderData, MatchEndHeader>();
    list->Show<MatchEndCellData, MatchEndListItem>();
    list->Init();
    list->Populate(std::move(rows));
    buttonStateSwitch->SetState(ended.TotalCost() > 0 ? "save" : "continue");
    keepStreakCostText->SetText(FormatNumber(ended.TotalCost()));
}

void MatchEndSummaryDialog::OnSaveStreakClicked() {
    if (game::GetCoins(*GameState::Player, GameTime::Now()) < ended.TotalCost()) {
        WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Coins));
        return;
    }
    playerSavedStreaks = true;
    Close();
}

void MatchEndSummaryDialog::Close() {
    if (!std::exchange(isBooked, true)) {
        const std::vector<std::string> ids = ended.MatchIds();
        WrapErrors(Enqueue(game::CreateLogMatchEndSummaryCommand(ids, ended.NewStreaks(playerSavedStreaks),
                                                                 playerSavedStreaks ? ended.TotalCost() : 0)));
        Stats::Count(StatsAction::view_match_summary,
                     {{StatsProp::accepted, playerSavedStreaks}, {StatsProp::match_count, int(ids.size())}});
    }
    answer = true;
    AnswerDialog::Close();
}

} // namespace client
