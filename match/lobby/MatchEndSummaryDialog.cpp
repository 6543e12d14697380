#include "match/lobby/MatchEndSummaryDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MissedResults.h"
#include "match/records/CompletedMatches.h"
#include "platform/scene/Arrangers.h"
#include "state/BoardSizes.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Resources.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

namespace {

int GetStreak(const std::string& difficulty) {
    const auto& stats = GameState::Player->record.player_stats();
    const auto found = stats.find(difficulty);
    return found == stats.end() ? 0 : found->second.cur_win_streak();
}

platform::DetachedTask<void> RecordEndedMatches(EndedMatches ended, std::vector<Match> matches, bool areStreaksKept) {
    const auto lostMatches = std::ranges::stable_partition(matches, &Match::HasWon);
    co_await RecordMissedResults({matches.begin(), lostMatches.begin()});
    // Recording the lost matches resets the win streaks of their board sizes. The first command restores these streaks.
    // If the player has paid to keep them, the second command does not change them. Otherwise it resets them again and
    // stores their lengths, so that the player can restore them later.
    co_await RecordMissedResults(
        {lostMatches.begin(), lostMatches.end()},
        std::vector{game::CreateLogMatchEndSummaryCommand({}, ended.NewStreaks(true), 0),
                    game::CreateLogMatchEndSummaryCommand(ended.MatchIds(), ended.NewStreaks(areStreaksKept),
                                                          areStreaksKept ? ended.TotalCost() : 0)});
}

} // namespace

Task<bool> MatchEndSummaryDialog::Display(std::vector<Match> completedMatches) {
    return ShowForAnswer<bool>("UI/Dialogs/MatchEndSummary/MatchEndSummaryDialog", std::move(completedMatches));
}

void MatchEndSummaryDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&MatchEndSummaryDialog::totalText, &MatchEndSummaryDialog::list, &MatchEndSummaryDialog::tabButtons,
           &MatchEndSummaryDialog::single, &MatchEndSummaryDialog::containerStateSwitch,
           &MatchEndSummaryDialog::buttonStateSwitch, &MatchEndSummaryDialog::keepStreakCostText,
           &MatchEndSummaryDialog::OnSaveStreakClicked>();
}

void MatchEndSummaryDialog::Show() {
    ended = SummarizeEndedMatches(GetSubject<std::vector<Match>>(), &GetStreak,
                                  [](int streak) { return game::GetKeepStreakCoinCost(*GameState::Player, streak); });
    const bool isSingle = ended.MatchIds().size() == 1;
    buttonStateSwitch->SetState(ended.TotalCost() == 0 ? "continue" : isSingle ? "save_single" : "save");
    for (const auto& text : keepStreakCostText) text->SetText(FormatNumber(ended.TotalCost()));
    if (ended.difficulties.empty()) return;
    const EndedMatches::DifficultyResults& first = ended.difficulties.front();
    containerStateSwitch->SetState(isSingle ? "single" : "list");
    totalText->node->SetActive(!isSingle); // counts won and lost matches, so a single match does not need it
    if (isSingle) {
        WrapErrors(single->Setup(first.Won.empty() ? first.Lost.front() : first.Won.front(), first.Streak));
        return;
    }
    const auto& matches = GetSubject<std::vector<Match>>();
    const auto won = std::ranges::count_if(matches, &Match::HasWon);
    totalText->SetText(Loc::alize("match_summary_total",
                                  {{"won", FormatNumber(won)}, {"lost", FormatNumber(std::ssize(matches) - won)}}));
    list->RegisterCell<MatchEndHeaderData, MatchEndHeader>();
    list->RegisterCell<MatchEndCellData, MatchEndListItem>();
    list->Init();
    for (size_t i = 0; i < tabButtons.size(); ++i) {
        tabButtons[i]->Setup(game::BoardSizes[i], ended.Find(game::BoardSizes[i]));
        tabButtons[i]->clicked.Add(*this, &MatchEndSummaryDialog::SetSelectedDifficulty);
    }
    float maxListHeight = 0; // so that the dialog keeps its size when another board size is selected
    for (const auto& results : ended.difficulties | std::views::reverse) {
        SetSelectedDifficulty(results.Difficulty);
        maxListHeight = std::max(maxListHeight, list->Scroller->GetScrollView().Content().Size().y);
    }
    list->node->Get<platform::LayoutItem>()->preferred.y = maxListHeight;
}

void MatchEndSummaryDialog::SetSelectedDifficulty(const std::string& difficulty) {
    for (const auto& tab : tabButtons) tab->SetSelected(difficulty);
    const EndedMatches::DifficultyResults& results = *ended.Find(difficulty);
    const int streakBefore = results.Streak - int(results.Won.size());
    ListItems rows;
    for (const auto* matches : {&results.Won, &results.Lost}) {
        const bool won = matches == &results.Won;
        if (!matches->empty()) rows.push_back(std::make_shared<MatchEndHeaderData>(won));
        for (const Match& match : *matches) {
            const auto row = std::make_shared<MatchEndCellData>();
            row->Match = match;
            row->won = won;
            row->lastInList = &match == &matches->back();
            row->streak = won ? streakBefore + int(&match - matches->data()) + 1 : results.Streak;
            rows.push_back(row);
        }
    }
    list->Populate(std::move(rows));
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
    if (!std::exchange(isRecorded, true)) {
        WrapErrors(RecordEndedMatches(ended, GetSubject<std::vector<Match>>(), playerSavedStreaks));
        Stats::Count(StatsAction::view_match_summary, {{StatsProp::accepted, playerSavedStreaks},
                                                       {StatsProp::match_count, int(ended.MatchIds().size())}});
    }
    answer = true;
    AnswerDialog::Close();
}

} // namespace client
