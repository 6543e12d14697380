#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCarouselItem.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"

namespace client {

void RegisterWordly(Features& features) {
    game::AddWordlyCommands(*features.commands);
    features.Manager(ServiceLocator::WordlyManager);
    features.Widget<WordlyGameBoard>();
    features.Layout<WordlyCarouselItem>("UI/Carousel/WordlyCarouselItem");
    features.Layout<HowToPlayDialog>("UI/Wordly/WordlyTutorialDialog");
    features.Layout<WordlyBoardStatsDialog>("UI/Wordly/WordlyBoardStatsDialog");
    features.Layout<WordlyGameScreen>("UI/Wordly/WordlyGameScreen");
}

} // namespace client
