#include "match/guides/MatchFeaturePrompt.h"

namespace client {

void MatchFeaturePrompt::Describe(platform::Description& d) {
    d.Bind<&MatchFeaturePrompt::container, &MatchFeaturePrompt::textPanel, &MatchFeaturePrompt::arrow,
           &MatchFeaturePrompt::bodyText, &MatchFeaturePrompt::OnContinueClicked>();
}

bool MatchFeaturePrompt::Close() {
    if (!node->IsActive()) return false;
    promise.Resolve();
    return true;
}

void MatchFeaturePrompt::PointAtButton() {
    if (!button) return;
    const platform::Vec3 buttonPosition = button->WorldPosition();
    // The arrow stands over the button, the text stays in the middle of the screen.
    container->SetWorldPosition({container->WorldPosition().x, buttonPosition.y, 0});
    arrow->SetWorldPosition({buttonPosition.x, arrow->WorldPosition().y, 0});
    // Arrow and text stand on the side of the button on which there is room.
    const bool isBelow = buttonPosition.y > node->WorldPosition().y;
    const auto put = [&](platform::Node& what, float distance) {
        const float middle = distance + what.Size().y / 2;
        what.SetAnchoredPosition({what.AnchoredPosition().x, isBelow ? -middle : middle});
    };
    put(*textPanel, 170);
    put(*arrow, 90);
    arrow->SetAngle(isBelow ? 90 : -90);
}

platform::Task<void> MatchFeaturePrompt::Show(platform::Ref<platform::Node> which, std::string text) {
    bodyText->SetText(std::move(text));
    button = which;
    node->SetActive(true);
    PointAtButton();
    promise = {};
    co_await promise;
    node->SetActive(false);
}

} // namespace client
