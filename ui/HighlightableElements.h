#pragma once

#include "platform/scene/Description.h"

namespace client {

/// A widget that a tutorial can highlight above the dimmed screen, found by its key.
class UXHighlightableElement : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Registers the element. If the UIManager does not exist yet, registers it as soon as it exists.
    void Register();
    void UnRegister();
    bool IsRegistered() const { return isRegistered; }

    std::string HighlightKey;
    /// Whether the element registers in its first frame, and unregisters when it is destroyed.
    bool RegisterOnStart = true, RegisterOnDestroy = true;
    bool DupeIsError = true; ///< whether a second element with the same key is logged as an error
    /// Nodes that are active only while the element is highlighted.
    std::vector<platform::Ref<platform::Node>> ToggledHighlightObjects;

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDestroyed() override;

    bool isRegistered = false, registerNeeded = false;
};

/// All currently registered widgets that a tutorial can highlight.
class HighlightableElements {
public:
    void Register(UXHighlightableElement& element);
    void Unregister(const UXHighlightableElement& element);
    /// Returns the elements with this key, in the order of registration.
    std::vector<platform::Ref<UXHighlightableElement>> Get(const std::string& key, bool errorOnMissing = true) const;

private:
    std::map<std::string, std::vector<platform::Ref<UXHighlightableElement>>> elements;
};

} // namespace client
