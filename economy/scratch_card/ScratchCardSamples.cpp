#include "content/KnownETs.h"
#include "economy/scratch_card/ScratchCardDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples scratchCardSamples("economy/scratch_card",
                                 {{"ScratchCardDialog",
                                   [] { return ScratchCardDialog::Display(game::KnownETs::FeatureScratchCard); }}});

} // namespace
} // namespace client
