#pragma once

#include "platform/scene/Description.h"

namespace client {

class TabButton;

/// The page behind a tab button.
class TabContent : public platform::Component {
public:
    virtual void Init(TabButton& owner);
    /// The source says what led here, for analytics.
    virtual void Display(const std::string& source);
    virtual void Hide();

    TabButton& Button() const { return *button; }

    std::function<void()> OnDisplayed, OnHidden;

private:
    platform::Ref<TabButton> button;
};

/// A page of the home screen: made of its own layout when it is first shown, and listening only while it is shown.
class BaseHomeTabContent : public TabContent {
public:
    static void Describe(platform::Description& d);

    void Display(const std::string& source) override;
    void Hide() override;

protected:
    /// Pages that override these call the base first; it ends what a page that is shown twice already has.
    virtual void Subscribe() { Unsubscribe(); }
    virtual void Unsubscribe() {}

    std::string assetPath; // may be empty
    platform::Ref<platform::Node> loadedAsset;

private:
    void LoadAsset();

    platform::Signal<> onTabDisplayed;
};

} // namespace client
