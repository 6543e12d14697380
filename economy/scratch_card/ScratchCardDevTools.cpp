#include "content/KnownETs.h"
#include "devtools/DeveloperTools.h"
#include "economy/scratch_card/ScratchCardDialog.h"

namespace client {
namespace {

const DeveloperTools scratchCardTools([](DeveloperTools& tools) {
    tools.Button("Scratch Card", [] { WrapErrors(ScratchCardDialog::Display(game::KnownETs::FeatureScratchCard)); });
});

} // namespace
} // namespace client
