#include "ui/clues/ClueCell.h"

#include "ui/clues/ClueFit.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

namespace {

void ShowClue(platform::Text& label, const game::QuibbletHint& hint, const ClueLimits& limits) {
    label.SetText(PrepareHint(hint.hint()));
    label.SetFontSize(SizeHintToFit(hint.hint(), label.GetStyle(), label.node->Size(), limits));
}

} // namespace

platform::Sprite ClueIcon(const std::string& icon) {
    return icon.empty() ? platform::Sprite()
                        : platform::Sprite::Parse("Art/Clues/" + icon).value_or(platform::Sprite());
}

void ClueCell::Describe(platform::Description& d) {
    d.Bind<&ClueCell::SimpleHintState, &ClueCell::IconHintState, &ClueCell::SplitHintState, &ClueCell::ArrowRight,
           &ClueCell::ArrowDown, &ClueCell::ArrowUpperRight, &ClueCell::SimpleHintLabel, &ClueCell::SplitHintTop,
           &ClueCell::SplitHintBottom, &ClueCell::HintIcon>();
}

void ClueCell::Show(const game::QuibbletHint* right, const game::QuibbletHint* down) {
    const bool isSplit = right && down;
    const auto* single = right ? right : down;
    const auto picture = single && !isSplit ? ClueIcon(single->icon()) : platform::Sprite();
    SafeSetActive(SplitHintState, isSplit);
    SafeSetActive(IconHintState, bool(picture));
    SafeSetActive(SimpleHintState, single && !isSplit && !picture);
    SafeSetActive(ArrowRight, right && !isSplit);
    SafeSetActive(ArrowUpperRight, isSplit);
    SafeSetActive(ArrowDown, down != nullptr);
    if (isSplit) {
        ShowClue(*SplitHintTop, *right, splitClue);
        ShowClue(*SplitHintBottom, *down, splitClue);
    } else if (picture) {
        HintIcon->sprite = picture;
    } else if (single) {
        ShowClue(*SimpleHintLabel, *single, simpleClue);
    }
}

} // namespace client
