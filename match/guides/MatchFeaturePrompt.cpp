#include "match/guides/MatchFeaturePrompt.h"

namespace client {

void MatchFeaturePrompt::Describe(platform::Description& d) {
    d.Bind<&MatchFeaturePrompt::container, &MatchFeaturePrompt::textPanel, &MatchFeaturePrompt::arrow,
           &MatchFeaturePrompt::ring, &MatchFeaturePrompt::letters, &MatchFeaturePrompt::bodyText,
           &MatchFeaturePrompt::OnContinueClicked>();
}

bool MatchFeaturePrompt::Close() {
    if (!node->IsActive()) return false;
    promise.Resolve();
    return true;
}

void MatchFeaturePrompt::LightUpButton() {
    if (litButton) DestroyNow(litButton);
    litButton = CopyLook(*button, button->Parent());
    litButton->SetName("litButton");
    litButton->SetParent(node.Get(), platform::Keep::PlaceOnScreen);
    litButton->SetSiblingIndex(ring->SiblingIndex() + 1);
}

void MatchFeaturePrompt::PointAtButton() {
    if (!button) return;
    litButton->SetSize(button->Size());
    litButton->SetWorldPosition(button->WorldPosition());
    constexpr float ringWidth = 12, columnWidth = 1242, columnEdge = 40;
    const platform::Rect at = node->BoundsOf(*button);
    ring->SetSize(at.Size() + platform::Vec2{2 * ringWidth, 2 * ringWidth});
    ring->SetAnchoredPosition(at.Centre());

    // The text stands on the side of the button on which there is room; the arrow looks out from behind it.
    const bool isBelow = at.Centre().y > 0;
    const float halfText = textPanel->Size().y / 2;
    const float textAt = isBelow ? at.y - 32 - halfText : node->BoundsOf(*letters).Top() + 12 + halfText;
    const float room = std::max(0.f, (std::min(node->Size().x, columnWidth) - textPanel->Size().x) / 2 - columnEdge);
    textPanel->SetAnchoredPosition({std::clamp(at.Centre().x, -room, room), textAt});
    arrow->SetActive(isBelow); // above the letters it would point at one of them
    arrow->SetAnchoredPosition({at.Centre().x, at.y - 28});
}

platform::Task<void> MatchFeaturePrompt::Show(platform::Ref<platform::Node> which, std::string text) {
    bodyText->SetText(std::move(text));
    button = which;
    node->SetActive(true);
    LightUpButton();
    PointAtButton();
    promise = {};
    co_await promise;
    node->SetActive(false);
}

} // namespace client
