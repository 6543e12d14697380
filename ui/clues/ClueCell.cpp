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

constexpr Vec2 cellSize{138, 138};
constexpr float sideMargin = 3;

float MaxFontSize(bool hasTwoClues) {
    if (game::GetExperimentVariant(ExperimentNames::ClueFontSizeIncrease) != 1) return 34;
    return hasTwoClues ? 35 : 50;
}

} // namespace

void ClueCell::Describe(platform::Description& d) {
    d.Bind<&ClueCell::SimpleHintState, &ClueCell::IconHintState, &ClueCell::SplitHintState, &ClueCell::SplitLine,
           &ClueCell::TopHintContainer, &ClueCell::BottomHintContainer, &ClueCell::ArrowRight, &ClueCell::ArrowDown,
           &ClueCell::ArrowUpperRight, &ClueCell::SimpleHintLabel, &ClueCell::SplitHintTop, &ClueCell::SplitHintBottom,
           &ClueCell::HintIcon>();
}

ClueCell& ClueCell::MakeIn(platform::Node& cell) {
    platform::Node& clueNode = *platform::Assets::Get().Create("UI/Widgets/ClueCell", &cell);
    clueNode.SetAsFirstSibling();
    return *clueNode.Get<ClueCell>();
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
        ShowTwoClues(*right, *down);
    } else if (single) {
        const auto fitted = SizeHintToFit(single->hint(), SimpleHintLabel->GetStyle(),
                                          cellSize - Vec2{2 * sideMargin, 0}, MaxFontSize(false));
        // A clue may have no text while its picture is still loading.
        SimpleHintLabel->SetText(fitted.text.empty() ? "…" : fitted.text);
        SimpleHintLabel->SetFontSize(fitted.size);
    }
}

void ClueCell::Emphasize(Half half) {
    SplitHintTop->SetOpacity(half == Half::Lower ? .25f : 1);
    SplitHintBottom->SetOpacity(half == Half::Upper ? .25f : 1);
}

void ClueCell::ShowTwoClues(const game::QuibbletHint& right, const game::QuibbletHint& down) {
    const auto layout = FitTwoHints(right.hint(), down.hint(), SplitHintTop->GetStyle(),
                                    cellSize - Vec2{2 * sideMargin, 0}, MaxFontSize(true));
    SplitHintTop->SetText(layout.upper);
    SplitHintBottom->SetText(layout.lower);
    SplitHintTop->SetFontSize(layout.size);
    SplitHintBottom->SetFontSize(layout.size);
    TopHintContainer->SetSize({cellSize.x, layout.upperHeight});
    BottomHintContainer->SetSize({cellSize.x, cellSize.y - layout.upperHeight});
    SplitLine->SetAnchoredPosition({0, cellSize.y / 2 - layout.upperHeight});
    ArrowUpperRight->SetAnchoredPosition(
        {ArrowUpperRight->AnchoredPosition().x, (cellSize.y - layout.upperHeight) / 2});
}

} // namespace client
