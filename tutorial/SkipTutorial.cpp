#include "tutorial/SkipTutorial.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "match/guides/TutorialDialogs.h"
#include "match/practice/PracticeStarter.h"
#include "match/QuibbletsGameboard.h"
#include "tutorial/UXScriptManager.h"

namespace client {

platform::DetachedTask<bool> SkipTutorial(bool confirm) {
    if (confirm && !co_await SkipTutorialConfirmDialog::Display()) co_return false;
    Stats::Count(StatsAction::skip_tutorial);
    const auto board = ShownBoard();
    // If the player skips a lesson during a match, keep the match.
    if (board && ServiceLocator::UXScripts->IsScriptActive())
        co_return co_await ServiceLocator::UXScripts->SkipTutorial(true);
    // Close the board first, because SkipTutorial(false) deletes the practice matches, and one of them may be open.
    if (board) board->ExitChosen()(MatchExit::Lobby);
    co_await ServiceLocator::UXScripts->SkipTutorial(false);
    co_await PracticeStarter::Begin("Easy", "skip_tutorial");
    co_return true;
}

} // namespace client
