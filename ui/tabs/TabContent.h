#pragma once

#include "platform/scene/Description.h"

namespace client {

class TabButton;

/// The page behind a tab button.
class TabContent : public platform::Component {
public:
    virtual void Init(TabButton& owner);
    /// The source is the origin of the visit, for analytics.
    virtual void Display(const std::string& source);
    virtual void Hide();

    TabButton& Button() const { return *button; }

    std::function<void()> OnDisplayed, OnHidden;

private:
    platform::Ref<TabButton> button;
};

/// A page of the home screen. Its layout is created when it is first shown, and it listens to events only while it is
/// shown.
class BaseHomeTabContent : public TabContent {
public:
    static void Describe(platform::Description& d);

    void Display(const std::string& source) override;
    void Hide() override;

protected:
    /// Overrides call the base first: it removes old subscriptions when a page is displayed twice.
    virtual void Subscribe() { Unsubscribe(); }
    virtual void Unsubscribe() {}

    std::string assetPath; // may be empty
    platform::Ref<platform::Node> loadedAsset;

private:
    void LoadAsset();

    platform::Signal<> onTabDisplayed;
};

} // namespace client
