#include "content/KnownETs.h"
#include "lobby/HomeEntries.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCarouselItem.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameKeepPlayingDialog.h"
#include "modes/wordly/WordlyGameOverDialog.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "modes/wordly/WordlyPurchaseGuessPopup.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"

namespace client {

void RegisterWordly(Features& features) {
    HomeEntries& home = HomeEntries::Get();
    home.Show<WordlyCarouselItem>(HomeCard::Wordly, "UI/Carousel/WordlyCarouselItem", [] {
        return ServiceLocator::WordlyManager && ServiceLocator::WordlyManager->IsFeatureUnlocked();
    });
    home.Destination(game::KnownETs::FeatureWordly, [](const std::string& source) {
        WrapErrors(BeginWordlyGame(ServiceLocator::WordlyManager->EasyBoardEtid(), source));
    });

    game::AddWordlyCommands(*features.commands);
    features.Manager(ServiceLocator::WordlyManager);
    features.Widget<WordlyCelebrationOverlay>();
    features.Widget<WordlyGameBoard>();
    features.Widget<WordlyGameBoardTile>();
    features.Widget<WordlyPlayButtons>();
    features.Layout<HowToPlayDialog>("UI/Wordly/WordlyTutorialDialog");
    features.Layout<WordlyBoardStatsDialog>("UI/Wordly/WordlyBoardStatsDialog");
    features.Layout<WordlyGameKeepPlayingDialog>("UI/Wordly/WordlyGameKeepPlayingDialog");
    features.Layout<WordlyGameOverDialog>("UI/Wordly/WordlyGameOverDialog");
    features.Layout<WordlyGameScreen>("UI/Wordly/WordlyGameScreen");
    features.Layout<WordlyPlayButtons>("UI/Wordly/WordlyPlayButtons");
    features.Layout<WordlyPurchaseGuessPopup>("UI/Wordly/WordlyPurchaseGuessPopup");
}

} // namespace client
