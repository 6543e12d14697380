#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyManager.h"
#include "ui/Features.h"

namespace client {

void RegisterWordly(Features& features) {
    game::AddWordlyCommands(*features.commands);
    features.Manager(ServiceLocator::WordlyManager);
}

} // namespace client
