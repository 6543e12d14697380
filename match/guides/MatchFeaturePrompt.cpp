#include "match/guides/MatchFeaturePrompt.h"

namespace client {

void MatchFeaturePrompt::Describe(platform::Description& d) {
    d.Bind<&MatchFeaturePrompt::container, &MatchFeaturePrompt::arrow, &MatchFeaturePrompt::bodyText,
           &MatchFeaturePrompt::OnContinueClicked>();
}

platform::Task<void> MatchFeaturePrompt::Show(platform::Vec3 buttonPosition, std::string text) {
    bodyText->SetText(std::move(text));
    node->SetActive(true);
    // The arrow stands over the button, the text stays in the middle of the screen.
    container->SetWorldPosition({container->WorldPosition().x, buttonPosition.y, 0});
    arrow->SetWorldPosition({buttonPosition.x, arrow->WorldPosition().y, 0});
    promise = {};
    co_await promise;
    node->SetActive(false);
}

} // namespace client
