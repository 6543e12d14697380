#include "match/lobby/MatchScreens.h"

#include "match/lobby/ChallengesGameModeView.h"
#include "match/lobby/ClassicGameModeView.h"
#include "match/lobby/CreateMatchView.h"
#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/DuelModePreMatchView.h"
#include "match/lobby/FindPlayerView.h"
#include "match/lobby/HighStakesView.h"
#include "match/lobby/MatchEndSummaryDialog.h"
#include "match/lobby/MatchLimitW2EDialog.h"
#include "match/lobby/MatchListItem.h"
#include "match/lobby/MatchOpener.h"
#include "match/lobby/MatchPrompts.h"
#include "match/lobby/OfferedMatches.h"
#include "match/lobby/SelectGameModeView.h"
#include "match/lobby/StakesBuyinPrompt.h"
#include "match/lobby/StakesTables.h"
#include "match/lobby/TablesTutorial.h"
#include "ui/places/HomeEntries.h"

namespace client {

void RegisterMatchScreens(Features& features) {
    BeginNewMatch = &CheckAndBeginMatch;
    PlayMatchNow = &PlayWaitingMatch;
    features.Widget<ChallengeOfTheDayLobbyItem>();
    features.Widget<CreateMatchCell>();
    features.Widget<DifficultyWidget>();
    features.Widget<HighStakesEventView>();
    features.Widget<HighStakesOptionCell>();
    features.Widget<MatchEndHeader>();
    features.Widget<MatchEndListItem>();
    features.Widget<MatchEndSide>();
    features.Widget<MatchEndTabButton>();
    features.Widget<MatchListItem>();
    features.Widget<MatchRows>();
    features.Widget<NewBotMatchLobbyItem>();
    features.Widget<OpponentSearch>();
    features.Widget<PlayerSearchResultsRow>();
    features.Widget<SingleMatchEnd>();
    features.Layout<BoardSizeReminderDialog>("UI/Dialogs/BoardSizeReminderDialog");
    features.Layout<HighStakesTutorialView>("UI/Dialogs/HighStakesTutorialView");
    features.Layout<MatchEndSummaryDialog>("UI/Dialogs/MatchEndSummary/MatchEndSummaryDialog");
    features.Layout<MatchLimitW2EDialog>("UI/Dialogs/MatchLimitW2EDialog");
    features.Layout<NewGamePromptDialog>("UI/Dialogs/NewGamePromptDialog");
    features.Layout<StakesBuyinPrompt>("UI/Dialogs/StakesBuyinPrompt");
    HomeEntries& home = HomeEntries::Get();
    home.AddScreen<ChallengesGameModeView>(ChallengesGameModeView::ScreenId, "UI/Match/ChallengesGameModeView");
    home.AddScreen<ClassicGameModeView>(ClassicGameModeView::ScreenId, "UI/Match/ClassicGameModeView");
    home.AddScreen<CreateMatchView>(CreateMatchView::ScreenId, "UI/Match/CreateMatchView");
    home.AddScreen<DuelModePreMatchView>(DuelModePreMatchView::ScreenId, "UI/Match/DuelModePreMatchView");
    home.AddScreen<FindPlayerView>(FindPlayerView::ScreenId, "UI/Match/FindPlayerView");
    home.AddScreen<HighStakesView>(HighStakesView::ScreenId, "UI/Match/HighStakesView");
    home.AddScreen<SelectGameModeView>(SelectGameModeView::ScreenId, "UI/Match/SelectGameModeView");
    RegisterMatchPrompts();
}

} // namespace client
