#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Something that a tutorial can lift out of the dimmed screen, found by its key.
class UXHighlightableElement : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// As soon as there is a UIManager.
    void Register();
    void UnRegister();
    bool IsRegistered() const { return isRegistered; }

    std::string HighlightKey;
    bool RegisterOnStart = true, RegisterOnDestroy = true;
    bool DupeIsError = true; ///< a second one with the same key is a mistake
    /// Switched on while it is lifted.
    std::vector<platform::Ref<platform::Node>> ToggledHighlightObjects;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    bool isRegistered = false, registerNeeded = false;
};

/// The widgets that a lesson can point at now.
class HighlightableElements {
public:
    void Register(UXHighlightableElement& element);
    void Unregister(const UXHighlightableElement& element);
    /// In the order of their registration.
    std::vector<platform::Ref<UXHighlightableElement>> Get(const std::string& key, bool errorOnMissing = true) const;

private:
    std::map<std::string, std::vector<platform::Ref<UXHighlightableElement>>> elements;
};

} // namespace client
