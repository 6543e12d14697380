#include "content/KnownETs.h"
#include "lobby/HomeEntries.h"
#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCarouselItem.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"

namespace client {

void RegisterWordly(Features& features) {
    HomeEntries& home = HomeEntries::Get();
    home.Show<WordlyCarouselItem>(HomeCard::Wordly, "UI/Carousel/WordlyCarouselItem", [] {
        return ServiceLocator::WordlyManager && ServiceLocator::WordlyManager->IsFeatureUnlocked();
    });
    home.Screen<WordlyGameScreen>("WordlyGameScreen", "UI/Wordly/WordlyGameScreen");
    home.Destination(game::KnownETs::FeatureWordly, [](const std::string& source) {
        WrapErrors(BeginWordlyGame(ServiceLocator::WordlyManager->EasyBoardEtid(), source));
    });

    game::AddWordlyCommands(*features.commands);
    features.Manager(ServiceLocator::WordlyManager);
    features.Widget<WordlyGameBoard>();
    features.Layout<HowToPlayDialog>("UI/Wordly/WordlyTutorialDialog");
    features.Layout<WordlyBoardStatsDialog>("UI/Wordly/WordlyBoardStatsDialog");
}

} // namespace client
