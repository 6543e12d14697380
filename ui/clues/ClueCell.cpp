#include "ui/clues/ClueCell.h"

#include "app/ExperimentNames.h"
#include "platform/scene/Assets.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/clues/ClueFit.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIUtils.h"

namespace client {

using platform::Vec2;

namespace {

constexpr Vec2 cell{138, 138};
constexpr float sides = 3;

/// An experiment allows larger text.
float LargestSize(bool isShared) {
    if (game::GetExperimentVariant(ExperimentNames::ClueFontSizeIncrease) != 1) return 34;
    return isShared ? 35 : 50;
}

} // namespace

void ClueCell::Describe(platform::Description& d) {
    d.Bind<&ClueCell::SimpleHintState, &ClueCell::IconHintState, &ClueCell::SplitHintState, &ClueCell::SplitLine,
           &ClueCell::TopHintContainer, &ClueCell::BottomHintContainer, &ClueCell::ArrowRight, &ClueCell::ArrowDown,
           &ClueCell::ArrowUpperRight, &ClueCell::SimpleHintLabel, &ClueCell::SplitHintTop, &ClueCell::SplitHintBottom,
           &ClueCell::HintIcon>();
}

ClueCell& ClueCell::MakeIn(platform::Node& cell) {
    platform::Node& made = *platform::Assets::Get().Create("UI/Widgets/ClueCell", &cell);
    made.SetAsFirstSibling();
    return *made.Get<ClueCell>();
}

void ClueCell::OnCreated() { HintIcon->loaded.Add(*this, &ClueCell::ShowPicture); }

void ClueCell::ShowPicture() {
    SafeSetActive(IconHintState, true);
    SafeSetActive(SimpleHintState, false);
}

void ClueCell::Show(const game::QuibbletHint* right, const game::QuibbletHint* down, const std::string& locale) {
    const bool isSplit = right && down;
    const auto* single = right ? right : down;
    HintIcon->SetIcon(single && !isSplit ? single->icon() : "", locale);
    SafeSetActive(SplitHintState, isSplit);
    SafeSetActive(IconHintState, HintIcon->HasPicture());
    SafeSetActive(SimpleHintState, single && !isSplit && !HintIcon->HasPicture());
    SafeSetActive(ArrowRight, right && !isSplit);
    SafeSetActive(ArrowUpperRight, isSplit);
    SafeSetActive(ArrowDown, down != nullptr);
    if (isSplit) {
        ShowBoth(*right, *down);
    } else if (single) {
        const auto fitted =
            SizeHintToFit(single->hint(), SimpleHintLabel->GetStyle(), cell - Vec2{2 * sides, 0}, LargestSize(false));
        // A clue whose picture is still loading may have no text.
        SimpleHintLabel->SetText(fitted.text.empty() ? "…" : fitted.text);
        SimpleHintLabel->SetFontSize(fitted.size);
    }
}

void ClueCell::Emphasize(Half half) {
    SplitHintTop->SetOpacity(half == Half::Lower ? .25f : 1);
    SplitHintBottom->SetOpacity(half == Half::Upper ? .25f : 1);
}

void ClueCell::ShowBoth(const game::QuibbletHint& right, const game::QuibbletHint& down) {
    const auto room =
        FitTwoHints(right.hint(), down.hint(), SplitHintTop->GetStyle(), cell - Vec2{2 * sides, 0}, LargestSize(true));
    SplitHintTop->SetText(room.upper);
    SplitHintBottom->SetText(room.lower);
    SplitHintTop->SetFontSize(room.size);
    SplitHintBottom->SetFontSize(room.size);
    TopHintContainer->SetSize({cell.x, room.upperHeight});
    BottomHintContainer->SetSize({cell.x, cell.y - room.upperHeight});
    SplitLine->SetAnchoredPosition({0, cell.y / 2 - room.upperHeight});
    ArrowUpperRight->SetAnchoredPosition({ArrowUpperRight->AnchoredPosition().x, (cell.y - room.upperHeight) / 2});
}

} // namespace client
