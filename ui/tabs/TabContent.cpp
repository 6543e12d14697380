#include "ui/tabs/TabContent.h"

#include "platform/core/Log.h"
#include "platform/scene/Assets.h"
#include "ui/tabs/TabButton.h"

namespace client {

void TabContent::Init(TabButton& owner) { button = owner; }

void TabContent::Display(const std::string&) {
    if (OnDisplayed) OnDisplayed();
    node->SetActive(true);
}

void TabContent::Hide() {
    if (OnHidden) OnHidden();
    node->SetActive(false);
}

void BaseHomeTabContent::Describe(platform::Description& d) {
    TabContent::Describe(d);
    d.Optional<&BaseHomeTabContent::assetPath>();
    d.Event<&BaseHomeTabContent::onTabDisplayed>("displayed");
}

void BaseHomeTabContent::Display(const std::string& source) {
    TabContent::Display(source);
    Subscribe();
    if (!loadedAsset && !assetPath.empty()) LoadAsset();
    onTabDisplayed();
}

void BaseHomeTabContent::Hide() {
    TabContent::Hide();
    Unsubscribe();
}

void BaseHomeTabContent::LoadAsset() {
    loadedAsset = platform::Assets::Get().Create(assetPath, node.Get());
    if (loadedAsset)
        loadedAsset->Stretch();
    else
        logger.Error("Failed to load asset at path {}", assetPath);
}

} // namespace client
