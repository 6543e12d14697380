#include "content/KnownETs.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameKeepPlayingDialog.h"
#include "modes/wordly/WordlyGameOverDialog.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "modes/wordly/WordlyLeaderboardView.h"
#include "modes/wordly/WordlyLobbyItem.h"
#include "modes/wordly/WordlyPurchaseGuessPopup.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/places/HomeCards.h"
#include "ui/Reminders.h"

namespace client {

void RegisterWordly(Features& features) {
    HomeEntries& home = HomeEntries::Get();
    const auto isOpen = [] {
        return ServiceLocator::WordlyManager && ServiceLocator::WordlyManager->IsFeatureUnlocked();
    };
    home.AddEntry<WordlyLobbyItem>(HomeCard::Wordly, "UI/Carousel/WordlyCarouselItem",
                                   [isOpen] { return isOpen() && ServiceLocator::WordlyManager->HasWordToday(); });
    HomeCards::Get().SetRank(HomeCard::Wordly, [] {
        return ServiceLocator::WordlyManager->GetPlayableBoard() ? HomeCards::DailyGame : HomeCards::DefaultRank;
    });
    home.AddEntry<WordlyLobbyItem>(MatchListRow::Wordly, "UI/Wordly/WordlyLobbyItem", [isOpen] {
        return isOpen() && GetExperimentVariant(ExperimentNames::QuickHit19) > 0 &&
               ServiceLocator::WordlyManager->GetPlayableBoard();
    });
    home.AddScreen<WordlyGameScreen>("WordlyGameScreen", "UI/Wordly/WordlyGameScreen");
    home.AddScreen<WordlyLeaderboardView>("WordlyLeaderboardView", "UI/Wordly/WordlyLeaderboardView");
    home.AddDestination(game::KnownETs::FeatureWordly,
                        [](const std::string& source) { WrapErrors(EnterWordly(source)); });

    game::AddWordlyCommands(*features.commands);
    features.Manager(ServiceLocator::WordlyManager);
    LocalNotifManager::Get().Add({"wordly", "new",
                                  [](const ScheduleReminder& schedule) {
                                      if (ServiceLocator::WordlyManager)
                                          ServiceLocator::WordlyManager->ScheduleLocalNotifications(schedule);
                                  },
                                  game::KnownETs::FeatureWordly});
    features.Widget<WordlyGameBoard>();
    features.Widget<WordlyGameBoardTile>();
    features.Widget<WordlyPlayButtons>();
    features.Layout<HowToPlayDialog>("UI/Wordly/WordlyTutorialDialog");
    features.Layout<WordlyBoardStatsDialog>("UI/Wordly/WordlyBoardStatsDialog");
    features.Layout<WordlyGameKeepPlayingDialog>("UI/Wordly/WordlyGameKeepPlayingDialog");
    features.Layout<WordlyGameOverDialog>("UI/Wordly/WordlyGameOverDialog");
    features.Layout<WordlyLeaderboardHelpDialog>("UI/Wordly/WordlyLeaderboardHelpDialog");
    features.Layout<WordlyPlayButtons>("UI/Wordly/WordlyPlayButtons");
    features.Layout<WordlyPurchaseGuessPopup>("UI/Wordly/WordlyPurchaseGuessPopup");
}

} // namespace client
