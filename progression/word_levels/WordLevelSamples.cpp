#include "progression/word_levels/BonusWordsDialog.h"
#include "ui/Sample.h"

namespace client {
namespace {

const Samples wordLevelSamples("word_levels", {{"BonusWordsDialog", [] {
                                                    return BonusWordsDialog::Display(
                                                        {"art", "ear", "hat", "heart", "rat", "tear", "the", "three"},
                                                        12);
                                                }}});

} // namespace
} // namespace client
