#include "modes/wordly/WordlyBoardStatsDialog.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyGameScreen.h"
#include "ui/Features.h"

namespace client {

void RegisterWordly(Features& features) {
    game::AddWordlyCommands(*features.commands);
    features.Manager(ServiceLocator::WordlyManager);
    features.Widget<WordlyGameBoard>();
    features.Layout<WordlyBoardStatsDialog>("UI/Wordly/WordlyBoardStatsDialog");
    features.Layout<WordlyGameScreen>("UI/Wordly/WordlyGameScreen");
}

} // namespace client
