#include "match/guides/MatchFeaturePrompt.h"

namespace client {

void MatchFeaturePrompt::Describe(platform::Description& d) {
    d.Bind<&MatchFeaturePrompt::container, &MatchFeaturePrompt::textPanel, &MatchFeaturePrompt::arrow,
           &MatchFeaturePrompt::ring, &MatchFeaturePrompt::letters, &MatchFeaturePrompt::bodyText,
           &MatchFeaturePrompt::OnContinueClicked>();
}

bool MatchFeaturePrompt::Close() {
    if (!node->IsActive()) return false;
    dismissed.Resolve();
    return true;
}

void MatchFeaturePrompt::HighlightButton() {
    if (highlightedButton) DestroyNow(highlightedButton);
    highlightedButton = CopyLook(*button, button->Parent());
    highlightedButton->SetName("highlightedButton");
    highlightedButton->SetParent(node.Get(), platform::Keep::PlaceOnScreen);
    highlightedButton->SetSiblingIndex(ring->SiblingIndex() + 1);
}

void MatchFeaturePrompt::PointAtButton() {
    if (!button) return;
    highlightedButton->SetSize(button->Size());
    highlightedButton->SetWorldPosition(button->WorldPosition());
    constexpr float ringWidth = 12, columnWidth = 1242, columnEdge = 40;
    const platform::Rect buttonArea = node->BoundsOf(*button);
    ring->SetSize(buttonArea.Size() + platform::Vec2{2 * ringWidth, 2 * ringWidth});
    ring->SetAnchoredPosition(buttonArea.Centre());

    const bool isBelow = buttonArea.Centre().y > 0;
    const float halfTextHeight = textPanel->Size().y / 2;
    const float textY =
        isBelow ? buttonArea.y - 32 - halfTextHeight : node->BoundsOf(*letters).Top() + 12 + halfTextHeight;
    const float maxOffset =
        std::max(0.f, (std::min(node->Size().x, columnWidth) - textPanel->Size().x) / 2 - columnEdge);
    textPanel->SetAnchoredPosition({std::clamp(buttonArea.Centre().x, -maxOffset, maxOffset), textY});
    arrow->SetActive(isBelow);
    arrow->SetAnchoredPosition({buttonArea.Centre().x, buttonArea.y - 28});
}

platform::Task<void> MatchFeaturePrompt::Show(platform::Ref<platform::Node> target, std::string text) {
    bodyText->SetText(std::move(text));
    button = target;
    node->SetActive(true);
    HighlightButton();
    PointAtButton();
    dismissed = {};
    co_await dismissed;
    node->SetActive(false);
}

} // namespace client
