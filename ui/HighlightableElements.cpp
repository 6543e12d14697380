#include "ui/HighlightableElements.h"

#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "ui/UIManager.h"

namespace client {

void UXHighlightableElement::Describe(platform::Description& d) {
    d.Bind<&UXHighlightableElement::HighlightKey>();
    d.Optional<&UXHighlightableElement::RegisterOnStart, &UXHighlightableElement::RegisterOnDestroy,
               &UXHighlightableElement::DupeIsError, &UXHighlightableElement::ToggledHighlightObjects>();
}

void UXHighlightableElement::OnFirstFrame() {
    if (RegisterOnStart) Register();
}

void UXHighlightableElement::OnFrame() {
    if (registerNeeded) Register();
}

void UXHighlightableElement::OnDestroyed() {
    if (RegisterOnDestroy) UnRegister();
}

void UXHighlightableElement::Register() {
    if (isRegistered) return;
    registerNeeded = !ServiceLocator::UI;
    if (registerNeeded) return;
    isRegistered = true;
    ServiceLocator::UI->Highlightables().Register(*this);
}

void UXHighlightableElement::UnRegister() {
    registerNeeded = false;
    if (std::exchange(isRegistered, false) && ServiceLocator::UI)
        ServiceLocator::UI->Highlightables().Unregister(*this);
}

void HighlightableElements::Register(UXHighlightableElement& element) {
    if (element.HighlightKey.empty()) {
        logger.Error("No highlight key was provided");
        return;
    }
    auto& sameKey = elements[element.HighlightKey];
    std::erase_if(sameKey, [](const auto& other) { return !other; });
    sameKey.push_back(element);
    if (element.DupeIsError && sameKey.size() > 1)
        logger.Error("Duplicate highlightable element {}", element.HighlightKey);
}

void HighlightableElements::Unregister(const UXHighlightableElement& element) {
    if (const auto found = elements.find(element.HighlightKey); found != elements.end())
        std::erase_if(found->second, [&](const auto& other) { return !other || other == &element; });
}

std::vector<platform::Ref<UXHighlightableElement>> HighlightableElements::Get(const std::string& key,
                                                                              bool errorOnMissing) const {
    std::vector<platform::Ref<UXHighlightableElement>> found;
    if (const auto registered = elements.find(key); registered != elements.end())
        std::ranges::copy_if(registered->second, std::back_inserter(found),
                             [](const auto& each) { return bool(each); });
    if (found.empty() && errorOnMissing) logger.Error("Couldn't find any highlightable elements by key {}", key);
    return found;
}

} // namespace client
