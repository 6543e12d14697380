#include "match/lobby/MatchScreens.h"

#include "lobby/HomeEntries.h"
#include "match/lobby/CreateMatchView.h"
#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/FindPlayerView.h"
#include "match/lobby/HighStakesView.h"
#include "match/lobby/MatchEndSummaryDialog.h"
#include "match/lobby/MatchLimitW2EDialog.h"
#include "match/lobby/MatchListItem.h"
#include "match/lobby/MatchPrompts.h"
#include "match/lobby/StakesBuyinPrompt.h"

namespace client {

void RegisterMatchScreens(Features& features) {
    features.Widget<DifficultyWidget>();
    features.Widget<HighStakesOptionCell>();
    features.Widget<MatchEndHeader>();
    features.Widget<MatchEndListItem>();
    features.Widget<MatchListItem>();
    features.Widget<PlayerSearchResultsRow>();
    features.Layout<BoardSizeReminderDialog>("UI/Dialogs/BoardSizeReminderDialog");
    features.Layout<MatchEndSummaryDialog>("UI/Dialogs/MatchEndSummary/MatchEndSummaryDialog");
    features.Layout<MatchLimitW2EDialog>("UI/Dialogs/MatchLimitW2EDialog");
    features.Layout<NewGamePromptDialog>("UI/Dialogs/NewGamePromptDialog");
    features.Layout<StakesBuyinPrompt>("UI/Dialogs/StakesBuyinPrompt");
    HomeEntries& home = HomeEntries::Get();
    home.Screen<CreateMatchView>(CreateMatchView::ScreenId, "UI/Match/CreateMatchView");
    home.Screen<FindPlayerView>(FindPlayerView::ScreenId, "UI/Match/FindPlayerView");
    home.Screen<HighStakesView>(HighStakesView::ScreenId, "UI/Match/HighStakesView");
    RegisterMatchPrompts();
}

} // namespace client
