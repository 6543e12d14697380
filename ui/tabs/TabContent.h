#pragma once

#include "platform/scene/Description.h"

namespace client {

class TabButton;

/// The page behind a tab button.
class TabContent : public platform::Component {
public:
    virtual void Init(TabButton& owner);
    /// Shows the page. `source` is the place from which the player comes, for analytics.
    virtual void Display(const std::string& source);
    virtual void Hide();

    TabButton& Button() const { return *button; }

    std::function<void()> OnDisplayed, OnHidden;

private:
    platform::Ref<TabButton> button;
};

/// A page of the home screen. Its layout is created when the page is first shown. The page is subscribed to events only
/// while it is shown.
class BaseHomeTabContent : public TabContent {
public:
    static void Describe(platform::Description& d);

    void Display(const std::string& source) override;
    void Hide() override;

protected:
    /// Subscribes the page to events when it is shown. Overrides must first call this function, which removes the
    /// previous subscriptions.
    virtual void Subscribe() { Unsubscribe(); }
    virtual void Unsubscribe() {}

    std::string assetPath; // layout of the page; may be empty
    platform::Ref<platform::Node> loadedAsset;

private:
    void LoadAsset();

    platform::Signal<> onTabDisplayed;
};

} // namespace client
