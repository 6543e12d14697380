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
    // The arrow stands over the button, the text as near to the middle of the screen as the arrow lets it.
    container->SetWorldPosition({container->WorldPosition().x, buttonPosition.y, 0});
    arrow->SetWorldPosition({buttonPosition.x, arrow->WorldPosition().y, 0});
    // Arrow and text stand on the side of the button on which there is room.
    const bool isBelow = buttonPosition.y > node->WorldPosition().y;
    const auto put = [&](platform::Node& what, float x, float distance) {
        const float middle = distance + what.Size().y / 2;
        what.SetAnchoredPosition({x, isBelow ? -middle : middle});
    };
    constexpr float corner = 40, screenEdge = 16;
    const float width = textPanel->Size().x, arrowAt = arrow->AnchoredPosition().x;
    const float reach = (width - arrow->Size().x) / 2 - corner;
    const float room = std::max(0.f, (node->Size().x - width) / 2 - screenEdge);
    put(*textPanel, std::clamp(arrowAt - std::clamp(arrowAt, -reach, reach), -room, room), 156);
    put(*arrow, arrowAt, 90);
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
