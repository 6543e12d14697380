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
    container->SetWorldPosition({container->WorldPosition().x, buttonPosition.y, 0});
    arrow->SetWorldPosition({buttonPosition.x, arrow->WorldPosition().y, 0});
    // The text stands on the side of the button on which there is room, so near that it covers whatever lies there. The
    // arrow looks out from behind it.
    const bool isBelow = buttonPosition.y > node->WorldPosition().y;
    const float edge = node->BoundsOf(*button).height / 2;
    const auto put = [&](platform::Node& what, float x, float distance) {
        const float middle = edge + distance + what.Size().y / 2;
        what.SetAnchoredPosition({x, isBelow ? -middle : middle});
    };
    constexpr float screenEdge = 16;
    const float room = std::max(0.f, (node->Size().x - textPanel->Size().x) / 2 - screenEdge);
    const float arrowAt = arrow->AnchoredPosition().x;
    put(*textPanel, std::clamp(arrowAt, -room, room), 32);
    put(*arrow, arrowAt, -28);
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
